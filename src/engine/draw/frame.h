#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/device.h"
#include "engine/draw/painter.h"

namespace engine {

// One picture of the world: sorts what the cameras see, lets it be painted and hands it to the device.
class Frame {
 public:
  static void Draw();  // all cameras, as a frame does
  // The same for the window: false, and nothing drawn, when the picture is the one that was drawn so last.
  static bool DrawIfChanged();
  static void Forget();                    // which one that was: the next is drawn in any case
  static void Draw(const Camera& camera);  // one alone, at once
  static void Paint();                     // all cameras, without sending it to the device
  static void Look();                      // without drawing: only finds out what is seen

  static std::vector<Renderer*>& Renderers();
  static int64_t Number();  // of the last frame that was drawn or looked at

  // Figures of the last picture.
  struct Counts {
    int calls = 0, triangles = 0, renderers = 0;
  };
  static Counts LastCounts();
  // What the device got for it; holds until the next one.
  struct Sent {
    std::span<const DeviceVertex> vertices;
    std::span<const uint32_t> indices;
    std::span<const DeviceCall> calls;
    std::span<const DevicePass> passes;
  };
  static Sent LastSent();

 private:
  struct Seen;
  static void Sort(const Camera& camera, std::vector<Seen>& seen);
  static void Paint(Painter::Data& data, const Camera& camera);
  static Painter::Data& Picture();
  static void Begin();
  static void Finish();
};

}  // namespace engine
