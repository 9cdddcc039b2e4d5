#pragma once

#include "engine/draw/font.h"
#include "engine/draw/renderer.h"

class GamePlayCore;

// Draws over a field's tiles where each can be touched, its number, and where fingers touch.
class FieldLines : public engine::Renderer {
 public:
  static bool AreShown();
  static void Show(bool areShown);  // on each field from now on

  engine::Rect BoundsAt(const engine::Affine& world) const override;
  void Draw(engine::Painter& painter, const engine::Affine& world) override;

 private:
  engine::Geometry lines_;
  std::vector<engine::TextLayout> numbers_;
};
