/*
 * Shows a button that scrolls a list back to its top. OnFrame compares where a drag began with
 * where it ended and shows or hides the button by that, OnScrolled hides it once the top is
 * reached, and a tap starts the ScrollToTop routine.
 */
#include "discovery/tab/back_to_top_controller.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"

DESCRIBE(Orvane::BackToTopController) {
  using Control = Orvane::BackToTopController;
  field("scrollRect", &Control::scrollRect).Required();
  field("backToTopButton", &Control::backToTopButton).Required();
  field("scrollToTopDuration", &Control::scrollToTopDuration);
  method("OnBackToTop", &Control::OnBackToTop);
}

namespace Orvane {

// Shares of the list, 1 is its top.
constexpr float kFarFromTop = 0.9f, kAtTop = 0.99f;

void BackToTopController::OnCreated() {
  backToTopButton->SetActive(false);
  scrollRect->moved.Add(this, &BackToTopController::OnScrolled);
}

void BackToTopController::OnScrolled(Vec2 position) {
  if (position.y > kAtTop) backToTopButton->SetActive(false);
}

void BackToTopController::OnFrame() {
  const bool isDragged = scrollRect->IsDragged();
  if (isDragged == std::exchange(isDragged_, isDragged)) return;
  // A smaller place is further from the top. A drag from 0.5 to 0.4 hides the button, one from 0.5
  // to 0.6 shows it, and one from 0.85 to 0.95 changes nothing.
  const float place = scrollRect->Position().y;
  if (isDragged) {
    beginDragPosition_ = place;
  } else if (place < beginDragPosition_) {
    backToTopButton->SetActive(false);
  } else if (place < kFarFromTop) {
    backToTopButton->SetActive(true);
  }
}

void BackToTopController::OnBackToTop() {
  // A second routine would move the same list at the same time.
  if (!isScrolling_) StartRoutine(ScrollToTop());
  backToTopButton->SetActive(false);
}

Routine BackToTopController::ScrollToTop() {
  isScrolling_ = true;
  scrollRect->Stop();
  const Vec2 start = scrollRect->Position(), top{0, 1};
  for (float elapsed = 0; elapsed < scrollToTopDuration; elapsed += Time().DeltaTime()) {
    scrollRect->SetPosition(start + (top - start) * std::clamp(elapsed / scrollToTopDuration, 0.0f, 1.0f));
    co_await NextFrame();
  }
  // The loop ends once the time is used up, so its last step can fall short of the top. A duration
  // of 0 skips the loop and comes straight here.
  scrollRect->SetPosition(top);
  isScrolling_ = false;
}

}  // namespace Orvane
