/*
 * Counts a timer down by the frame's time once Run has started it, writes what is left on the
 * label and raises OnComplete once per run.
 */
#include "base/time/ui_timer.h"

#include "engine/data/describe.h"

DESCRIBE(UITimer) {
  field("countText", &UITimer::countText);
  field("countdownTime", &UITimer::countdownTime);
  method("Run", &UITimer::Run);
  event("OnStart", &UITimer::OnStart);
  event("OnComplete", &UITimer::OnComplete);
}

void UITimer::Init(float time, bool run) {
  timer = countdownTime = time;
  isComplete = shouldStart = false;
  ShowTime();
  if (run) Run();
}

void UITimer::Run() {
  isComplete = false;
  shouldStart = true;
  timer = countdownTime;
  OnStart();
}

void UITimer::OnFrame() {
  if (!shouldStart || isComplete) return;
  if (timer > 0) {
    timer = std::max(timer - Time().DeltaTime(), 0.0f);
    ShowTime();
  } else {
    // Set before the event, so that a listener may call Run and have its new countdown stand.
    isComplete = true;
    OnComplete();
  }
}

void UITimer::ShowTime() {
  // Rounded up, so 2.1 shows "3s" and "0s" appears only when nothing is left.
  if (countText) countText->SetText(std::to_string(int(std::ceil(timer))) + "s");
}
