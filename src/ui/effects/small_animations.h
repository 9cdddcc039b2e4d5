#pragma once

#include "base/bus/question.h"
#include "engine/draw/animator.h"
#include "engine/ui/graphic.h"
#include "game.h"

// A sparkle: it grows, shrinks and waits for a while.
class RotateEffect : public Component {
 public:
  float rotateSpeed = 1;  // degrees a second
  float scaleTo = 1, scaleSpeed = 1;

  void OnEnabled() override;
  void OnFrame() override;

 private:
  float delay_ = 0, timer_ = 0;
  bool isGrowing_ = true;
};

// Something waits here: it grows a little and comes back, again and again.
class Breathe : public Component {
 public:
  Ref<SceneObject> target;            // none: its own object
  float scaleTo = 1.03f, period = 2;  // seconds
  int times = -1;                     // -1: as long as it is seen
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  SceneObject& Target() const { return target ? *target : object(); }
};

// Turns about its upright axis, which is seen as a width that comes and goes.
class Rotate : public Component {
 public:
  void OnFirstFrame() override { width_ = object().LocalScale().x; }
  void OnFrame() override;

 private:
  float angle_ = 0, width_ = 1;
};

class bl_Rotator : public Component {
 public:
  Vec3 Direction{0, 0, 1};
  float Speed = 50;  // 4 degrees a second each
  void OnFrame() override;
};

// A button that flashes through pictures from time to time, while something on it pulses.
class FlashAnimationButton : public Component {
 public:
  Ref<Image> mainAnm;          // none: the one beside it
  Ref<SceneObject> itemScale;  // what pulses, if anything
  std::vector<Ref<Sprite>> listImage;
  float changeImgValue = 0.15f;  // seconds for a picture
  float timeLoopFlash = 1;       // between two flashes
  float timeDelayFlash = 0;      // before the first
  float scaleValue = 1.4f, timeScaling = 0.3f;

  void OnEnabled() override;

 private:
  Routine Flash();
};

// Plays an animation a moment after it is shown.
class DelayShowObject : public Component {
 public:
  float time_delay = 0.1f;
  Ref<Animator> focusAnm;  // none: the one beside it
  void OnEnabled() override;
};

// A mark that goes along with a progress bar.
class downloadAnim : public Component {
 public:
  float lengh = 0, pointStart = 0;  // where the way ends and begins
  void SetCurrentPercent(float value);
};

// The background of the menus.
class ChangeMainBG : public Component {
 public:
  // What fills the view with it: anything with the methods "SetupDefaultSize" and "Scale".
  Ref<Component> bg;
  Ref<SceneObject> lazyBgLoading;  // seen while the configuration is still on its way

  struct Questions {
    Question<bool()> isStartLazy = [] { return false; };
  };
  static Questions& Asks() { return PerRun<Questions>(); }

  void Init();
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  bool inited_ = false;
};
