#pragma once

#include "engine/draw/animator.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"

// Turns judged touches into points. The score itself is the counter's.
class IncreaseScoreInGame : public Component {
 public:
  static Event<int>& OnScoreChange();

  Ref<GamePlayCore> field;
  Ref<Animator> animScoreDisplay;  // gets the trigger "Jump" with every change

  void AddScoreToGame(int increase);
  void InCreaseScore(HitPrecision grade);
  void UpdateScore(int from, int to, float duration);
  void ResetScore();

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  void OnJudged(const OnTileHit_PointerDownArgs& touch) { InCreaseScore(touch.Hit); }
  void OnShieldHit(TileBase&, Vec3, HitPrecision grade) { InCreaseScore(grade); }
  void OnCompleted(TileBase& tile);
  void OnFirstStart(int) {
    multiplier_.reset();
    ShowDisplay(true);
  }
  void ShowDisplay(bool shown);
  void OnStartFromCheckPoint(int star, int score);
  void Tell(int score);

  Tween updateProgressTween;
  std::optional<int> multiplier_;  // the player's, asked for once a play
};
