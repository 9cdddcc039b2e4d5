/*
 * Keeps a shader's parameters in one row of floats and finds them by name in a table. The
 * constructor fills in the initial values, and the setters and getters all go through Find. A name
 * that the shader doesn't have is passed over: setting it changes nothing, and getting it gives 0
 * or a default colour.
 */
#include "engine/draw/material.h"

#include "engine/app/log.h"

namespace engine {
namespace {

// `place` is the first float in values_ and `size` how many follow from there: 1 for a number, 4
// for a colour.
struct Parameter {
  Shader shader;
  std::string_view name;
  int place, size;
  float initial;
};

// Make casts a name's position here to Shader, so the order has to be that of the enum.
constexpr std::string_view kNames[] = {"Sprites/Default",      "Mobile/Particles/Additive",
                                       "Custom/Flash",         "Custom/SpriteGradient",
                                       "Custom/AlphaGradient", "Custom/Fill",
                                       "Custom/Split",         "Custom/Arc",
                                       "Custom/InnerOutline",  "Custom/Rounded",
                                       "Custom/Blur"};

// Different shaders use the same places, but within one they mustn't overlap: a colour at 0 fills
// 0 to 3, so the next starts at 4. `initial` goes into each float, so both gradient colours begin
// as opaque white.
constexpr Parameter kParameters[] = {
    {Shader::Flash, "_WhiteIntensity", 0, 1, 0},
    {Shader::Flash, "_OverallAlpha", 1, 1, 1},
    {Shader::Gradient, "_TopColor", 0, 4, 1},
    {Shader::Gradient, "_BottomColor", 4, 4, 1},
    {Shader::AlphaGradient, "_Alpha", 0, 1, 0},
    {Shader::AlphaGradient, "_Percentage", 1, 1, 1},
    {Shader::Fill, "_Fill", 0, 1, 1},
    {Shader::Split, "_MiddlePosition", 0, 1, 0},
    {Shader::Arc, "_Arc1", 0, 1, 0},
    {Shader::InnerOutline, "_PaddingPixel", 0, 1, 1},
    {Shader::InnerOutline, "_TextureSizeX", 1, 1, 256},
    {Shader::InnerOutline, "_TextureSizeY", 2, 1, 256},
    {Shader::Rounded, "_Radius", 0, 1, 0.5f},
    {Shader::Blur, "_BlurSize", 0, 1, 0.01f},
};

}  // namespace

Material::Material(Shader shader) : shader(shader) {
  for (const Parameter& p : kParameters) {
    if (p.shader == shader) std::fill_n(values_ + p.place, p.size, p.initial);
  }
}

Material& Material::Make(Shader shader) {
  return KeepAsset(std::make_unique<Material>(shader));
}

// An unknown name still gives a usable material, the plain one, with a warning in the log.
Material& Material::Make(std::string_view shaderName) {
  const auto* const name = std::find(std::begin(kNames), std::end(kNames), shaderName);
  if (name == std::end(kNames)) LogWarning("There is no shader " + std::string(shaderName));
  return Make(name == std::end(kNames) ? Shader::Plain : Shader(name - kNames));
}

Material& Material::Copy(const Material& original) {
  auto copy = std::make_unique<Material>(original);
  // Without the path, the copy can't be taken for the original it was made from.
  copy->path.clear();
  return KeepAsset(std::move(copy));
}

// The size has to match as well, so SetFloat on a colour finds nothing instead of changing its red
// alone.
float* Material::Find(std::string_view parameter, int size) {
  for (const Parameter& p : kParameters) {
    if (p.shader == shader && p.size == size && p.name == parameter) return values_ + p.place;
  }
  return nullptr;
}

void Material::SetFloat(std::string_view parameter, float value) {
  if (float* found = Find(parameter, 1)) *found = value;
}
float Material::GetFloat(std::string_view parameter) const {
  const float* found = const_cast<Material*>(this)->Find(parameter, 1);
  return found ? *found : 0;
}

void Material::SetColour(std::string_view parameter, Colour value) {
  // Relies on r, g, b and a lying one after another in Colour.
  if (float* found = Find(parameter, 4)) std::copy_n(&value.r, 4, found);
}
Colour Material::GetColour(std::string_view parameter) const {
  const float* found = const_cast<Material*>(this)->Find(parameter, 4);
  return found ? Colour{found[0], found[1], found[2], found[3]} : Colour{};
}

}  // namespace engine
