/*
 * Turns judged hits, completed tiles and checkpoint starts into points. Most of it passes through
 * AddScoreToGame, which applies the factors, adds to the shared counter and has Tell inform the
 * listeners and the display. UpdateScore and ResetScore write the counter directly instead.
 * OnCreated makes the connections, those to the field only where there is one.
 */
#include "gameplay/scoring/increase_score_in_game.h"

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/profile_neighbours.h"
#include "session/counter.h"

DESCRIBE(IncreaseScoreInGame) {
  field("field", &IncreaseScoreInGame::field).Required();
  field("animScoreDisplay", &IncreaseScoreInGame::animScoreDisplay);
}

namespace {
struct ScoreNews {
  Event<int> changed;
};
}  // namespace

Event<int>& IncreaseScoreInGame::OnScoreChange() {
  return PerRun<ScoreNews>().changed;
}

void IncreaseScoreInGame::OnCreated() {
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add(this, &IncreaseScoreInGame::OnJudged);
  NoteHitPrecisionLogic::OnShieldHit_FakeScore().Add(this, &IncreaseScoreInGame::OnShieldHit);
  TileStart::onStartInCheckPoint().Add(this, &IncreaseScoreInGame::OnStartFromCheckPoint);
  if (!field) return;
  field->OnTileHit_Completed.Add(this, &IncreaseScoreInGame::OnCompleted);
  field->OnGameStart.Add(this, &IncreaseScoreInGame::OnFirstStart);
}

// Boosters are chosen before the start, where the score will be.
void IncreaseScoreInGame::OnFirstFrame() {
  if (ABTestManager::Instance()->ABTestNextEvolution().isUsingBooster && field && !field->isPlaying)
    ShowDisplay(false);
}

void IncreaseScoreInGame::ShowDisplay(bool shown) {
  if (animScoreDisplay) animScoreDisplay->object().SetActive(shown);
}

void IncreaseScoreInGame::OnStartFromCheckPoint(int, int score) {
  // An equal score is left alone. Otherwise the counter starts from 0, since AddScoreToGame only
  // adds, and the multiplier is cleared to be asked for anew.
  if (score == counter().score) return;
  counter().score = 0;
  multiplier_.reset();
  AddScoreToGame(score);
}

void IncreaseScoreInGame::Tell(int score) {
  OnScoreChange()(score);
  if (animScoreDisplay) animScoreDisplay->SetTrigger("Jump");
}

void IncreaseScoreInGame::AddScoreToGame(int increase) {
  if (field && field->isInSpectatorMode()) {
    // A spectator earns nothing: the watched score is told, and the counter stays untouched.
    if (const std::optional<int> watched = field->spectator->WatchedScore()) Tell(*watched);
    return;
  }
  if (increase < 1 || (field && field->IsInTutorial())) return;
  const int xFactor = field ? field->FeverFactor() : 1;
  // Asked once and then kept, so a change in the profile does not alter a run midway. An increase
  // of 50 with a fever factor of 2 and a multiplier of 3 adds 300.
  if (!multiplier_) multiplier_ = AskedByProfile().totalMultiplier();
  counter().score += increase * xFactor * *multiplier_;
  Tell(counter().score);
}

void IncreaseScoreInGame::InCreaseScore(HitPrecision grade) {
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  switch (grade) {
    case HitPrecision::PERFECT: return AddScoreToGame(config.SCORE_PERFECT);
    case HitPrecision::GREAT: return AddScoreToGame(config.SCORE_GREAT);
    case HitPrecision::GOOD: return AddScoreToGame(config.SCORE_GOOD);
    case HitPrecision::BAD: return AddScoreToGame(config.SCORE_BAD);
    case HitPrecision::NONE: break;
  }
}

// What was held to its end and is longer than a row pays once more.
void IncreaseScoreInGame::OnCompleted(TileBase& tile) {
  if (tile.contentSize.y > tile.tileSizeY) AddScoreToGame(tile.bonus);
}

void IncreaseScoreInGame::UpdateScore(int from, int to, float duration) {
  // Two running counts would overwrite each other. Points added while one runs are lost too,
  // because each step sets the counter from the tween's own value.
  updateProgressTween.Kill();
  counter().score = from;
  const Ref<IncreaseScoreInGame> self = this;
  updateProgressTween = TweenNumber(*this, float(from), float(to), duration, [self](float value) {
                          // The counter is kept up even if this component is gone; only the
                          // telling needs it.
                          counter().score = int(Round(value));
                          if (self) self->Tell(counter().score);
                        }).SetEase(Ease::Linear);
}

void IncreaseScoreInGame::ResetScore() {
  counter().score = 0;
  // Told directly, as AddScoreToGame ignores an increase below 1.
  Tell(counter().score);
}
