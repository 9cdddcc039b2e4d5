#pragma once

#include "engine/ui/graphic.h"
#include "game.h"

// Multiplies the colours of the picture beside it: at each corner by one, smoothly in between.
class CornerGradient : public Component, public GraphicEffect {
 public:
  Colour upperLeft, upperRight, lowerRight, lowerLeft;

  void Set(const std::array<Colour, 4>& corners);  // in that order
  // A picture that is there for the gradient alone, over another one, goes with it.
  void Switch(bool on, const Graphic* over);

  void Rewrite(Geometry& geometry) override;
  void OnEnabled() override { Redraw(); }
  void OnDisabled() override { Redraw(); }

 private:
  void Redraw();
};
