#include "discovery/tab/dragging_discovery_helper.h"

#include "discovery/tab/layout_discovery.h"

DESCRIBE(DraggingDiscoveryHelper) {}

void DraggingDiscoveryHelper::OnFrame() {
  constexpr float kFarEnough = 50;
  const ScrollView& view = *object().Get<ScrollView>();
  const float step = view.DragStep().y;
  const bool wasDragged = std::exchange(wasDragged_, view.IsDragged());
  // The frame in which the finger leaves counts: a short flick has no other.
  if (!wasDragged_ && !wasDragged) {
    way_ = 0;
    return;
  }
  way_ = way_ * step < 0 ? step : way_ + step;
  if (std::abs(way_) <= kFarEnough) return;
  LayoutDiscovery* const layout = object().GetInParents<LayoutDiscovery>();
  if (layout) way_ > 0 ? layout->MoveRectUp() : layout->MoveRectDown();
}
