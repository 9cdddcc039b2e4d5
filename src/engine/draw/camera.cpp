/*
 * Keeps track of the cameras and converts points between the world, a camera's view and the
 * screen. Constructor and destructor maintain a shared list, from which All picks and sorts the
 * acting cameras and Main chooses one. ToScreen goes through ToViewport and ViewAffine, and
 * ToWorld goes back through FromViewport, which undoes the same scaling and turning. Both
 * directions rest on PixelRect, which measures the target texture if there is one and the screen
 * otherwise.
 */
#include "engine/draw/camera.h"

#include "engine/data/describe.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"

namespace engine {
namespace {

struct Cameras {
  std::vector<Camera*> living, acting;
  uint64_t made = 0;
};
// Objects outlive what belongs to a run, so this doesn't; with them gone it is empty.
Cameras& cameras() {
  static Cameras cameras;
  return cameras;
}

}  // namespace

Camera::Camera() : serial_(++cameras().made) {
  cameras().living.push_back(this);
}
Camera::~Camera() {
  std::erase(cameras().living, this);
}

const std::vector<Camera*>& Camera::All() {
  // The list is shared and rebuilt by each call, also by Main, so a result kept from before
  // changes with it.
  std::vector<Camera*>& acting = cameras().acting;
  acting.clear();
  for (Camera* camera : cameras().living) {
    if (camera->IsActing()) acting.push_back(camera);
  }
  std::sort(acting.begin(), acting.end(), [](const Camera* a, const Camera* b) {
    // Cameras of equal depth go in the order they were made. std::sort alone would leave their
    // order open.
    return a->depth != b->depth ? a->depth < b->depth : a->serial_ < b->serial_;
  });
  return acting;
}

Camera* Camera::Main() {
  const std::vector<Camera*>& all = All();
  for (Camera* camera : all) {
    if (camera->object().tag == "MainCamera") return camera;
  }
  for (Camera* camera : all) {
    if (!camera->target) return camera;
  }
  return nullptr;
}

bool Camera::Shows(const SceneObject& object) const {
  // The mask keeps the shift within the 32 bits, so layer 33 tests bit 1.
  return (layers >> (object.layer & 31) & 1) && (!only || object.IsChildOf(*only));
}

Rect Camera::PixelRect() const {
  const Vec2 whole = target ? Vec2{float(target->width()), float(target->height())} : ScreenSize();
  return {view.x * whole.x, view.y * whole.y, view.width * whole.x, view.height * whole.y};
}

float Camera::Aspect() const {
  const Rect pixels = PixelRect();
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

float Camera::PixelsPerUnit() const {
  // The size reaches from the middle to the edge, hence the 2: 1000 pixels at size 5 make 100 per
  // unit.
  return size > 0 ? PixelRect().height / (2 * size) : 0;
}

Affine Camera::ViewAffine() const {
  // Without a size everything falls on the middle instead of dividing by zero.
  if (size <= 0) return {{0, 0}, {0, 0}, {}};
  // With size 5 and aspect 2 these are 0.2 and 0.1, so points 5 up or 10 across land on the edge
  // at 1.
  const float up = 1 / size, across = up / Aspect();
  // The world turns the other way. Its size is the camera's alone: scaled parents don't zoom.
  const float angle = -object().Rotation() * (3.14159265f / 180);
  const float c = std::cos(angle), s = std::sin(angle);
  return {{c * across, s * up}, {-s * across, c * up}, {}};
}

Rect Camera::WorldRect() const {
  const Vec3 middle = object().Position();
  const float half = size * Aspect();
  return {middle.x - half, middle.y - size, 2 * half, 2 * size};
}

Vec2 Camera::ToViewport(Vec3 world) const {
  // The affine has no translation, so the camera's place is taken off first.
  const Vec2 seen = ViewAffine().Apply((world - object().Position()).XY());
  return {(seen.x + 1) / 2, (seen.y + 1) / 2};
}

Vec3 Camera::FromViewport(Vec2 viewport) const {
  // Back from 0 to 1 into world units: with size 5 and aspect 2, (1, 0.5) becomes (10, 0).
  const Vec2 seen{(viewport.x * 2 - 1) * size * Aspect(), (viewport.y * 2 - 1) * size};
  // The opposite sign to ViewAffine, to turn back what it turned.
  const float angle = object().Rotation() * (3.14159265f / 180);
  const float c = std::cos(angle), s = std::sin(angle);
  const Vec3 middle = object().Position();
  return {middle.x + seen.x * c - seen.y * s, middle.y + seen.x * s + seen.y * c, 0};
}

Vec3 Camera::ToScreen(Vec3 world) const {
  const Rect pixels = PixelRect();
  const Vec2 share = ToViewport(world);
  return {pixels.x + share.x * pixels.width, pixels.y + share.y * pixels.height,
          world.z - object().Position().z};
}

Vec3 Camera::ToWorld(Vec2 screen) const {
  const Rect pixels = PixelRect();
  // An empty view has no points to convert and would divide by zero, so the camera's own place is
  // the answer.
  if (pixels.width <= 0 || pixels.height <= 0) return object().Position();
  return FromViewport({(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height});
}

void Camera::Render() {
  Frame::Draw(*this);
}

}  // namespace engine

DESCRIBE(engine::Camera) {
  using engine::Camera;
  field("size", &Camera::size).Alias("orthographicSize");
  field("depth", &Camera::depth);
  field("layers", &Camera::layers).Alias("cullingMask");
  field("only", &Camera::only);
  field("clears", &Camera::clears);
  field("background", &Camera::background).Alias("backgroundColor");
  field("view", &Camera::view).Alias("rect");
  field("target", &Camera::target).Alias("targetTexture");
}
