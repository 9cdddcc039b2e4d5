#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace kit {

// Pixels as the rasteriser makes them: rows from the top, four bytes each (blue, green, red, alpha), the
// colours already multiplied by alpha.
struct Pixels {
  int width = 0, height = 0;
  std::vector<uint8_t> bytes;

  Pixels() = default;
  Pixels(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}
  uint8_t* Row(int y) { return bytes.data() + size_t(y) * width * 4; }
  const uint8_t* Row(int y) const { return bytes.data() + size_t(y) * width * 4; }
};

// A picture with what its drawing says about it.
struct Picture {
  std::string name;
  Pixels pixels;
  float pivot[2] = {0.5f, 0.5f};   // share of the size, from the lower left
  float border[4] = {0, 0, 0, 0};  // left, bottom, right, top, in pixels: what doesn't stretch
  float perUnit = 100;             // pixels
};

std::string ToPng(const Pixels& pixels);
// With what its drawing says about it, as the game reads it.
std::string ToPng(const Picture& picture);

}  // namespace kit
