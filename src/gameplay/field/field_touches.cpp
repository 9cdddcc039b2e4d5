/*
 * Decides what a touch does to the run: it starts or resumes the field, plays a tile, is taken by
 * the shield or loses the run. A wrong touch and a missed tile both ask CheckShieldStatus() first
 * and reach Lose() when the shield refuses. Lose() ends and pauses the run, so a later wrong touch
 * finds isPlaying false and changes nothing. An app that goes to the background pauses the field
 * too but leaves isEnded alone; unless the last tile is over, the field then waits for a touch
 * made after the break.
 */
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/input/touch.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/slide/slide_tile.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

// What becomes of touches, and how a run is lost.

namespace {
// In world units: bottoms closer than this count as one height, so tiles side by side don't hold
// each other back.
constexpr float kSameHeight = 0.01f;

// A long tile that was begun and isn't over yet, also when nobody holds it any more.
const TileBase* LeftHold(const GamePlayCore& field) {
  const float line = field.perfectLine->Position().y;
  const auto hold = std::ranges::find_if(field.activeTiles, [&](const Ref<TileBase>& tile) {
    const bool isLong = tile && (tile->Kind() == TileKind::Long || tile->Kind() == TileKind::Slide);
    return isLong && tile->IsSettled() && tile->GetCompletePercent() < 1 && tile->GetYTop() > line;
  });
  return hold == field.activeTiles.end() ? nullptr : hold->Get();
}
float XOnLine(const TileBase& tile, float line) {
  // The x of a slide depends on the height, so it is asked for its place at the line.
  const auto* const slide = dynamic_cast<const SlideTile*>(&tile);
  return slide ? slide->GetPosXByY(line) : tile.object().Position().x;
}
}  // namespace

int GamePlayCore::FingersOnScreen() {
  int count = 0;
  for (const Finger& finger : Fingers()) {
    count += finger.phase != FingerPhase::Released && finger.phase != FingerPhase::Cancelled;
  }
  return count;
}

void GamePlayCore::OnTileHit(TileBase& tile) {
  // StartGame() clears firstHit_, so this block runs at the first hit after each start.
  if (!std::exchange(firstHit_, true)) {
    endLoopTime = accumulatedDeltaTimeCurrentLoop + 1;
    OnFirstTileHit(tile);
  }
  if (isPlaying || isEnded) return;
  if (IsTutorial2_Step1()) ++PlayerDataService::Instance()->tempTutorial2Step;
  Resume();
  // Resume() can refuse, as it does for a press from before a break; then neither song nor shield
  // may start. StartSongWith() has to come after it, because SyncSong() sets the playAudioPoint
  // that it tests.
  if (!isPlaying) return;
  StartSongWith(tile);
  if (justFinishContinue_) StartOnetimeShield();
}

// Tiles are played from below: one that is still to be played holds back those above it. Red ones needn't be
// played.
bool GamePlayCore::ShoudBeCountAsHit(TileBase& tile, Vec3) {
  if (isEnded || isBlockOnFreeRevive) return false;
  if (isActiveShield()) return true;  // who plays on in time would miss one tile after the other
  // With this tile's bottom at 3.00 the limit is 2.99: an open tile at 2.90 holds it back, one at
  // 2.995 doesn't. The loop ends at the tile itself, so just those before it in activeTiles count,
  // and a tile that isn't in the list is let through.
  const float height = tile.Bottom() - kSameHeight;
  bool isHeldBack = false;
  for (const Ref<TileBase>& other : activeTiles) {
    if (!other) continue;
    if (other == &tile) return !isHeldBack;
    isHeldBack |= !other->IsSettled() && !other->IsRed() && other->noteData != tile.noteData &&
                  other->Bottom() < height;
  }
  return true;
}

void GamePlayCore::OnPointerDown_BackCollider(const Touch& touch) {
  if (isEnded || isInSpectatorMode()) return;
  if (IsPausedByInterupt()) return Resume();
  if (lockTap || !isPlaying) return;  // the field waits for a tile
  counter().touches += FingersOnScreen();
  const Vec3 place = touch.World();
  for (const Ref<TileBase>& tile : activeTiles) {
    // The first open tile at the height of the touch takes the blame, and the return below keeps
    // one touch from being charged to several tiles.
    if (!tile || tile->IsSettled() || !tile->IsYInsideTouchableRange(place)) continue;
    if (!CheckShieldStatus(*tile)) LoseClickWrong(*tile, place);
    return;
  }
}

