/*
 * Keeps the place among the pages in one number, progress_, which drags and tweens change and
 * UpdateChildren turns into a state for each page. OnFrame first shows the progress, then counts
 * down to the automatic turn, then reads the finger, so a drag is seen a frame later. While
 * isTweening_ is set, drags are refused, which keeps finger and tween from writing progress_
 * together. Nothing runs in OnFrame before Init.
 */
#include "ui/lists/snap_scroll_view.h"

#include "engine/data/describe.h"
#include "engine/draw/screen.h"

DESCRIBE(SnapScrollView) {
  field("children", &SnapScrollView::children);
  field("sensitive", &SnapScrollView::sensitive);
  field("amountSwipe", &SnapScrollView::amountSwipe);
  field("minSnap", &SnapScrollView::minSnap);
  field("snap", &SnapScrollView::snap);
  field("allowNext", &SnapScrollView::allowNext);
  field("lockScroll", &SnapScrollView::lockScroll);
  field("autoScroll", &SnapScrollView::autoScroll);
  field("timeAutoScroll", &SnapScrollView::timeAutoScroll);
  field("scrollableContent", &SnapScrollView::scrollableContent);
}

namespace {
constexpr float kAutoTurn = 0.5f, kNearestTurn = 0.15f;  // seconds
constexpr float kFollow =
    100 / 60.0f;              // the share of the finger's way that a page takes in a frame, at most 1
constexpr float kTouch = 10;  // pixels
}  // namespace

void SnapScrollView::Init(const std::vector<std::string>& activeItems) {
  KillAllTween();
  activeChildren_.clear();
  for (const std::string& name : activeItems) {
    const auto page = std::find_if(children.begin(), children.end(), [&](const Ref<VisualState>& child) {
      return child && child->object().name() == name;
    });
    if (page == children.end()) continue;
    (*page)->object().SetActive(true);
    activeChildren_.push_back(*page);
  }
  progress_ = 0;
  // Differs from any real progress, so that UpdateChildren doesn't take the new pages for already
  // shown.
  shownProgress_ = -1;
  UpdateChildren();
  inited_ = true;
  autoScrollCountdown_ = timeAutoScroll;
}

void SnapScrollView::AddChild(VisualState* item) {
  if (item) children.emplace_back(item);
}

void SnapScrollView::UpdateChildren() {
  if (progress_ == shownProgress_) return;
  shownProgress_ = progress_;
  for (size_t i = 0; i < activeChildren_.size(); ++i) {
    // State 1 is the middle. At progress 1.5 page 1 gets 0.5 and page 2 gets 1.5, each half way;
    // page 4 would get 3.5 and is held at 2.
    if (activeChildren_[i]) activeChildren_[i]->SetState2(std::clamp(float(i) - progress_ + 1, 0.0f, 2.0f));
  }
  OnProgressChanged(progress_);
}

void SnapScrollView::TurnTo(int page, float seconds, std::function<void()> done) {
  tween_.Kill();
  isTweening_ = true;
  tween_ = TweenNumber(*this, progress_, float(page), seconds, [this](float at) { progress_ = at; });
  tween_.OnComplete([this, done = std::move(done)] {
    // Cleared before done is called, so that done may start another turn without losing its lock.
    isTweening_ = false;
    if (done) done();
  });
}

void SnapScrollView::SetPage(int page, float tweenTime) {
  // Compares with the nearest page, so half way through a move a call for that page changes
  // nothing and sends no event.
  if (page == CurrentPage()) return;
  autoScrollCountdown_ = timeAutoScroll;
  // Sent before the move, so CurrentPage() still gives the old page to the listeners. After a
  // swipe with snap the event comes when the turn is complete.
  OnPageChanged(page);
  KillAllTween();
  if (tweenTime > 0) return TurnTo(page, tweenTime);
  progress_ = float(page);
  UpdateChildren();
}

std::string SnapScrollView::GetCurrentPageName() const {
  const int page = CurrentPage();
  return page < PageCount() && activeChildren_[size_t(page)] ? activeChildren_[size_t(page)]->object().name()
                                                             : "";
}

bool SnapScrollView::BeginDrag(Vec2 position) {
  if (isTweening_) return false;
  prevPosition_ = prevPositionBegan_ = position;
  return true;
}

