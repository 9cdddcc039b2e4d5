/*
 * Supplies a countdown and a row of marks. DoCountdown sets the times and the callback, then
 * OnFrame advances them, redraws through Show and calls back once at the end; StopCountdown merely
 * halts it and leaves the display as it stands. RecordView fades its row in or out and switches
 * the marks one by one.
 */
#include "legacy/notes/continue_widgets.h"

#include "engine/app/focus.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "ui/effects/fade_group.h"

using Orvane::Cantrels::RecordView;

DESCRIBE(CountdownView) {
  field("lbCountdown", &CountdownView::lbCountdown).Required();
  field("spriteCountdown", &CountdownView::spriteCountdown).Required();
}
DESCRIBE(RecordView) {
  field("recordItem", &RecordView::recordItem).Required();
  field("widget", &RecordView::widget).Required();
}

// Both times are divisors in Show, so they must be above zero. Starting again replaces a running
// countdown and its callback.
void CountdownView::DoCountdown(float duration, float timePerStep, std::function<void()> OnComplete) {
  object().SetActive(true);
  duration_ = duration, timePerStep_ = timePerStep, passed_ = 0;
  onComplete_ = std::move(OnComplete);
  isCounting_ = true;
  Show();
}

void CountdownView::Show() {
  spriteCountdown->style.fillAmount = passed_ / duration_;
  // The number falls in whole steps while the ring moves smoothly: 8 seconds in steps of 1 show 6
  // after 2.5. The small addition keeps a step from coming late when the division lands just under
  // a whole number.
  currentCountdown = duration_ - std::floor(passed_ / timePerStep_ + 1e-4f) * timePerStep_;
  lbCountdown->SetText(ToText(currentCountdown));
}

void CountdownView::OnFrame() {
  if (!isCounting_ || !IsFocused()) return;
  // Capped so that the last frame shows a full ring and not more.
  passed_ = std::min(passed_ + Time().DeltaTime(), duration_);
  Show();
  if (passed_ < duration_) return;
  isCounting_ = false;
  // The count is off and the callback taken out before the call, so the callback may start a new
  // countdown.
  std::exchange(onComplete_, nullptr)();
}

namespace Orvane::Cantrels {

void RecordView::SetVisible(bool visible, float fadeDuration) {
  const float alpha = visible ? 1 : 0;
  // An earlier fade would otherwise keep changing the alpha against the new one.
  KillTweens(*widget);
  if (fadeDuration <= 0) {
    object().SetActive(visible);
    widget->alpha = alpha;
    return;
  }
  // Fading in needs the object active from the start; fading out switches it off only when done.
  if (visible) object().SetActive(true);
  FadeGroup(*widget, alpha, fadeDuration).OnComplete([this, visible] { object().SetActive(visible); });
}

void RecordView::ShowNumRecord(int num, bool hideInactive) {
  // A number beyond the row leaves the marks as they were.
  if (num > int(recordItem.size())) return;
  for (int i = 0; i < int(recordItem.size()); ++i) {
    const Ref<SceneObject>& mark = recordItem[size_t(i)];
    // For 2 of 3 marks, hiding leaves two seen; not hiding shows three, with "On" lit in the first
    // two.
    mark->SetActive(i < num || !hideInactive);
    mark->Find("On")->SetActive(i < num);
  }
}

}  // namespace Orvane::Cantrels
