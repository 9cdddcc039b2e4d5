/*
 * Makes one picture from the renderers that the cameras see. For each camera, Sort collects what
 * its view touches, and Paint puts that in order and lets it draw into one shared Painter::Data.
 * Begin has to empty that data before the first camera paints, and Finish has to run before
 * LastSent is read. The spans in Sent point into the shared data, so the next Begin ends them. For
 * the window a copy of the last picture is kept, and an equal one isn't sent to the device again.
 */
#include "engine/draw/frame.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/painter_data.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/typefaces.h"

namespace engine {

// The sort keys are copied out here, so comparing two entries doesn't walk up the objects' parents
// each time.
struct Frame::Seen {
  int layer, order;
  float z;
  uint64_t serial;
  Renderer* renderer;
  Affine world;

  // The greater z comes first and is painted over: of z 5 and z 2 in the same layer and order, 5
  // is drawn before 2. The serial settles ties, since std::sort could otherwise swap equals from
  // one picture to the next.
  bool operator<(const Seen& other) const {
    if (layer != other.layer) return layer < other.layer;
    if (order != other.order) return order < other.order;
    if (z != other.z) return z > other.z;
    return serial < other.serial;
  }
};

namespace {

int64_t number = 0;
Frame::Counts counts;

// A plain sum up the parents, without their scale or rotation: z 1 under a parent at z 2 gives 3,
// however the parent is scaled.
float WorldZ(const SceneObject& object) {
  float z = 0;
  for (const SceneObject* o = &object; o; o = o->parent()) z += o->LocalPosition().z;
  return z;
}

// Touching edges count, so bounds without width or height can still be seen.
bool Overlap(const Rect& a, const Rect& b) {
  return a.x <= b.Right() && b.x <= a.Right() && a.y <= b.Top() && b.y <= a.Top();
}

}  // namespace

std::vector<Renderer*>& Frame::Renderers() {
  static std::vector<Renderer*> all;
  return all;
}
int64_t Frame::Number() {
  return number;
}
Frame::Counts Frame::LastCounts() {
  return counts;
}

// Only collects, in the order of Renderers(); Paint does the ordering. Look calls it just for the
// mark it leaves in seenFrame_.
void Frame::Sort(const Camera& camera, std::vector<Seen>& seen) {
  seen.clear();
  const Vec2 middle = camera.object().Position().XY();
  // Around a turned camera's view too.
  Rect view = camera.WorldRect();
  if (camera.object().Rotation() != 0) {
    // Half the diagonal covers the view at any angle: 8 by 6 gives a reach of 5, so a square of 10
    // by 10 around the middle.
    const float reach = std::hypot(view.width, view.height) / 2;
    view = {middle.x - reach, middle.y - reach, 2 * reach, 2 * reach};
  }
  for (Renderer* renderer : Renderers()) {
    if (!renderer->IsActing() || !camera.Shows(renderer->object())) continue;
    const Affine world = WorldAffine(renderer->object());
    if (!Overlap(renderer->BoundsAt(world), view)) continue;
    renderer->seenFrame_ = number;
    seen.push_back({renderer->SortingLayerIndex(), renderer->sortingOrder, WorldZ(renderer->object()),
                    renderer->serial_, renderer, world});
  }
}

void Frame::Paint(Painter::Data& data, const Camera& camera) {
  // Static to keep its room between pictures, so a renderer's Draw must not start painting another
  // camera.
  static std::vector<Seen> seen;
  const Rect viewport = camera.PixelRect();
  if (viewport.width < 1 || viewport.height < 1) return;
  Sort(camera, seen);
  std::sort(seen.begin(), seen.end());
  counts.renderers += int(seen.size());

  data.view = camera.ViewAffine();
  data.eye = camera.object().Position().XY();
  data.BeginPass(camera, viewport);
  Painter painter(data, camera);
  SpriteMask::PaintAll(painter);
  for (const Seen& one : seen) {
    // One renderer that throws is logged, and those after it are still painted.
    try {
      one.renderer->Draw(painter, one.world);
    } catch (...) {
      LogCurrentException(one.renderer->Path() + ".Draw");
    }
    // Drops clips that a renderer left behind, also when it threw, so that the next starts with
    // the first one alone.
    data.clips.resize(1);
  }
  data.EndPass();
}

Painter::Data& Frame::Picture() {
  static Painter::Data data;
  return data;
}

void Frame::Begin() {
  GlyphPage::BeginPicture();
  Picture().Clear();
  counts = {};
}

void Frame::Finish() {
  Picture().Finish();
  counts.calls = int(Picture().deviceCalls.size());
  counts.triangles = int(Picture().sortedIndices.size() / 3);
}

Frame::Sent Frame::LastSent() {
  const Painter::Data& data = Picture();
  return {data.vertices, data.sortedIndices, data.deviceCalls, data.passes};
}

void Frame::Paint() {
  // Raised before painting, because Sort writes the number into the renderers it finds.
  ++number;
  Begin();
  for (const Camera* camera : Camera::All()) Paint(Picture(), *camera);
  Finish();
}

void Frame::Draw() {
  Paint();
  const Sent sent = LastSent();
  if (Device::IsOpen()) Device::Draw(sent.vertices, sent.indices, sent.calls, sent.passes);
}

namespace {

template <class T>
bool SameBytes(std::span<const T> a, const std::vector<T>& b) {
  // Bytes are compared, not values: 0 and -0 differ, which costs one more drawing at most. The
  // test for empty keeps null pointers away from memcmp.
  return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size_bytes()) == 0);
}

