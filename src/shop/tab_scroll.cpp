/*
 * Slides the contents of a shop page in or out, item by item, and colours the tab buttons. MoveTab
 * notes where each item rests, switches the layout components off and starts one tween per item. A
 * routine then waits out the slowest of them, and onMoveDone uses Cancel to put everything at rest
 * before it hides the page or scrolls it.
 */
#include "shop/tab_scroll.h"

#include "engine/data/describe.h"
#include "shop/shop_popup.h"

DESCRIBE(TabScrollBase) {
  field("shopPopup", &TabScrollBase::shopPopup);
  field("itemsMove", &TabScrollBase::itemsMove);
  field("list", &TabScrollBase::list);
  field("verticalLayouts", &TabScrollBase::verticalLayouts);
  field("scrollRect", &TabScrollBase::scrollRect);
}
DESCRIBE(ButtonTabShop) {
  field("text", &ButtonTabShop::text).Required();
  field("imgIcon", &ButtonTabShop::imgIcon).Required();
  field("toggle", &ButtonTabShop::toggle).Required();
  field("ColorNormal", &ButtonTabShop::ColorNormal);
  field("ColorPressed", &ButtonTabShop::ColorPressed);
}

namespace {

// The longest delay and the tween together, 0.15 + 0.24 = 0.39 seconds, so the wait covers the
// last item too.
constexpr float kSlideTakes = TabScrollBase::TimeTweenItem + TabScrollBase::MaxDelayTweenItem;
constexpr float kScrollsToTop = 0.2f;  // seconds

}  // namespace

void TabScrollBase::MoveTab(bool isLeft, int curPos, bool isActive) {
  cacheIsActive = isActive;
  object().SetActive(true);
  // One that is moving goes on from where it is.
  if (!std::exchange(isMoving_, true)) {
    // One more layout before the groups are switched off, so that the places noted below are the
    // laid out ones.
    if (isActive) ForceLayout(object());
    for (const Ref<Component>& layout : verticalLayouts) layout->SetEnabled(false);
    for (const Ref<UiRect>& item : Movers()) {
      // The rest is noted before the shift: an item 300 wide at 50 with curPos 1 starts from 350
      // and has 50 as its rest.
      movers_.push_back({item, item->position.x});
      item->position.x += item->Width() * float(curPos);
    }
  }
  for (const Mover& mover : movers_) {
    const Ref<UiRect> item = mover.item;
    if (!item) continue;
    // A call in mid slide finds the former tween still writing position.x; it would pull against
    // the new one.
    KillTweens(*item);
    // The signed distance from rest. With width 300, an item at 200 leaves to the right even if
    // isLeft is set; at 100, isLeft decides.
    const float rest = mover.rest, width = item->Width(), way = item->position.x - rest;
    // What has hardly come leaves on the side where it still is.
    const bool goesLeft = std::abs(way) > width / 2 ? way < 0 : isLeft;
    const float to = isActive ? rest : rest + (goesLeft ? -width : width);
    TweenValue(
        *item, [item] { return Vec4{item->position.x}; }, [item](Vec4 x) { item->position.x = x.x; },
        Vec4{to}, TimeTweenItem)
        .SetDelay(DelayOf(*item));
  }
  // A slide that is turned round gets the full wait again instead of ending by the first one's
  // clock.
  StopRoutine(completion_);
  completion_ = StartRoutine(CompleteLater());
}

std::vector<Ref<UiRect>> TabScrollBase::Movers() const {
  std::vector<Ref<UiRect>> movers = itemsMove;
  for (int i = list ? list->FirstShown() : 0; list && i < list->Count(); ++i) {
    SceneObject* const row = list->ShownItem(i);
    if (!row) break;
    movers.push_back(RectOf(*row));
  }
  return movers;
}

// Those above the middle go first.
float TabScrollBase::DelayOf(const UiRect& item) const {
  const auto middle = [](const UiRect& rect) {
    const auto corners = rect.WorldCorners();
    return (corners[0].y + corners[1].y) / 2;
  };
  const auto view = RectOf(shopPopup->object()).WorldCorners();
  const float below = (middle(RectOf(object())) - middle(item)) / ((view[1].y - view[0].y) / 2);
  // An item half a view above the page's middle starts at once, one at the middle after 0.075
  // seconds, one half a view below after 0.15. The clamp holds farther ones to these limits.
  return MaxDelayTweenItem / 2 * (1 + std::clamp(below, -1.0f, 1.0f));
}

Routine TabScrollBase::CompleteLater() {
  co_await Seconds(kSlideTakes);
  onMoveDone();
}

void TabScrollBase::onMoveDone() {
  const bool stays = cacheIsActive;
  Cancel();
  if (!stays) return object().SetActive(false);
  // A negative position means that no scroll is wanted; scrollTo sets it to -1 when done, so each
  // wish is served once.
  if (shopPopup->CurTabShopType() == type() && shopPopup->CachePosScrollTabDisplay >= 0) scrollTo();
}

void TabScrollBase::Cancel() {
  // Without a slide there are no noted places to restore, so a second call changes nothing.
  if (!std::exchange(isMoving_, false)) return;
  StopRoutine(completion_);
  for (const auto& [item, rest] : movers_) {
    if (!item) continue;
    KillTweens(*item);
    item->position.x = rest;
  }
  movers_.clear();
  // Only now that the items are back at rest may the layouts work on them again.
  for (const Ref<Component>& layout : verticalLayouts) layout->SetEnabled(true);
}

void TabScrollBase::scrollTo() {
  if (!scrollRect) return;
  scroll_.Kill();
  const auto move = [this](float height) { scrollRect->SetPosition({scrollRect->Position().x, height}); };
  scroll_ = TweenNumber(*scrollRect, scrollRect->Position().y, shopPopup->CachePosScrollTabDisplay,
                        kScrollsToTop, move)
                .OnComplete([this] { shopPopup->CachePosScrollTabDisplay = -1; });
}

void ButtonTabShop::setPressed(bool isPress) {
  text->colour = imgIcon->colour = isPress ? ColorPressed : ColorNormal;
  toggle->SetSilently(isPress);
}
