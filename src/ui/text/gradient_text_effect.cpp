/*
 * Colours vertices by where they lie within the bounds of the whole geometry. Rewrite turns each
 * place into a share from 0 to 1, and MultiLerp blends the two neighbouring colours. Enabling or
 * disabling refreshes the graphic.
 */
#include "ui/text/gradient_text_effect.h"

#include "engine/data/describe.h"

using dovik::UI::GradientType;

DESCRIBE_ENUM(GradientType) {
  value("Vertical", GradientType::Vertical);
  value("Horizontal", GradientType::Horizontal);
}
DESCRIBE(GradientTextEffect) {
  field("gradientType", &GradientTextEffect::gradientType);
  field("colors", &GradientTextEffect::colors);
}

namespace dovik::UI {

Colour GradientTextEffect::MultiLerp(const std::vector<Colour>& colours, float t) {
  if (colours.empty()) return {};
  // Three colours at 0.75 give 1.5: halfway between the second and the third. At 1 both indices
  // are the last.
  const float at = Clamp01(t) * float(colours.size() - 1);
  const size_t from = size_t(at), to = std::min(from + 1, colours.size() - 1);
  return Lerp(colours[from], colours[to], at - float(from));
}

Colour GradientTextEffect::TopLeft() const {
  // Vertical shares grow upwards, so the top is 1.
  return MultiLerp(colors, gradientType == GradientType::Vertical ? 1 : 0);
}

void GradientTextEffect::Rewrite(Geometry& geometry) {
  if (colors.size() < 2) return;
  const Rect bounds = geometry.Bounds();
  const bool upwards = gradientType == GradientType::Vertical;
  const float start = upwards ? bounds.y : bounds.x, length = upwards ? bounds.height : bounds.width;
  for (Geometry::Vertex& v : geometry.vertices) {
    const float at = (upwards ? v.position.y : v.position.x) - start;
    // Bounds without length would divide by zero; they take the first colour.
    v.colour = MultiLerp(colors, length > 0 ? at / length : 0);
  }
}

void GradientTextEffect::Redraw() {
  if (Graphic* graphic = object().Get<Graphic>()) graphic->Refresh();
}

}  // namespace dovik::UI
