/*
 * Lets a test look at single pixels of what its cameras draw, by way of a screenshot that is
 * written to a file and decoded again, and makes plain white images to draw with.
 */
#pragma once

#include <string>

#include "engine/app/test_app.h"
#include "engine/draw/geometry.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"

// A white one, as a file.
inline std::string WhitePng(int width = 2, int height = 2) {
  // Four bytes for each pixel, all 255, give opaque white: 2 by 2 takes 16 bytes.
  return engine::EncodePng(width, height, std::string(size_t(width * height * 4), '\xff'));
}

// What a test's cameras show, to look at single pixels.
class Picture {
 public:
  static Picture Take(engine::TestApp& app) {
    const std::string path = app.dataFolder() + "/picture.png";
    EXPECT_TRUE(app.screenshot(path));
    // The pixels are copied into the picture, so the texture can be destroyed before returning.
    engine::Texture* const texture = engine::Texture::Decode(*engine::ReadFile(path));
    Picture picture;
    picture.width_ = texture->width();
    picture.height_ = texture->height();
    picture.pixels_ = texture->Pixels();
    engine::DestroyAsset(*texture);
    return picture;
  }

  // A screen point, counted from the lower left.
  engine::Colour32 At(engine::Vec2 point) const {
    // Points outside read the nearest edge pixel. Rows are stored from the top, so y is turned
    // round: in a 2 by 2 picture, point (0, 0) starts at byte (1 * 2 + 0) * 4 = 8.
    const int x = std::clamp(int(point.x), 0, width_ - 1), y = std::clamp(int(point.y), 0, height_ - 1);
    const auto* const pixel = reinterpret_cast<const uint8_t*>(pixels_.data()) +
                              (size_t(height_ - 1 - y) * size_t(width_) + size_t(x)) * 4;
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }

 private:
  int width_ = 0, height_ = 0;
  std::string pixels_;
};