void SnapScrollView::OnDrag(Vec2 position) {
  if (isTweening_ || activeChildren_.empty()) return;
  const Vec2 way = position - prevPosition_;
  if (!horz_) {
    const float across = std::abs(way.x), up = std::abs(way.y);
    // One direction must be over a pixel and more than twice the other. A way of 2 across and 5 up
    // ends the touch here; 3 by 2 decides nothing yet, but still moves the pages.
    if (up > 1 && up > 2 * across) return EndTouch(prevPosition_);
    if (across > 1 && across > 2 * up) {
      horz_ = true;
      // Keeps the list inside from scrolling along with the pages. OnEndDrag switches it on again.
      if (scrollableContent) scrollableContent->SetEnabled(false);
    }
  }
  prevPosition_ = position;
  // Negative, as a finger going left brings the next page: 100 pixels to the left on a screen of
  // 1000 make 0.1 of a page with an amountSwipe of 1.
  const float pages = -way.x / ScreenSize().x * amountSwipe;
  if (!lockScroll && (pages <= 0 || allowNext)) {
    progress_ = std::clamp(progress_ + pages * Clamp01(kFollow * sensitive), 0.0f, float(PageCount() - 1));
  }
  OnDragging(std::abs(position.x - prevPositionBegan_.x) > kTouch);
}

void SnapScrollView::OnEndDrag(Vec2 position) {
  // Stands before the early return, so the list gets its input back even if a turn has begun
  // meanwhile.
  if (horz_ && scrollableContent) scrollableContent->SetEnabled(true);
  horz_.reset();
  if (isTweening_ || activeChildren_.empty()) return;
  if (!snap) {
    TurnTo(CurrentPage(), kNearestTurn);
    return OnPageChanged(CurrentPage());
  }
  const bool isBack = position.x > prevPositionBegan_.x + minSnap;
  // With minSnap 20, a finger from 100 to 125 goes back: 1.8 becomes 1. From 100 to 110 isn't
  // enough, and 1.8 returns to 2. To the left, 2.3 goes on to 3.
  const float page = isBack ? std::floor(progress_) : std::ceil(progress_);
  // Half a second for a whole page, within bounds: 0.7 of a page takes 0.35 seconds, while 0.2
  // would take 0.1 and is raised to 0.15.
  TurnTo(int(page), std::clamp(std::abs(page - progress_) * 0.5f, 0.15f, 0.4f),
         [this] { OnPageChanged(CurrentPage()); });
}

void SnapScrollView::EndTouch(Vec2 position) {
  beginDrag_ = false;
  OnEndDrag(position);
}

void SnapScrollView::KillAllTween() {
  isTweening_ = false;
  tween_.Kill();
}

void SnapScrollView::OnFrame() {
  if (!inited_) return;
  UpdateChildren();
  if (autoScroll && autoScrollCountdown_ > 0) {
    autoScrollCountdown_ -= Time().DeltaTime();
    // SetPage winds the countdown up again. On the last page it stays run out, so the automatic
    // turning rests until SetPage or Init sets it anew.
    if (autoScrollCountdown_ <= 0 && CurrentPage() + 1 < PageCount()) SetPage(CurrentPage() + 1, kAutoTurn);
  }
  FollowFinger();
}

void SnapScrollView::FollowFinger() {
  if (Fingers().empty() || !IsInputEnabled()) {
    if (beginDrag_) EndTouch(prevPosition_);
    return;
  }
  const Finger& finger = Fingers().front();
  if (finger.phase == FingerPhase::Pressed) {
    // A press during a turn is refused, and the rest of that touch is then ignored, even once the
    // turn is over.
    beginDrag_ = BeginDrag(finger.position);
  } else if (beginDrag_ && finger.phase == FingerPhase::Moved) {
    OnDrag(finger.position);
  } else if (beginDrag_ && finger.phase == FingerPhase::Released) {
    EndTouch(finger.position);
  }
}

void SnapScrollView::OnFocused(bool focused) {
  // The release may never be reported after the focus is lost, so the drag ends at its last known
  // place.
  if (!focused && beginDrag_ && inited_) EndTouch(prevPosition_);
}
