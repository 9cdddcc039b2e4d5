#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "game.h"

// Show at the middle of the perfect line how a touch was: 0 normal, 1 bad, 2 good, 3 perfect.

// A picture for each status, and an animator that moves it by the trigger "Show".
class StatusPicture : public Component {
 public:
  Ref<Animator> animator;
  Ref<SpriteRenderer> spriteImage;
  std::vector<Ref<Sprite>> lstSprite;  // by status

  void ShowNormal() { SetPicture(0); }
  void ShowBad() { ShowMoving(1); }
  void ShowGood() { ShowMoving(2); }
  void ShowPerfect() { ShowMoving(3); }

 private:
  void SetPicture(size_t status);
  void ShowMoving(size_t status);
};

class PerfectEffect : public StatusPicture {};

class PerfectControl : public Component {
 public:
  Event<int> onShowStatus;
  std::vector<Ref<PerfectEffect>> lstPerfect;  // take turns
  int count = 0;                               // whose turn it is
  bool needShow = true;                        // until a status comes while this is hidden

  void ShowStatus(int status);
  void PlayAnimationLine() {}
};

// Two ways for the line's middle itself to answer.
class LineCenterEffectOp1 : public StatusPicture {
 public:
  Ref<PerfectControl> perfectCtr;
  void ShowStatus(int status);
  void OnFirstFrame() override;
};

class LineCenterEffectOp2 : public Component {
 public:
  Ref<PerfectControl> perfectCtr;
  Ref<Animator> animator;
  void ShowStatus(int status);
  void OnFirstFrame() override;
};

class LineCenterGamePlay : public Component {};
