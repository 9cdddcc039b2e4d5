/*
 * Turns rows of points into bands of triangles with soft edges, for lines through given points and
 * for the trail behind a moving object. Both renderers pass their points to AddLine, which sets
 * four vertices across the line at each point and joins neighbouring rows by three strips, the
 * outer two fading out. They share one Scratch that is emptied by each call of scratch(), so what
 * an earlier call returned must be done with by then.
 */
#include "engine/draw/line_renderer.h"

#include "engine/data/describe.h"
#include "engine/draw/painter.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

Rect Around(std::span<const Vec2> points, float reach) {
  if (points.empty()) return {};
  Vec2 low = points[0], high = low;
  for (const Vec2 p : points) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x - reach, low.y - reach, high.x - low.x + 2 * reach, high.y - low.y + 2 * reach};
}

// The width runs between these two, so the greater bounds it. Callers use it whole as the reach,
// though a straight line needs half, because corners stick out further.
float Widest(const LineStyle& style) {
  return std::max(style.startWidth, style.endWidth);
}

struct Scratch {
  Geometry geometry;
  std::vector<Vec2> points;
};
// Clearing keeps the room, so drawing again needs no new memory once the lists have grown.
Scratch& scratch() {
  static Scratch scratch;
  scratch.geometry.Clear();
  scratch.points.clear();
  return scratch;
}

}  // namespace

void AddLine(Geometry& geometry, std::span<const Vec2> points, const LineStyle& style, float soft) {
  const size_t count = points.size();
  if (count < 2) return;
  float length = 0;
  for (size_t i = 1; i < count; ++i) length += (points[i] - points[i - 1]).Length();
  // Points that all lie in one place add nothing; it also keeps the division by `length` below
  // from being one by zero.
  if (length <= 0) return;
  // Towards the next point, forwards or back, that lies elsewhere; none at the ends of an open line.
  const auto direction = [&](size_t from, bool forwards) {
    size_t at = from;
    for (size_t steps = 1; steps < count; ++steps) {
      if (!style.closed && at == (forwards ? count - 1 : 0)) break;
      at = (at + (forwards ? 1 : count - 1)) % count;
      const Vec2 way = points[at] - points[from];
      if (const float far = way.Length(); far > 1e-6f) return way * (1 / far);
    }
    return Vec2{};
  };
  // A closed line gets a second row at its first point, because the end has its own share and so
  // its own width and colour.
  const size_t crossings = count + (style.closed ? 1 : 0);
  const auto first = uint32_t(geometry.vertices.size());
  float gone = 0;
  for (size_t i = 0; i < crossings; ++i) {
    const size_t at = i % count;
    const Vec2 before = direction(at, false) * -1, after = direction(at, true);
    const bool hasBefore = before != Vec2{}, hasAfter = after != Vec2{};
    // Across the corner, so much longer that both legs keep their width; very sharp ones are blunted.
    Vec2 along = before + after;
    const float sum = along.Length();
    // When the line turns straight back, the sum is about zero and has no direction, so the leg
    // that arrives decides.
    along = sum > 1e-3f ? along * (1 / sum) : (hasBefore ? before : after);
    const Vec2 across{-along.y, along.x};
    // Half the sum of two unit vectors is the cosine of half the turn. At a right angle that is
    // 0.707, so the row is 1.414 times as long; the limit of 0.4 stops it at 2.5 times.
    const float reach = hasBefore && hasAfter ? 1 / std::max(sum / 2, 0.4f) : 1;
    if (i > 0) gone += (points[at] - points[(at + count - 1) % count]).Length();
    // `length` leaves out the closing leg, so the share is clamped: a closed square has the shares
    // 0, 1/3, 2/3, 1 and 1.
    const float share = Clamp01(gone / length);
    const float half = Lerp(style.startWidth, style.endWidth, share) / 2;
    const Colour32 colour(Lerp(style.startColour, style.endColour, share));
    // Only alpha goes to 0; the colour stays, so that the edge doesn't darken as it fades.
    Colour32 clear = colour;
    clear.a = 0;
    // Width 0.2 with a soft of 0.01 gives rows at -0.11, -0.09, 0.09 and 0.11. In a line thinner
    // than that the inner two meet in the middle.
    const float inner = std::max(half - soft, 0.0f), outer = half + soft;
    const std::pair<float, Colour32> row[] = {
        {-outer, clear}, {-inner, colour}, {inner, colour}, {outer, clear}};
    for (const auto& [off, shade] : row) {
      const float side = outer > 0 ? (off / outer + 1) / 2 : 0.5f;
      geometry.vertices.push_back({points[at] + across * (off * reach), {share, side}, {share, side}, shade});
    }
  }
  for (uint32_t i = 0; i + 1 < crossings; ++i) {
    for (uint32_t strip = 0; strip < 3; ++strip) {
      // Rows are four vertices apart, so a + 4 is the same spot in the next row: the first strip
      // is 0, 1, 5 and 0, 5, 4.
      const uint32_t a = first + i * 4 + strip;
      for (const uint32_t corner : {a, a + 1, a + 5, a, a + 5, a + 4}) geometry.indices.push_back(corner);
    }
  }
}

