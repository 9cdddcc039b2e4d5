#include "liveops/party/party_veil.h"

#include <algorithm>

#include "engine/data/colour.h"
#include "engine/draw/picture_light.h"
#include "game.h"

using namespace LiveOp::PartySystem;

namespace {

// Greys from 0 to 1, as the eye has them: on the first `mist` can be read, on the second `ivory`; the last
// can be read on the first.
constexpr float kDarkEnough = 0.24f, kDarkForIvory = 0.42f, kLightEnough = 0.68f;

Colour Ink() {
  return *ParseColour("ink");
}

// The share of `other` that brings a grey to the wanted one.
float ShareOf(Colour other, float grey, float wanted) {
  return std::clamp((grey - wanted) / (grey - GreyOf(other)), 0.0f, 1.0f);
}
Colour Mix(Colour from, Colour to, float share) {
  const auto part = [share](float a, float b) { return a + (b - a) * share; };
  return {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), 1};
}

}  // namespace

float LiveOp::PartySystem::VeilOver(const Sprite& picture, Letters letters) {
  const float grey = picture.texture ? GreyOfLight(*picture.texture) : 1;
  const float wanted = letters == Letters::All ? kDarkEnough : kDarkForIvory;
  return grey > wanted ? ShareOf(Ink(), grey, wanted) : 0;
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
