#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "ui/text/text_orv.h"

// Seconds that run out, as a number and in a ring. They wait while another window has the keys.
class CountdownView : public Component {
 public:
  Ref<TextOrv> lbCountdown;
  Ref<Image> spriteCountdown;  // fills up

  void DoCountdown(float duration, float timePerStep, std::function<void()> OnComplete);
  void StopCountdown() { isCounting_ = false; }
  float currentCountdown = 0;

  void OnFrame() override;

 private:
  void Show();

  bool isCounting_ = false;
  float duration_ = 0, timePerStep_ = 1, passed_ = 0;  // seconds
  std::function<void()> onComplete_;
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
