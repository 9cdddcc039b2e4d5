#pragma once

#include <vector>

#include "engine/draw/geometry.h"
#include "engine/draw/texture.h"
#include "engine/object/object.h"

namespace engine {

// Shows a part of the world on the screen, or in a texture. It looks along z at what lies around its object.
class Camera : public Component {
 public:
  Camera();
  ~Camera() override;

  float size = 9.6f;      // from the middle to the upper edge, in world units
  float depth = 0;        // cameras draw in its order
  uint32_t layers = ~0u;  // a bit for each object layer that it shows
  Ref<SceneObject> only;  // shows nothing but what lies below that object; none: everything
  bool clears = true;     // first fills its view with the colour
  Colour background{0, 0, 0, 1};
  Rect view{0, 0, 1, 1};      // its share of the screen
  Ref<RenderTexture> target;  // instead of the screen

  // The first acting one whose object has the tag "MainCamera", else the first that draws on the screen.
  static Camera* Main();
  // All acting ones in the order in which they draw.
  static const std::vector<Camera*>& All();

  // Whether the object is among those that it shows, wherever they are.
  bool Shows(const SceneObject& object) const;

  float Aspect() const;    // width to height
  Rect WorldRect() const;  // what it shows (of an unturned camera)

  // Screen points are rendered pixels from the lower left. A point's z is its distance from the camera.
  Vec3 ToScreen(Vec3 world) const;
  Vec3 ToWorld(Vec2 screen) const;    // on the plane z = 0
  Vec2 ToViewport(Vec3 world) const;  // 0 to 1 within its view
  Vec3 FromViewport(Vec2 viewport) const;
  float PixelsPerUnit() const;

  // Draws at once: into its target, for a picture that is needed now.
  void Render();

 private:
  friend class Frame;
  friend class Painter;
  Rect PixelRect() const;  // its view on the screen or target
  // From the world, seen from the camera's place, to -1 to 1 on both axes.
  Affine ViewAffine() const;
  uint64_t serial_;
};

}  // namespace engine
