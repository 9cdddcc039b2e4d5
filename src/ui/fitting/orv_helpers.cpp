/*
 * Changes single parts of a place, scale or size, and answers questions about what is seen. The
 * setters read the present value and write it back with one part replaced. The size functions
 * compare the measured size with the wanted one and correct by that ratio, so they need no
 * knowledge of the sprite's own size or its parents' scales.
 */
#include "ui/fitting/orv_helpers.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"

void OrvHelpers::SetLocalX(SceneObject& object, float x) {
  const Vec3 at = object.LocalPosition();
  object.SetLocalPosition({x, at.y, at.z});
}
void OrvHelpers::SetLocalY(SceneObject& object, float y) {
  const Vec3 at = object.LocalPosition();
  object.SetLocalPosition({at.x, y, at.z});
}
void OrvHelpers::SetLocalPosition(SceneObject& object, float x, float y) {
  object.SetLocalPosition({x, y, object.LocalPosition().z});
}
// Keeps the world's y and z, so under a turned parent more than one local coordinate may change.
void OrvHelpers::SetX(SceneObject& object, float x) {
  const Vec3 at = object.Position();
  object.SetPosition({x, at.y, at.z});
}
void OrvHelpers::SetY(SceneObject& object, float y) {
  const Vec3 at = object.Position();
  object.SetPosition({at.x, y, at.z});
}

void OrvHelpers::SetSizeX(SpriteRenderer* renderer, float width) {
  if (!renderer) return LogError("OrvHelpers => SetSizeX: SpriteRenderer is null.");
  const float now = renderer->Bounds().width;
  // A sprite 2 wide at scale 1.5 that should be 4 wide gets 1.5 * 4 / 2 = 3. A width of zero is
  // left alone, as it can't be divided by.
  if (now > 0) SetLocalScaleX(renderer->object(), renderer->object().LocalScale().x * width / now);
}

void OrvHelpers::SetSizeY(SpriteRenderer* renderer, float height) {
  if (!renderer) return LogError("OrvHelpers => SetSizeY: SpriteRenderer is null.");
  const float now = renderer->Bounds().height;
  if (now <= 0) return;
  if (renderer->mode == SpriteMode::Sliced || renderer->mode == SpriteMode::Tiled) {
    const Rect drawn = renderer->LocalBounds();
    // The ratio goes into the drawn height, while the width is written back as it was. A local
    // height of 2 that measures 4 in the world and should be 6 becomes 3.
    renderer->size = {drawn.width, drawn.height * height / now};
  } else {
    SetLocalScaleY(renderer->object(), renderer->object().LocalScale().y * height / now);
  }
}

void OrvHelpers::SetSize(SpriteRenderer* renderer, Vec2 size) {
  // The axes are set one after the other, each by its own measurement. A null renderer is logged
  // by both calls.
  SetSizeX(renderer, size.x);
  SetSizeY(renderer, size.y);
}

float OrvHelpers::GetSizeY(const SpriteRenderer& renderer) {
  // A sliced sprite is measured by its local height and its own scale, so its parents' scales
  // don't count here; the other modes, tiled included, go by their bounds.
  return renderer.mode == SpriteMode::Sliced
             ? renderer.LocalBounds().height * renderer.object().LocalScale().y
             : renderer.Bounds().height;
}

void OrvHelpers::GetViewMinMax(const Camera& camera, Vec3& min, Vec3& max) {
  // Only x and y come from the camera's view.
  const Rect view = camera.WorldRect();
  min = {view.x, view.y};
  max = {view.Right(), view.Top()};
}

bool RectTransformExtension::IsVisible(const UiRect& rect, Rect screenRect) {
  // An empty rectangle stands for the whole screen, also when a caller passes one on purpose.
  if (screenRect == Rect()) screenRect = {0, 0, ScreenSize().x, ScreenSize().y};
  const Vec3 middle = rect.object().ToWorld(rect.Local().Centre());
  for (const Camera* camera : Camera::All()) {
    // Each layer is one bit of the camera's mask: layer 5 is 32. A camera that leaves this layer
    // out is passed over, and one that draws it and has the point inside is enough.
    const bool shows = camera->layers & (1u << rect.object().layer);
    if (shows && screenRect.Contains(camera->ToScreen(middle).XY())) return true;
  }
  return false;
}

void SpriteRendereExtensions::CopyProperties(SpriteRenderer& receiver, const SpriteRenderer& original) {
  SceneObject& object = receiver.object();
  const SceneObject& from = original.object();
  object.layer = from.layer;
  receiver.sprite = original.sprite;
  receiver.colour = original.colour;
  receiver.sortingOrder = original.sortingOrder;
  receiver.SetSortingLayer(original.SortingLayer());
  receiver.flipX = original.flipX;
  receiver.flipY = original.flipY;
  receiver.maskRule = original.maskRule;
  receiver.mode = original.mode;
  receiver.size = original.size;
  // Place and rotation are taken in the world, the scale relative to the parent, so the sizes
  // match only where the parents' scales do.
  object.SetPosition(from.Position());
  object.SetRotation(from.Rotation());
  object.SetLocalScale(from.LocalScale());
}
