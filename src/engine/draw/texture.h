#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/data/math.h"
#include "engine/files/resources.h"

namespace engine {

// A picture for the graphics card. It goes there when it is first drawn; without a window it never does.
// Loaded as a resource (PNG, JPEG, WebP) or made from pixels.
class Texture : public Asset {
 public:
  Texture(int width, int height);
  ~Texture() override;

  // From pixels of four bytes (red, green, blue, opacity), the top row first.
  static Texture& Make(int width, int height, std::string pixels);
  // From a picture file's bytes; none when they are broken, over 8192 pixels wide or
  // high, or larger than 4096 x 4096.
  static Texture* Decode(std::string_view file);
  // The same without holding up the frame: `done` gets the texture, or none, in a later frame.
  static void DecodeLater(std::string file, std::function<void(Ref<Texture>)> done, Ref<Tracked> owner = {});

  int width() const { return width_; }
  int height() const { return height_; }
  bool smooth = true;   // between pixels
  bool repeat = false;  // beyond the edges, else the edge goes on

  // Its pixels are still being read. Until then nothing is drawn where it is shown.
  bool IsComing() const;

  // The pixels as Make takes them, wherever they are now.
  std::string Pixels() const;
  void SetPixels(std::string pixels);  // of the same size
  std::string ToPng() const;

 protected:
  struct Data;
  struct Coming;
  void TakeComing() const;
  friend class Device;
  friend class TextureLoader;
  friend class GlyphPage;
  int width_, height_;
  std::unique_ptr<Data> data_;
};

// A picture that a camera draws into.
class RenderTexture : public Texture {
 public:
  static RenderTexture& Make(int width, int height);

 private:
  using Texture::Texture;
};

// Reads the size of a picture file without decoding it. False for one that Decode would refuse by its header.
bool ReadPictureSize(std::string_view file, int& width, int& height);
// Writes pixels as a PNG file's bytes.
std::string EncodePng(int width, int height, std::string_view pixels);

}  // namespace engine
