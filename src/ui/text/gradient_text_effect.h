#pragma once

#include "engine/ui/graphic.h"
#include "game.h"

namespace dovik::UI {

enum class GradientType : int32_t { Vertical = 0, Horizontal = 1 };

// Colours the text or picture beside it from below (or from the left) with the first colour to the last.
class GradientTextEffect : public Component, public GraphicEffect {
 public:
  GradientType gradientType = GradientType::Vertical;
  std::vector<Colour> colors{{}, {}};  // fewer than two change nothing

  static Colour MultiLerp(const std::vector<Colour>& colours, float t);
  // The colour at the upper left corner.
  Colour TopLeft() const;

  void Rewrite(Geometry& geometry) override;
  void OnEnabled() override { Redraw(); }
  void OnDisabled() override { Redraw(); }
  void Redraw();  // after a change to the above
};

}  // namespace dovik::UI

using dovik::UI::GradientTextEffect;
