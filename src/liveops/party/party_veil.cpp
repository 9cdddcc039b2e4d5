#include "liveops/party/party_veil.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <vector>

#include "engine/data/colour.h"
#include "game.h"

using namespace LiveOp::PartySystem;

namespace {

// Greys from 0 to 1, as the eye has them: on the first `mist` can be read, on the second `ivory`; the last
// can be read on the first.
constexpr float kDarkEnough = 0.24f, kDarkForIvory = 0.42f, kLightEnough = 0.68f;
constexpr int kLargestMeasured = 4 << 20;  // pixels; a larger picture counts as white
constexpr int kSamples = 4096;

float GreyOf(float r, float g, float b) {
  const auto light = [](float part) { return std::pow(part, 2.2f); };
  return std::pow(0.2126f * light(r) + 0.7152f * light(g) + 0.0722f * light(b), 1 / 2.2f);
}

Colour Ink() {
  return *ParseColour("ink");
}
float GreyOf(Colour colour) {
  return GreyOf(colour.r, colour.g, colour.b);
}

// The share of `other` that brings a grey to the wanted one.
float ShareOf(Colour other, float grey, float wanted) {
  return std::clamp((grey - wanted) / (grey - GreyOf(other)), 0.0f, 1.0f);
}
Colour Mix(Colour from, Colour to, float share) {
  const auto part = [share](float a, float b) { return a + (b - a) * share; };
  return {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), 1};
}

// That of the light parts: a small moon does no harm, a sky does.
float GreyOfLight(const Texture& texture) {
  const int count = texture.width() * texture.height();
  if (count > kLargestMeasured) return 1;
  const std::string pixels = texture.Pixels();
  std::vector<float> greys;
  for (int i = 0, step = std::max(count / kSamples, 1) | 1; i < count; i += step) {
    const auto part = [&pixels, at = size_t(i) * 4](size_t n) {
      return float(uint8_t(pixels[at + n])) / 255;
    };
    greys.push_back(GreyOf(part(0), part(1), part(2)));
  }
  const auto light = greys.begin() + ptrdiff_t(greys.size() * 95 / 100);
  std::nth_element(greys.begin(), light, greys.end());
  return *light;
}

struct MeasuredPictures {
  std::unordered_map<std::string, float> greys;
};

}  // namespace

float LiveOp::PartySystem::VeilOver(const std::string& url, const Sprite& picture, Letters letters) {
  auto& greys = PerRun<MeasuredPictures>().greys;
  const auto [known, isNew] = greys.try_emplace(url, 1.0f);
  if (isNew && picture.texture) known->second = GreyOfLight(*picture.texture);
  const float wanted = letters == Letters::All ? kDarkEnough : kDarkForIvory;
  return known->second > wanted ? ShareOf(Ink(), known->second, wanted) : 0;
}

Colour LiveOp::PartySystem::BehindLetters(Colour colour) {
  const float grey = GreyOf(colour);
  return grey > kDarkEnough ? Mix(colour, Ink(), ShareOf(Ink(), grey, kDarkEnough)) : colour;
}
Colour LiveOp::PartySystem::OfLetters(Colour colour) {
  const float grey = GreyOf(colour);
  const Colour white;
  return grey < kLightEnough ? Mix(colour, white, ShareOf(white, grey, kLightEnough)) : colour;
}
