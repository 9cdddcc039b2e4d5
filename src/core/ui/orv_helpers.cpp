/*
 * Brings a picture to a wanted size by multiplying its present scale or size by wanted over
 * measured, and copies one picture's look and place onto another. A picture that measures 0 in a
 * direction keeps its size there, as there is nothing to divide by.
 */
#include "core/ui/orv_helpers.h"

using namespace engine;

void OrvHelpers::SetSizeX(SpriteRenderer& picture, float width) {
  SceneObject& object = picture.object();
  const float now = picture.Bounds().width;
  const Vec2 scale = object.LocalScale();
  // A picture measured 2 wide at scale 3 and asked to be 4 wide gets scale 6.
  if (now != 0) object.SetLocalScale({scale.x * width / now, scale.y});
}

void OrvHelpers::SetSizeY(SpriteRenderer& picture, float height) {
  SceneObject& object = picture.object();
  const float now = picture.Bounds().height;
  if (now == 0) return;
  if (picture.mode == SpriteMode::Sliced || picture.mode == SpriteMode::Tiled) {
    // With a local height of 2 and a measured height of 6, asking for 12 gives a size of 4, while
    // the object's scale stays as it is.
    picture.size = {picture.LocalBounds().width, picture.LocalBounds().height * height / now};
  } else {
    object.SetLocalScale({object.LocalScale().x, object.LocalScale().y * height / now});
  }
}

float OrvHelpers::GetSizeY(const SpriteRenderer& picture) {
  if (picture.mode == SpriteMode::Sliced)
    return picture.LocalBounds().height * picture.object().LocalScale().y;
  return picture.Bounds().height;
}

void SpriteRendereExtensions::CopyProperties(SpriteRenderer& target, const SpriteRenderer& source) {
  target.object().layer = source.object().layer;
  target.sprite = source.sprite;
  target.colour = source.colour;
  target.sortingOrder = source.sortingOrder;
  target.SetSortingLayer(source.SortingLayer());
  target.flipX = source.flipX;
  target.flipY = source.flipY;
  target.maskRule = source.maskRule;
  target.mode = source.mode;
  target.size = source.size;
  target.object().SetPosition(source.object().Position());
  target.object().SetRotation(source.object().Rotation());
  target.object().SetLocalScale(source.object().LocalScale());
}
