#pragma once

#include "engine/draw/sprite_renderer.h"
#include "game.h"

// Fits a room, the line and the borders of the lanes to the view. It stands under the field's camera.
class FieldBackdrop : public Component {
  DESCRIBED;

 public:
  void OnFirstFrame() override;

 private:
  void LayOut();

  Ref<SpriteRenderer> room, line;
  std::vector<Ref<SpriteRenderer>> laneLines;
};