// Unlike assign, it takes more room than it needs, so that a picture that grows doesn't take some each time.
template <class T>
void Copy(std::span<const T> from, std::vector<T>& into) {
  into.resize(from.size());
  std::ranges::copy(from, into.begin());
}

// The window's last picture.
struct Shown {
  std::vector<DeviceVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<DeviceCall> calls;
  std::vector<DevicePass> passes;
  bool isValid = false;

  bool Is(const Frame::Sent& sent) const {
    // The short lists come first, to find most differences cheaply. Equal lists aren't enough: a
    // texture with news makes the picture count as changed.
    return isValid && std::ranges::equal(sent.passes, passes) && std::ranges::equal(sent.calls, calls) &&
           SameBytes(sent.vertices, vertices) && SameBytes(sent.indices, indices) &&
           std::ranges::none_of(sent.calls,
                                [](const DeviceCall& call) { return Device::HasNews(*call.texture); });
  }
  void Take(const Frame::Sent& sent) {
    Copy(sent.vertices, vertices);
    Copy(sent.indices, indices);
    Copy(sent.calls, calls);
    Copy(sent.passes, passes);
    isValid = true;
  }
};
Shown shown;

}  // namespace

void Frame::Forget() {
  shown.isValid = false;
}

// The picture is painted in full each time; what an equal one saves is the sending.
bool Frame::DrawIfChanged() {
  Paint();
  const Sent sent = LastSent();
  if (shown.Is(sent)) return false;
  Device::Draw(sent.vertices, sent.indices, sent.calls, sent.passes);
  shown.Take(sent);
  return true;
}

// The frame's number stays as it is, but LastSent and LastCounts speak of this camera's picture
// afterwards.
void Frame::Draw(const Camera& camera) {
  if (!Device::Open(false)) return;
  Forget();  // what it draws may be part of the window's picture
  Begin();
  Paint(Picture(), camera);
  Finish();
  const Sent sent = LastSent();
  Device::Draw(sent.vertices, sent.indices, sent.calls, sent.passes);
}

void Frame::Look() {
  ++number;
  static std::vector<Seen> seen;
  for (const Camera* camera : Camera::All()) Sort(*camera, seen);
}

}  // namespace engine
