/*
 * Computes how light a colour or a picture looks: channels are raised to 2.2 to get linear light,
 * weighted for the eye, and the sum is taken back to a grey.
 */
#include "engine/draw/picture_light.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/draw/texture_data.h"

namespace engine {

float GreyOf(Colour colour) {
  const auto light = [](float part) { return std::pow(part, 2.2f); };
  return std::pow(0.2126f * light(colour.r) + 0.7152f * light(colour.g) + 0.0722f * light(colour.b),
                  1 / 2.2f);
}

float MeasureLight(std::string_view pixels) {
  constexpr size_t kSamples = 2048;
  const size_t count = pixels.size() / 4;
  if (count == 0) return 0;
  static const std::vector<float> light = [] {
    std::vector<float> of(256);
    for (size_t i = 0; i < of.size(); ++i) of[i] = std::pow(float(i) / 255, 2.2f);
    return of;
  }();
  std::vector<float> lights;
  // An odd step keeps the samples from falling into the same columns of a picture whose width is a
  // power of two. 1,000,000 pixels give 488 | 1 = 489, so 2045 samples.
  for (size_t i = 0, step = (count / kSamples) | 1; i < count; i += step) {
    const auto part = [&pixels, i](size_t n) { return light[uint8_t(pixels[i * 4 + n])]; };
    lights.push_back((0.2126f * part(0) + 0.7152f * part(1) + 0.0722f * part(2)) * part(3));
  }
  // With at least one sample this index stays below the size.
  const auto high = lights.begin() + ptrdiff_t(lights.size() * 95 / 100);
  std::nth_element(lights.begin(), high, lights.end());
  return std::pow(*high, 1 / 2.2f);
}

float GreyOfLight(const Texture& texture) {
  return TextureLoader::Light(texture);
}

}  // namespace engine