// ---- The shield

float GamePlayCore::FreeReviveTime() {
  const auto tests = AbtestController::Instance();
  double seconds = 0;
  if (tests->GetOptionAb(ABName::AB_FREE_REVIVE_SONG_START) >= 0)
    seconds = ParseNumber(tests->GetDataOptionAb(ABName::AB_FREE_REVIVE_SONG_START)).value_or(0);
  if (tests->GetOptionAb(ABName::AB_NO_AD_FREE_REVIVE_SONG_START) >= 0) {
    const std::string text = tests->GetDataOptionAb(ABName::AB_NO_AD_FREE_REVIVE_SONG_START);
    const std::vector<std::string> parts = Split(text, ',');
    // Data such as "1,20" gives 20. A single number, or a second part that can't be read, keeps
    // the value found above.
    if (parts.size() == 2) seconds = ParseNumber(parts[1]).value_or(seconds);
  }
  return float(seconds);
}

// Whether it takes this fault. That costs the streak.
bool GamePlayCore::CheckShieldStatus(const TileBase& tile) {
  // With a free revive time of 20 seconds, a fault at exactly 20 isn't covered yet.
  if (!hasShield_ || !shield || counter().time_played <= FreeReviveTime()) return false;
  // It never saves from the kind of tile that the song teaches.
  if (!shield->IsShieldActive() && CheckCorrectLoseTileMusicTut(&tile)) return false;
  if (!shield->ActivateShield()) return false;
  counter().current_perfect_streak = 0;
  // Has to follow the reset, since it hands the current streak to the fever.
  CheckFeverModeCond();
  return true;
}

void GamePlayCore::PlayByShield(TileBase& tile, Vec3 shieldPlace, Vec3 hitPlace) {
  shield->IsNewGameplay() ? tile.ShieldHit(shieldPlace) : tile.Hit(hitPlace);
}

void GamePlayCore::OnTileHit_Wrong(TileBase& tile, Vec3 place) {
  CheckShieldStatus(tile) ? PlayByShield(tile, place, place) : LoseClickWrong(tile, place);
}

// True means that the shield played the tile and the run goes on, false that the run is lost.
bool GamePlayCore::OnTileMissed(TileBase& tile) {
  if (!CheckShieldStatus(tile)) {
    LoseTileGoOutOfScreen(tile);
    return false;
  }
  PlayByShield(tile, tile.object().Position(), syncLine->Position());
  return true;
}

void GamePlayCore::StartOnetimeShield() {
  if (!hasShield_ || !shield) return;
  // Used up here, so that the next resume doesn't give another shield.
  justFinishContinue_ = false;
  shield->SetupShieldOneTime();
  shield->ActivateShield();
}

void GamePlayCore::HideShieldGameplay() {
  if (shield) shield->HideShield();
}

void GamePlayCore::CheckFeverModeCond() {
  if (fever) fever->CheckFeverModeCondition(counter().current_perfect_streak);
}

bool GamePlayCore::CheckCorrectLoseTileMusicTut(const TileBase* tile) const {
  // Null stands for the tile that ended the run; both ways of losing note it in lastDieTile.
  if (!tile) tile = lastDieTile.Get();
  if (!tile || !tile->noteData) return false;
  const Cantrel::NoteDataType type = tile->noteData->type;
  switch (MidiGeneratorNew::played().music_tut) {
    case 1: return type == Cantrel::NoteDataType::Slide || type == Cantrel::NoteDataType::Dual_Slide;
    case 2: return tile->noteData->inCompanionPhase;
    case 3: return type == Cantrel::NoteDataType::Big_Tile;
    default: return false;
  }
}

// ---- Losing

