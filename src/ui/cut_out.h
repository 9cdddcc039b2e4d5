#pragma once

#include "engine/ui/ui_rect.h"
#include "game.h"

// Darkens all of the screen but one control, wherever that is drawn. Its four sides lie around the hole.
class CutOut : public Component {
 public:
  Ref<SceneObject> left, right, above, below;

  // Leaves a hole of that size around a point of the screen, in layout units; answers its centre in this
  // rectangle.
  Vec2 Open(Vec2 screen, Vec2 size);
};

// Where the middle of a control is seen.
Vec2 ScreenCentreOf(const UiRect& control);
