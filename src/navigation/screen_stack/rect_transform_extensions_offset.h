#pragma once

#include "engine/ui/ui_rect.h"

// Moves one edge of a rectangle to a distance inside its anchors; the others stay.
struct RectTransformExtensionsOffset {
  static void SetLeft(UiRect& rect, float left) {
    rect.SetOffsets({left, rect.OffsetMin().y}, rect.OffsetMax());
  }
  static void SetRight(UiRect& rect, float right) {
    rect.SetOffsets(rect.OffsetMin(), {-right, rect.OffsetMax().y});
  }
  static void SetTop(UiRect& rect, float top) {
    rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, -top});
  }
  static void SetBottom(UiRect& rect, float bottom) {
    rect.SetOffsets({rect.OffsetMin().x, bottom}, rect.OffsetMax());
  }
};
