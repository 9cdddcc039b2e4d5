#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/painter.h"

namespace engine {

// One picture of the world: sorts what the cameras see, lets it be painted and hands it to the device.
class Frame {
 public:
  static void Draw();                      // all cameras, as a frame does
  static void Draw(const Camera& camera);  // one alone, at once
  static void Look();                      // without drawing: only finds out what is seen

  static std::vector<Renderer*>& Renderers();
  static int64_t Number();  // of the last frame that was drawn or looked at

  // Figures of the last picture.
  struct Counts {
    int calls = 0, triangles = 0, renderers = 0;
  };
  static Counts LastCounts();

 private:
  struct Seen;
  static void Sort(const Camera& camera, std::vector<Seen>& seen);
  static void Paint(Painter::Data& data, const Camera& camera);
  static Painter::Data& NewPicture();
  static void Send(Painter::Data& data);
};

}  // namespace engine
