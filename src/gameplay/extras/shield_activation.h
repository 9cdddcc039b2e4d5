#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "engine/input/touch.h"
#include "gameplay/field/boosters.h"
#include "ui/visual_state/visual_state.h"

// The shields of a play. Each takes a mistake, and for some seconds all that follow. After a continue there
// is one for nothing.
class ShieldActivation : public PlayShield {
  DESCRIBED;

 public:
  static constexpr const char *APPEAR = "Appear", *APPEAR_NO_MISS = "AppearNoMiss", *DISAPPEAR = "Disappear",
                              *TIMER = "Timer";
  int BoostedShields = 0;  // that the player has chosen

  void Setup() override;
  void SetupShieldOneTime() override;
  bool ActivateShield() override;
  void CountDownShield(float seconds) override;
  void HideShield() override;
  void DeActiveBtnExit() override;
  void QuitGameplay();

  bool IsShieldActive() const override { return shieldActive; }
  bool IsNewGameplay() const override { return newGameplay; }
  int RemainingShields() const { return realremainShield; }
  float SecondsLeft() const { return invicibleTimer; }

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  void CheckShieldData();
  int GetMaxRevive() const;
  void Fill(int shields, float buffer);
  void ShowShield();
  void SetTimer(float seconds);
  void SetShieldRemain(int shields);

  Ref<SceneObject> uiShield, exitBtn;
  Ref<Animator> animator;
  Ref<TextRenderer> numberItem;  // the seconds
  Ref<SpriteRenderer> ring;      // runs out with them
  Ref<TextRenderer> textRemain;
  Ref<VisualState> missTextVisualState;  // what is said to a mistake that it took
  bool shieldActive = false, newGameplay = false, isOneTime = false, isShowQuit = false, isRead_ = false;
  bool tapQuit = false;
  int realremainShield = 0, maxShield = 0, maxTimerShown = 0;
  float defaultMaxTime = 5, maxTimeInvicible = 0, invicibleTimer = 0;
};

// What in a scene takes a touch and leaves the song.
class ShieldExit : public Component, public TouchTarget {
 public:
  Ref<ShieldActivation> shield;
  void OnPressed(const Touch&) override {
    if (shield) shield->QuitGameplay();
  }
};
