/*
 * Gives a picture a material of its own and steers it through shader values, either two colours or
 * a fade. The material is made when first needed and then kept, so a change stays with this one
 * object.
 */
#include "gameplay/tiles/long/sprite_gradients.h"

#include "engine/data/describe.h"

DESCRIBE(SpriteGradient::ColorInfo) {
  using ColorInfo = SpriteGradient::ColorInfo;
  field("name", &ColorInfo::name);
  field("colors", &ColorInfo::colors);
  field("holdColor", &ColorInfo::holdColor);
}
DESCRIBE(SpriteGradient) {
  field("colorInfos", &SpriteGradient::colorInfos);
}
DESCRIBE(AlphaGradient) {}

namespace {

constexpr float kFadedAlpha = 0.2f;

// A material that only this object's picture has.
Ref<Material> Give(const Component& component, Shader shader) {
  auto* const picture = component.object().Get<SpriteRenderer>();
  if (!picture) return nullptr;
  picture->material = Material::Make(shader);
  return picture->material;
}

}  // namespace

const SpriteGradient::ColorInfo* SpriteGradient::GeInfoColorByName(std::string_view name) const {
  const auto found = std::find_if(colorInfos.begin(), colorInfos.end(),
                                  [name](const ColorInfo& info) { return info.name == name; });
  return found == colorInfos.end() ? nullptr : &*found;
}

void SpriteGradient::Refresh(std::string_view name) {
  const ColorInfo* const info = GeInfoColorByName(name);
  // The list starts with the lower colour, so the last one is the top. A single colour serves as
  // both and tints evenly.
  if (info && !info->colors.empty()) SetColor(info->colors.back(), info->colors.front());
}

void SpriteGradient::SetColor(Colour top, Colour bottom) {
  // Without a picture no material comes back, and the next call tries again.
  if (!material_) material_ = Give(*this, Shader::Gradient);
  if (!material_) return;
  material_->SetColour("_TopColor", top);
  material_->SetColour("_BottomColor", bottom);
}

void AlphaGradient::SetupMaterial() {
  // Has to run before the setters below can do anything, since they don't make a material
  // themselves.
  if (!material_) material_ = Give(*this, Shader::AlphaGradient);
  SetAlpha(kFadedAlpha);
}

void AlphaGradient::SetAlpha(float alpha) {
  if (material_) material_->SetFloat("_Alpha", alpha);
}

void AlphaGradient::SetPercentage(float percentage) {
  if (material_) material_->SetFloat("_Percentage", percentage);
}