Rect LineRenderer::BoundsAt(const Affine& world) const {
  const Rect own = Around(points, Widest(style));
  // The reach is added before placing, because the object's scale widens the line too.
  return inWorld ? own : world.Around(own);
}

void LineRenderer::Draw(Painter& painter, const Affine& world) {
  const Affine place = inWorld ? Affine{} : world;
  Geometry& geometry = scratch().geometry;
  // Half a pixel in the line's units: 0.005 at 100 pixels per unit. The lower limit avoids a
  // division by zero.
  AddLine(geometry, points, style, 0.5f / std::max(painter.PixelsPerUnit(place), 1e-6f));
  painter.Draw(geometry, place, nullptr, material.Get());
}

// Old steps go first, so the distance is measured to one that is still there. An object at rest
// loses its steps in time and then gets a new one where it stands.
void TrailRenderer::OnLateFrame() {
  const double now = Time().GameTime();
  std::erase_if(steps_, [&](const Step& step) { return now - step.time > seconds; });
  const Vec2 place = object().Position().XY();
  if (steps_.empty() || (place - steps_.back().place).Length() >= leastStep) steps_.push_back({place, now});
}

Rect TrailRenderer::BoundsAt(const Affine& world) const {
  std::vector<Vec2>& points = scratch().points;
  points.push_back(world.origin);
  for (const Step& step : steps_) points.push_back(step.place);
  return Around(points, Widest(style));
}

void TrailRenderer::Draw(Painter& painter, const Affine& world) {
  Scratch& s = scratch();
  s.points.push_back(world.origin);
  // Backwards, from newest to oldest, so that the style starts at the object. The newest step is
  // left out when the object still stands on it.
  for (size_t i = steps_.size(); i-- > 0;) {
    if (i + 1 < steps_.size() || steps_[i].place != world.origin) s.points.push_back(steps_[i].place);
  }
  AddLine(s.geometry, s.points, style, 0.5f / std::max(painter.PixelsPerUnit(), 1e-6f));
  // Steps are places in the world already, so nothing is left to apply.
  painter.Draw(s.geometry, {}, nullptr, material.Get());
}

}  // namespace engine

DESCRIBE(engine::LineStyle) {
  using engine::LineStyle;
  field("startWidth", &LineStyle::startWidth);
  field("endWidth", &LineStyle::endWidth);
  field("startColour", &LineStyle::startColour).Alias("startColor");
  field("endColour", &LineStyle::endColour).Alias("endColor");
  field("closed", &LineStyle::closed).Alias("loop");
}
DESCRIBE(engine::LineRenderer) {
  using engine::LineRenderer;
  base<engine::Renderer>();
  field("points", &LineRenderer::points);
  field("style", &LineRenderer::style);
  field("inWorld", &LineRenderer::inWorld);
}
// The steps aren't described: they are gathered anew whenever the renderer is enabled.
DESCRIBE(engine::TrailRenderer) {
  using engine::TrailRenderer;
  base<engine::Renderer>();
  field("seconds", &TrailRenderer::seconds);
  field("leastStep", &TrailRenderer::leastStep);
  field("style", &TrailRenderer::style);
}
