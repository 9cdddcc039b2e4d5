#pragma once

#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "ui/text/text_orv.h"

// Seconds that run out, as a number and in a ring.
class CountdownView : public Component {
 public:
  Ref<TextOrv> lbCountdown;
  Ref<Image> spriteCountdown;  // fills up

  void DoCountdown(float duration, float timePerStep, std::function<void()> OnComplete);
  void StopCountdown() { tween.Kill(); }
  float currentCountdown = 0;

 private:
  Tween tween;
};

namespace Orvane::Cantrels {

// A row of marks, some of them reached.
class RecordView : public Component {
 public:
  std::vector<Ref<SceneObject>> recordItem;  // its child "On" is seen once it is reached
  Ref<CanvasGroup> widget;

  void SetVisible(bool visible, float fadeDuration);
  void ShowNumRecord(int num, bool hideInactive);
};

}  // namespace Orvane::Cantrels
