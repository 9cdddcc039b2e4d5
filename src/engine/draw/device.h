#pragma once

#include <array>
#include <climits>
#include <span>
#include <string>
#include <vector>

#include "engine/draw/texture.h"

namespace engine {

// What goes to the graphics card. Positions run from -1 to 1; colours are premultiplied.
struct DeviceVertex {
  Vec2 position;
  Vec2 uv;
  uint32_t colour;
  uint32_t glow;  // added where the texture is opaque; for other programs the place in the picture
};

enum class Program : uint8_t { Plain, Mask, InnerOutline, Rounded, Blur };

// Triangles with one state.
struct DeviceCall {
  Program program = Program::Plain;
  uint8_t stencilTest = 0;   // the bits that are looked at,
  uint8_t stencilValue = 0;  // what they must be,
  uint8_t stencilWrite = 0;  // and, for a mask, the bit it writes
  bool stencilSet = false;   // to one, or to zero
  const Texture* texture = nullptr;
  std::array<float, 8> values{};  // as the program reads them
  uint32_t firstIndex = 0, indexCount = 0;

  friend bool operator==(const DeviceCall&, const DeviceCall&) = default;
  bool SameState(const DeviceCall& other) const {
    return program == other.program && stencilTest == other.stencilTest &&
           stencilValue == other.stencilValue && stencilWrite == other.stencilWrite &&
           stencilSet == other.stencilSet && texture == other.texture && values == other.values;
  }
};

// What one camera draws.
struct DevicePass {
  RenderTexture* target = nullptr;  // none: the screen
  Rect viewport;                    // in pixels from the lower left
  bool clears = false;
  Colour background;
  size_t firstCall = 0, callCount = 0;
  friend bool operator==(const DevicePass&, const DevicePass&) = default;
};

// The graphics card through OpenGL ES 3, and the window. One serves all runs of a process.
class Device {
 public:
  // Opens a window, or without one what draws into memory; the same again changes nothing.
  static bool Open(bool withWindow);
  static bool IsOpen();
  static void Close();
  // Until somebody opens it again it isn't open. The next time takes no longer than a call.
  static void Rest();

  static void SetScreenSize(int width, int height);
  static void Draw(std::span<const DeviceVertex> vertices, std::span<const uint32_t> indices,
                   std::span<const DeviceCall> calls, std::span<const DevicePass> passes);
  // Brings the screen's picture to the window: into this part of it, in pixels from its upper left.
  static void Present(const Rect& view, int windowHeight);
  static std::string ReadScreen();
  static void Finish();  // waits until all is drawn
  // Whether Present waits for the display's next picture.
  static bool HasPace();

  // Brings a part of it to the card before it is drawn; false when all is there.
  static bool Send(const Texture& texture);
  static std::string Read(const Texture& texture);
  static void Forget(Texture::Data& texture);
  // Whether the texture's pixels changed since the device drew with it.
  static bool HasNews(const Texture& texture);

 private:
  // The texture as this opening of the device knows it.
  static Texture::Data& DataOf(const Texture& texture);
  static bool Bind(const Texture& texture);  // false when it shows nothing yet
  static void Upload(const Texture& texture, int mostRows = INT_MAX);
  static void MakeTarget(Texture::Data& target, int width, int height);
};

}  // namespace engine