void GamePlayCore::LoseTileGoOutOfScreen(TileBase& tile) {
  reasonGameLose = "tile_go_out_of_screen";
  LogInfo("LoseTileGoOutOfScreen");
  // Noted before Lose(), so that OnLoseGame() finds both the tile and the reason in place.
  lastDieTile = tile;
  Lose();
  OnGameEndTileGoOutOfScreen(tile);
}

void GamePlayCore::LoseClickWrong(TileBase& tile, Vec3 place) {
  if (isBlockOnFreeRevive || !isPlaying) return;
  reasonGameLose = tile.IsRed() ? "red_tile_note" : "wrong_note";
  LogInfo("LoseClickWrong: " + reasonGameLose);
  lastDieTile = tile;
  Lose();
  OnGameEndClickWrong(tile, place);
}

void GamePlayCore::Lose() {
  LogInfo("Failed");
  isEnded = true;
  for (const Ref<TileBase>& tile : activeTiles) {
    if (!tile) continue;
    if (tile->reachedSync) tile->isShieldHit = false;
    if (!tile->isHit) tile->SetEnableHitbox(true);
  }
  // This also sets needSyncAudio, so a run that is continued works out anew where its song goes
  // on.
  Pause();
  counter().current_perfect_streak = 0;
  CheckFeverModeCond();
  OnLoseGame();
}

// ---- The app in the background

void GamePlayCore::OnPaused(bool paused) {
  if (std::exchange(isAway_, paused) == paused) return;  // a window that is hidden loses the keys, too
  if (isInSpectatorMode()) return;                       // the one who is watched plays on
  if (session) paused ? session->Pause("app_lost_focus") : session->Resume("app_focus");
  if (paused) {
    if (!isPlaying || isEnded) return;
    isPausedByInterupt_ = true;
    // Kept in real time, to be compared with the moment of later presses in
    // IsPressFromBeforeBreak().
    interruptedAt_ = Time().RealTime();
    Pause();
    return;
  }
  if (!IsPausedByInterupt() || isEnded) return;
  // After the last tile nothing is left to touch.
  if (isEndLastTile) return Resume();
  // One that was played may still be in view.
  const auto next =
      std::ranges::find_if(activeTiles, [](const Ref<TileBase>& tile) { return tile && !tile->IsSettled(); });
  // With the top at 10 and tiles 4 high, a next tile whose bottom is at 7 shows only 3, too little
  // to aim at, so the note is offered. One with its bottom at 2 can be touched itself. With no
  // open tile at all, the note appears only if the run has had its first hit.
  const bool nothingNear =
      next == activeTiles.end() ? firstHit_ : top->Position().y - (*next)->Bottom() < tileSizeY;
  if (nothingNear || LeftHold(*this)) ShowResumeNote();
}

// A frame takes its presses after the window's news.
bool GamePlayCore::IsPressFromBeforeBreak() const {
  const std::optional<double> age = PressAge();
  // In a frame at 100.5, a press aged 0.7 was made at 99.8; if the break began at 100, it must not
  // end it.
  return IsPausedByInterupt() && age && Time().FrameRealTime() - *age <= interruptedAt_;
}

void GamePlayCore::ShowResumeNote() {
  if (!noteResume || !noteResume->object().parent()) return;
  // Measured at scale 1, so that the factors below don't build on those of an earlier showing. A
  // size of 0 keeps this scale, as it can't be divided by.
  noteResume->object().SetLocalScale({1, 1});
  const Vec2 size{noteResume->Bounds().width, noteResume->Bounds().height};
  if (size.x > 0 && size.y > 0) {
    noteResume->object().SetLocalScale({tileSizeX / size.x, tileSizeY / size.y});
  }
  SceneObject& parent = *noteResume->object().parent();
  const float line = perfectLine->Position().y;
  const TileBase* const hold = LeftHold(*this);
  // A hold that was left is taken up where it crosses the line; without one a lane is drawn by
  // chance.
  const float x = !hold ? LaneCentre(Dice().Range(0, MAX_LANE)) : XOnLine(*hold, line);
  parent.SetPosition({x, line - tileSizeY / 2});
  parent.SetActive(true);
}

void GamePlayCore::HideResumeNote() {
  if (noteResume && noteResume->object().parent()) noteResume->object().parent()->SetActive(false);
}
