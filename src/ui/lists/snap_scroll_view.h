#pragma once

#include "engine/input/touch.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "ui/visual_state/visual_state.h"

// Pages beside each other that a swipe anywhere on the screen turns. Each page is a visual state with three
// states: waiting on the left, in the middle, waiting on the right.
class SnapScrollView : public Component {
 public:
  std::vector<Ref<VisualState>> children;  // all that there could be
  float sensitive = 1;                     // how readily they follow the finger
  float amountSwipe = 1;                   // pages for a finger's way across the screen
  float minSnap = 20;                      // pixels that a finger moves to the right for the page before
  bool snap = false;                       // turns with the slightest swipe, else to the nearest page
  bool allowNext = true, lockScroll = false;
  bool autoScroll = false;
  float timeAutoScroll = 3;  // seconds for a page
  Ref<ScrollView> scrollableContent;

  Event<float> OnProgressChanged;  // in pages: 1.5 is between the second and the third
  Event<int> OnPageChanged;
  Event<bool> OnDragging;  // whether the finger has come further than a touch

  // Shows the pages of these names, from the first on. Unknown ones are left out.
  void Init(const std::vector<std::string>& activeItems);
  void AddChild(VisualState* item);
  void SetPage(int page, float tweenTime);
  void SetLock(bool isLock) { lockScroll = isLock; }

  float progress() const { return progress_; }
  int PageCount() const { return int(activeChildren_.size()); }
  int CurrentPage() const { return int(Round(progress_)); }
  std::string GetCurrentPageName() const;

  // For input that comes from elsewhere. Ignored while a page turns by itself.
  bool BeginDrag(Vec2 position);
  void OnDrag(Vec2 position);
  void OnEndDrag(Vec2 position);
  void KillAllTween();

  void OnFrame() override;
  void OnDisabled() override { KillAllTween(); }
  void OnFocused(bool focused) override;

 private:
  void UpdateChildren();
  void FollowFinger();
  void EndTouch(Vec2 position);
  void TurnTo(int page, float seconds, std::function<void()> done = {});

  std::vector<Ref<VisualState>> activeChildren_;
  float progress_ = 0, shownProgress_ = -1;
  bool beginDrag_ = true, isTweening_ = false, inited_ = false;
  Vec2 prevPosition_, prevPositionBegan_;
  std::optional<bool> horz_;  // whether the finger goes sideways, once that is known
  float autoScrollCountdown_ = 0;
  Tween tween_;
};
