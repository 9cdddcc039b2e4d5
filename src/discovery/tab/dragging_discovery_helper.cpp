#include "discovery/tab/dragging_discovery_helper.h"

#include "discovery/tab/layout_discovery.h"

DESCRIBE(DraggingDiscoveryHelper) {}

void DraggingDiscoveryHelper::OnFrame() {
  constexpr float kFarEnough = 50;
  const ScrollView& view = *object().Get<ScrollView>();
  LayoutDiscovery* const layout = object().GetInParents<LayoutDiscovery>();
  if (!layout) return;
  // As it is seen: the header moves the list's upper edge itself.
  const float place = layout->object().ToLocal(view.content->Position()).y,
              step = place - std::exchange(last_, place);
  const bool wasDragged = std::exchange(wasDragged_, view.IsDragged());
  // The frame in which the finger leaves counts: a short flick has no other.
  if (!wasDragged_ && !wasDragged) {
    way_ = 0;
    return;
  }
  way_ = way_ * step < 0 ? step : way_ + step;
  if (std::abs(way_) <= kFarEnough) return;
  way_ > 0 ? layout->MoveRectUp() : layout->MoveRectDown();
}
