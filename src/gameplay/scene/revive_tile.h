#pragma once

#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "game.h"
#include "ui/visual_state/visual_state.h"

// What the tap on a revive tile costs or brings.
enum class ReviveType : int32_t { Normal = 0, Free = 1, ExtraRevive = 3 };

// Lies over the missed tile while the player may go on, and counts down with the offer. A tap on it goes on.
class ReviveTile : public Component {
  DESCRIBED;

 public:
  std::function<void()> OnClicked, OnBGClicked;  // on it, and beside it

  void Refresh(ReviveType type, int lane, int extraReviveCount);
  void SetCountDown(int seconds);
  void UpdateProgress(float left);  // the share of the time
  bool IsExtraRevivesState() const;
  bool IsFree() const;

  void OnPointerClick();
  void OnBackgroundClick();
  void OnCreated() override;
  void OnDisabled() override;

 private:
  Ref<SpriteRenderer> sprite;
  Ref<SpriteRenderer> progress;  // rises over it
  Ref<VisualState> tileVS;
  Ref<TextRenderer> countText, extraReviveCount;
  Ref<SceneObject> tapHintEffect, restartBtn;
};
