#pragma once

#include "engine/draw/font.h"
#include "engine/draw/renderer.h"

class GamePlayCore;

// Draws over the field's tiles where each can be touched, its number, and where fingers touch. It goes with the field;
// FieldLines::Show brings it to the next one, too.
class FieldLines : public engine::Renderer {
 public:
  static bool AreShown();
  static void Show(bool areShown);

  engine::Rect BoundsAt(const engine::Affine& world) const override;
  void Draw(engine::Painter& painter, const engine::Affine& world) override;

 private:
  engine::Geometry lines_;
  std::vector<engine::TextLayout> numbers_;
};
