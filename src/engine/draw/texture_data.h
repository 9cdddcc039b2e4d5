#pragma once

#include <memory>
#include <string>

#include "engine/draw/texture.h"

namespace engine {

// Where a texture's pixels are: still in their file, in memory, or on the graphics card.
struct Texture::Data {
  std::string file;                // to read when they are first needed
  std::shared_ptr<Coming> coming;  // from there
  std::string pixels;              // one byte each for a texture of letters
  bool isAlpha = false;
  bool isPremultiplied = false;  // the pixels, so that they can go to the card as they are
  float light = -1;              // see GreyOfLight; below 0 until it is measured
  uint32_t opening = 0;          // of the device, for which the following hold
  uint32_t handle = 0;           // on the card, premultiplied
  bool isTarget = false;         // a RenderTexture
  uint32_t framebuffer = 0;      // its own, from when a camera first draws into it
  uint32_t stencil = 0;
  bool smooth = true, repeat = false;  // as the card knows them
  // Rows that changed since they went there.
  int changedFrom = 0, changedTo = 0;
};

// Of pixels of four bytes, in place. The way back can't tell colours that were nearly clear.
void Premultiply(std::string& pixels);
void Unpremultiply(std::string& pixels);
// The light that GreyOfLight tells.
float MeasureLight(std::string_view pixels);

// The picture in which that sprite lies, as a resource, or "" when it is in no atlas.
std::string AtlasPageOf(std::string_view sprite);

// How picture files become textures. Without a window only a file's head is read, and so it is on the main
// thread: the pixels come behind the frames.
class TextureLoader {
 public:
  static std::shared_ptr<void> Decode(const std::string& file);
  static std::unique_ptr<Texture> Finish(std::shared_ptr<void> decoded);
  static float Light(const Texture& texture);
};

}  // namespace engine
