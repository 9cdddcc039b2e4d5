#pragma once

#include <vector>

#include "engine/draw/renderer.h"
#include "engine/input/touch.h"
#include "engine/ui/ui_rect.h"

namespace engine {

class Graphic;

// The reference view that interfaces are drawn for, in layout units. A tablet shows more at the sides, a long
// phone more above and below.
inline constexpr Vec2 kLayoutSize{588, 1045};
// Layout units that one unit of a sprite takes.
inline constexpr float kLayoutPerSpriteUnit = 100;

// The root of an interface. It fills its camera's view, whatever its shape, and takes its place among
// renderers as a whole; inside, later siblings lie above.
class Canvas : public Renderer {
 public:
  Ref<Camera> camera;    // none: the main one
  bool inWorld = false;  // keeps its own place and size instead of filling a view

  Canvas();
  ~Canvas() override;
  void OnCreated() override;
  Camera* ShownBy() const;
  // Its rectangle's size, true before the first frame too.
  void Fit();

  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;

  // What takes touches under a point of the world, the front first.
  static void CollectHits(Camera& camera, Vec3 world, std::vector<TouchHit>& hits);
};

// Acts on all interface objects below it.
class CanvasGroup : public Component {
 public:
  CanvasGroup() { interfaceRole = InterfaceRole::Group; }
  float alpha = 1;
  bool interactable = true;   // else buttons and their like below don't act
  bool blocksTouches = true;  // else touches go through
  bool ignoresParents = false;
};

// Whether all groups above let it act.
bool IsInteractable(const SceneObject& object);

// Cuts off what lies below it at the edges of its own rectangle; touches too.
class ClipArea : public Component {
 public:
  ClipArea() { interfaceRole = InterfaceRole::Clip; }
  float fadeLeft = 0, fadeRight = 0;  // so far from these edges what lies below it fades
};

// Shows its children only where its own picture is.
class PictureMask : public Component {
 public:
  PictureMask() { interfaceRole = InterfaceRole::Mask; }
  bool showsPicture = true;
};

}  // namespace engine
