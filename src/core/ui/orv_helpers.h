#pragma once

#include "engine/draw/sprite_renderer.h"

// Gives pictures a size in the world.
struct OrvHelpers {
  // Scales the object, whatever the picture's mode.
  static void SetSizeX(engine::SpriteRenderer& picture, float width);
  // Changes the drawn size of a sliced or tiled picture, and scales the object of any other.
  static void SetSizeY(engine::SpriteRenderer& picture, float height);
  static void SetSize(engine::SpriteRenderer& picture, engine::Vec2 size) {
    SetSizeX(picture, size.x);
    SetSizeY(picture, size.y);
  }
  static float GetSizeY(const engine::SpriteRenderer& picture);
};

struct SpriteRendereExtensions {
  // How the source looks, and where it stands.
  static void CopyProperties(engine::SpriteRenderer& target, const engine::SpriteRenderer& source);
};
