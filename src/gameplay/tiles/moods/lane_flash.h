#pragma once

#include "engine/draw/sprite_renderer.h"

// A light over the whole lane of a tile, for the skins that have one.
struct LaneFlash {
  static void Prepare(engine::SpriteRenderer& light, float laneWidth);  // there, but dark
  static void Show(engine::SpriteRenderer& light);
  static void Hide(engine::SpriteRenderer& light);
  static void Flash(engine::SpriteRenderer& light);
};
