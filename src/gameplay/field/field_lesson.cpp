#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

// A new player's lesson: other notes and another sound on the same field. The song waits beside it, ready to
// play.

namespace {
constexpr int kTutorialOver = 2;  // a step of the player's tutorial; 0 is before the first touch
constexpr double kOnLine = 1e-6;  // seconds
}  // namespace

void GamePlayCore::BeginTutorial(PlaySetup tutorial) {
  setup_.player = std::move(song_);
  afterTutorial_ = std::move(setup_);
  TakeSetup(std::move(tutorial));
  PlayerDataService::Instance()->tempTutorial2Step = 0;
  lockTap = true;  // nothing can be touched before the first tile is on the line
}

void GamePlayCore::SkipTutorial() {
  if (!IsInTutorial()) return;
  PlayerDataService::Instance()->tempTutorial2Step = kTutorialOver;
  Stop();
  PlaySetup song = *std::exchange(afterTutorial_, std::nullopt);
  TakeSetup(std::move(song));
  counter().Clear();
  indexTile = -1;
  lockTap = false;
  StartGame();
}

bool GamePlayCore::IsTutorial2_Step1() const {
  return IsInTutorial() && PlayerDataService::Instance()->Tutorial2Step() == 0 &&
         noteDatas.front()->timeAppearScaleApplied <= (fieldTime_ + kOnLine) * currentScale_;
}

// Stands still exactly where the touch will be PERFECT.
bool GamePlayCore::WaitsInTutorial() {
  if (isAutoPlay_ || !IsTutorial2_Step1() || activeTiles.empty()) return false;  // nobody would touch it
  fieldTime_ = noteDatas.front()->timeAppearScaleApplied / double(currentScale_);
  Climb();
  Pause();
  lockTap = false;
  OnTutorialStop(*activeTiles.front());
  return true;
}
