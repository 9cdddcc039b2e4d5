#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "engine/time/tween.h"

// A number from 0 on, the units first.
struct NumberDigits {
  int digit[10];
  int count = 0;
  explicit NumberDigits(int number) {
    do digit[count++] = number % 10;
    while (number /= 10);
  }
};

// One digit that is a picture.
class SpriteNumberItem : public Component {
 public:
  std::vector<Ref<Sprite>> numbers;  // 0 to 9, then the blank one
  Ref<SpriteRenderer> render;
  bool isInvisible = false;

  void SetNumber(int num);
  void SetInvisible();
  void FadeOutRenderer(float time);
  void OnCreated() override;

 private:
  void Show(size_t picture);
};

// The score of a play, centred, with a badge while points count twice and one for the day's multiplier.
class SpriteNumberGeneric : public Component {
  DESCRIBED;

 public:
  void RenderNumber(int number);
  void FadeOutScore(float duration);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnScoreChange(int score);
  void ShowMultiplier();
  void OnFeverModeColor(Message& message);

  std::vector<Ref<SpriteNumberItem>> numbers;  // the first is the leftmost
  Ref<SceneObject> genaricNumber;              // what each is a copy of
  int limitNumberColumn = 9;
  float spaceAmongNumber = 47;
  Ref<SceneObject> x2Fever;
  Ref<SceneObject> multiplier;
  Ref<TextRenderer> textMultiplier;
  Vec3 cachePosition;  // of the parent, which moves so that the number stands in the middle
  Vec2 scale{80, 80};
  bool showEffect = true;  // the badge follows the fever
};

// A number of up to four digits with a sign before it. The first slot is for the units.
class PerfectContinuity : public Component {
  DESCRIBED;

 public:
  void ShowPerfect(int add);  // below 1: nothing
  void testFun() { ShowPerfect(test); }

 private:
  std::vector<Ref<Sprite>> _phase_1;  // 0 to 9, then the sign
  std::vector<Ref<SpriteRenderer>> _mainRendr;
  bool _centerAlign = false;
  int test = 199;
};
