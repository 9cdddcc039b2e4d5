#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/time/tween.h"

// What the older note engine asks for during a song. Its heights are layout units: a tile has 480.

// Lies where a wrong touch has ended the play.
class NoteDie : public Component {
  DESCRIBED;

 public:
  virtual void Setup(float height);
  virtual void FadeOut(float wait, float duration);  // seconds of real time
  void setUpForThemes(float height);

 protected:
  Ref<SpriteRenderer> sprite;                    // in one piece
  std::vector<Ref<SpriteRenderer>> layoutTiles;  // lower end, stretched middle, upper end
  Ref<SceneObject> UIcurrent, UIthemes;
};

// A box flies from where it was collected to the counter.
class BoxAnimation : public Component {
  DESCRIBED;

 public:
  void PlayAnm();
  void EndAnim();
  bool IsFree() const { return canPlay; }

 private:
  Ref<SceneObject> target;
  float time = 1.2f;  // seconds
  Tween flight_, size_;
  bool canPlay = true;
};

class EventBoxInGameController : public Component {
  DESCRIBED;

 public:
  void PlayAnimation(Vec3 startPos);

 private:
  std::vector<Ref<BoxAnimation>> listAnm;
  Ref<Animator> showBoxCollected;
  Ref<SpriteRenderer> text;
  std::vector<Ref<Sprite>> sps;  // for each count
};
