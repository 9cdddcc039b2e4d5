#pragma once

#include "engine/draw/animator.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "game.h"

// Bounces below a list while there is more to see.
class ScrollViewArrow : public Component {
 public:
  Ref<SceneObject> arrow;
  Ref<ScrollView> scrollView;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  Vec2 originPosition_;
};

// Plays "show" once the list has left its end, and "hide" as it comes back.
class ScrollViewHint : public Component {
 public:
  Ref<ScrollView> scroll;
  Ref<Animator> anmtor;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnValueChange(Vec2 position);
  std::string currState_ = "hide";
};

// Moves a list on by itself, to its end.
class AutoScroll : public Component {
 public:
  Ref<ScrollView> scrollView;
  float scrollSpeed = 0.05f;  // of the window's height in a second
  void OnFrame() override;
};

// A picture that sweeps across its rectangle, like a shine.
class ScrollImage : public Image {
 public:
  float speed = 0;          // widths of the rectangle in a second
  float min = -1, max = 1;  // where it begins and ends, in such widths
  float offsetPercent = 0;  // where it is
  float delayTime = 0;      // seconds between two sweeps

  void OnEnabled() override { sweep_ = StartRoutine(Sweep()); }
  void OnDisabled() override { StopRoutine(sweep_); }
  void Draw(Painter& painter, const Affine& place, float alpha) override;
  // What is to be seen of the picture now.
  const Geometry& Band();

 private:
  Routine Sweep();
  RoutineHandle sweep_;
  Geometry band_;
};
