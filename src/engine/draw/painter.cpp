/*
 * Turns geometry into view-space vertices with premultiplied colours and gathers them into few
 * device calls. Between BeginPass and EndPass each Draw settles its shader's effect, then Add
 * places, colours and clips the triangles, and Place finds a call for them. Finish comes last and
 * puts each call's indices side by side. The clip stack and the stencil bits are shared state:
 * pushes and pops change them, and whatever is added later obeys them.
 */
#include "engine/draw/painter.h"

#include "engine/draw/camera.h"
#include "engine/draw/clip_triangles.h"
#include "engine/draw/font.h"
#include "engine/draw/painter_data.h"

namespace engine {
namespace {

// Nested masks take bits 0 to 6, one for each of the seven levels, so that sprite masks have the
// top bit for themselves.
constexpr uint8_t kSpriteMaskBit = 0x80;
constexpr size_t kMasksDeep = 7;
// How far back a picture looks for others of its kind, in calls and in pictures of one call.
constexpr size_t kCallsBack = 48;
constexpr int kItemsBack = 200;

// Multiplies two bytes as shares of 255, rounded and without a division: 255 times 255 gives 255,
// and 255 times 128 gives 128.
uint32_t Times(uint32_t a, uint32_t b) {
  const uint32_t product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

// Red is the lowest byte. Nothing is masked off here, so each part must already lie within 0 to
// 255.
uint32_t Pack(uint32_t r, uint32_t g, uint32_t b, uint32_t a) {
  return r | g << 8 | b << 16 | a << 24;
}

// Colours are already multiplied by their alpha, so all four parts must shrink together; alpha
// alone would leave the light too strong.
uint32_t Faded(uint32_t colour, float share) {
  const auto part = uint32_t(std::lrint(share * 255));
  return Pack(Times(colour & 255, part), Times(colour >> 8 & 255, part), Times(colour >> 16 & 255, part),
              Times(colour >> 24, part));
}

// The new corner where a clip cuts an edge, t of the way from a to b. Bytes are mixed one by one,
// so that none carries into its neighbour. Glow may hold a place instead of a colour, and is mixed
// just the same.
DeviceVertex OnEdge(const DeviceVertex& a, const DeviceVertex& b, float t) {
  const auto mix = [t](uint32_t from, uint32_t to) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8)
      mixed |= uint32_t(std::lrint(Lerp(float(from >> shift & 255), float(to >> shift & 255), t))) << shift;
    return mixed;
  };
  return {Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), mix(a.colour, b.colour), mix(a.glow, b.glow)};
}

// What a program needs that looks at the pixels around: how far, and the picture's edges in its atlas.
std::array<float, 8> InPicture(const Geometry& geometry, float across, float down) {
  // Starts inside out, so that the first vertex sets both corners. They end up in values 4 to 7,
  // where Blur reads them to work out its own first two.
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Geometry::Vertex& v : geometry.vertices) {
    low = {std::min(low.x, v.uv.x), std::min(low.y, v.uv.y)};
    high = {std::max(high.x, v.uv.x), std::max(high.y, v.uv.y)};
  }
  return {across, down, 0, 0, low.x, low.y, high.x, high.y};
}

}  // namespace

// --- Collecting ---

void Painter::Data::Clear() {
  vertices.clear();
  indices.clear();
  items.clear();
  calls.clear();
  passes.clear();
}

// Masks and clips start anew, so that nothing left open under one camera reaches the next. The
// first clip is the whole view. The number of calls is only known in EndPass.
void Painter::Data::BeginPass(const Camera& camera, const Rect& viewport) {
  passes.push_back({camera.target.Get(), viewport, camera.clears, camera.background, calls.size(), 0});
  clips.assign(1, {{-1, -1, 1, 1}});
  masks = 0;
  stencilTest = stencilValue = 0;
}

void Painter::Data::EndPass() {
  passes.back().callCount = calls.size() - passes.back().firstCall;
}

// Follows each call's chain of items. If items 0 and 2 belong to the first call and 1 to the
// second, the indices come out in the order 0, 2, 1. Vertices stay where they are, because indices
// count from the start of the whole list.
void Painter::Data::Finish() {
  sortedIndices.clear();
  deviceCalls.clear();
  for (const Call& call : calls) {
    DeviceCall& ready = deviceCalls.emplace_back(call.state);
    ready.firstIndex = uint32_t(sortedIndices.size());
    for (int i = call.firstItem; i >= 0; i = items[size_t(i)].next) {
      const auto first = indices.begin() + items[size_t(i)].firstIndex;
      sortedIndices.insert(sortedIndices.end(), first, first + items[size_t(i)].indexCount);
    }
    ready.indexCount = uint32_t(sortedIndices.size()) - ready.firstIndex;
  }
}

// Places are taken from the camera before anything else, so that far from the origin nothing trembles.
Affine Painter::Data::ToView(const Affine& world) const {
  return view * Affine{world.x, world.y, world.origin - eye};
}

// Vertices go in first, since their box decides whether anything is seen; what turns out to be
// hidden is taken off again by shrinking the list. Indices follow only for what stays.
void Painter::Data::Add(const Geometry& geometry, const Affine& world, const Texture* texture, Colour32 tint,
                        DeviceCall state, bool additive, float white) {
  if (geometry.IsEmpty() || tint.a == 0) return;
  const bool isWhite = !texture;
  // A shape without a texture takes the glyph texture at 0, 0, so that it can share a call with
  // text.
  state.texture = isWhite ? &GlyphTexture() : texture;
  // The last vertex slot holds either the white glow or the place within the shape. Programs that
  // need the place can't have the glow; Flash, which passes white, keeps the default program.
  const bool needsPlace = state.program != Program::Plain && state.program != Program::Mask;
  const Affine place = ToView(world);
  const auto whiteShare = uint32_t(std::lrint(Clamp01(white) * 255));

  const auto firstVertex = uint32_t(vertices.size());
  const auto firstIndex = uint32_t(indices.size());
  vertices.resize(firstVertex + geometry.vertices.size());
  DeviceVertex* to = vertices.data() + firstVertex;
  Box box;
  Colour32 last = geometry.vertices[0].colour;
  uint32_t colour = 0, glow = 0;
  bool known = false;
  for (const Geometry::Vertex& v : geometry.vertices) {
    // Neighbours mostly have one colour.
    if (!known || !(v.colour == last)) {
      known = true;
      last = v.colour;
      // The alpha is split between the picture's own colour and white. With alpha 128 and white 0
      // the colour gets 128 and the glow 0; with white 1 it is the other way round. Additive keeps
      // the light but sends alpha 0, so that premultiplied blending takes nothing away from what
      // lies behind.
      const uint32_t alpha = Times(last.a, tint.a);
      const uint32_t own = Times(alpha, 255 - whiteShare), flash = Times(alpha, whiteShare);
      colour = Pack(Times(Times(last.r, tint.r), own), Times(Times(last.g, tint.g), own),
                    Times(Times(last.b, tint.b), own), additive ? 0 : alpha);
      glow = Pack(flash, flash, flash, 0);
    }
    const Vec2 at = place.Apply(v.position);
    box.Add(at);
    *to++ = {at, isWhite ? Vec2{} : v.uv, colour,
             needsPlace ? Pack(uint32_t(Clamp01(v.place.x) * 255), uint32_t(Clamp01(v.place.y) * 255), 0, 0)
                        : glow};
  }

  // Out of sight, in part or whole?
  const SoftBox& clip = clips.back();
  const bool isSoft = clip.IsSoft() && !state.stencilWrite;  // a mask is whole, or it isn't
  if (!box.Overlaps(clip)) {
    vertices.resize(firstVertex);
    return;
  }
  if (isSoft && AddInBands(geometry, world, texture, tint, state, additive, white, box)) return;
  for (const uint32_t index : geometry.indices) indices.push_back(firstVertex + index);
  // The first clip is the view itself, beyond which nothing shows anyway, so cutting begins with
  // the second.
  if (clips.size() > 1 && !clip.Holds(box)) {
    // Each distance is positive inside the clip and negative beyond it. Only the sides that the
    // box passes are cut.
    const auto cut = [&](auto distance) {
      detail::ClipTriangles(vertices, indices, firstIndex, distance, OnEdge);
    };
    if (box.left < clip.left) cut([&](const DeviceVertex& v) { return v.position.x - clip.left; });
    if (box.right > clip.right) cut([&](const DeviceVertex& v) { return clip.right - v.position.x; });
    if (box.bottom < clip.bottom) cut([&](const DeviceVertex& v) { return v.position.y - clip.bottom; });
    if (box.top > clip.top) cut([&](const DeviceVertex& v) { return clip.top - v.position.y; });
    box = {std::max(box.left, clip.left), std::max(box.bottom, clip.bottom), std::min(box.right, clip.right),
           std::min(box.top, clip.top)};
    // Clips that don't meet leave one whose left lies beyond its right. A large shape can still
    // pass the overlap test against it, and the cuts then remove everything.
    if (indices.size() == firstIndex) {
      vertices.resize(firstVertex);
      return;
    }
  }
  if (isSoft) {
    // Runs to the end of the list, not just over the geometry's own count, to include corners that
    // the cuts added.
    for (size_t i = firstVertex; i < vertices.size(); ++i)
      vertices[i].colour = Faded(vertices[i].colour, clip.ShareAt(vertices[i].position.x));
  }
  Place(firstIndex, box, state);
}

// Colours run evenly between corners: what reaches into a soft side and out of it is painted in parts.
bool Painter::Data::AddInBands(const Geometry& geometry, const Affine& world, const Texture* texture,
                               Colour32 tint, const DeviceCall& state, bool additive, float white,
                               const Box& box) {
  // Splits the clip where a fade ends inside the shape, and adds the shape once for each part. A
  // clip from -1 to 1 that fades over 0.5 on the left gives -1 to -0.5 and -0.5 to 1. Add comes
  // back here for each part, but then the fade's end lies on the part's edge and no longer inside,
  // so it goes no deeper.
  const SoftBox whole = clips.back();
  const auto crosses = [&](float x) {
    return std::max(box.left, whole.left) < x && x < std::min(box.right, whole.right);
  };
  float ends[4] = {whole.left, whole.right};
  int count = 1;
  if (const float x = whole.softLeft + whole.fadeLeft; whole.fadeLeft > 0 && crosses(x)) ends[count++] = x;
  if (const float x = whole.softRight - whole.fadeRight; whole.fadeRight > 0 && crosses(x)) ends[count++] = x;
  if (count == 1) return false;
  ends[count] = whole.right;
  std::sort(ends, ends + count);
  for (int i = 0; i < count; ++i) {
    clips.back().left = ends[i], clips.back().right = ends[i + 1];
    Add(geometry, world, texture, tint, state, additive, white);
  }
  // A copy was kept because the parts overwrite the top clip; the next shape needs it whole again.
  clips.back() = whole;
  return true;
}

// Looks back from the newest call for one of the same state. With pictures A, B and C, where A and
// C are alike, C joins A if it doesn't touch B; otherwise it would slip under B and needs a call
// of its own. Masks don't join, as their place in the order matters.
void Painter::Data::Place(uint32_t firstIndex, const Box& box, const DeviceCall& state) {
  const int item = int(items.size());
  items.push_back({box, firstIndex, uint32_t(indices.size()) - firstIndex});

  // Calls of an earlier pass are out of reach: their range is closed, and they belong to another
  // camera.
  const size_t passStart = passes.back().firstCall;
  const size_t oldest = std::max(passStart, calls.size() > kCallsBack ? calls.size() - kCallsBack : 0);
  if (!state.stencilWrite) {
    for (size_t i = calls.size(); i-- > oldest;) {
      Call& call = calls[i];
      if (call.state.SameState(state)) {
        // Goes to the end of the chain, so that pictures within one call keep their order.
        items[size_t(call.lastItem)].next = item;
        call.lastItem = item;
        call.box.Add(box);
        return;
      }
      if (call.state.stencilWrite) {
        if (state.stencilTest) break;  // it must come after its mask
        continue;
      }
      if (!call.box.Overlaps(box)) continue;
      // The call's box may cover gaps, so its pictures are tried one by one. When the limit runs
      // out first, that counts as an overlap, which costs a call but keeps the order right.
      int left = kItemsBack;
      int under = call.firstItem;
      while (under >= 0 && --left > 0 && !items[size_t(under)].box.Overlaps(box))
        under = items[size_t(under)].next;
      if (under >= 0) break;
    }
  }
  calls.push_back({state, box, item, item});
}

// --- What renderers call ---

float Painter::PixelsPerUnit(const Affine& world) const {
  // The root of the area's growth: a place 2 times as wide and 8 times as high counts as 4.
  // Mirrored places have a negative area, hence the abs.
  return camera_->PixelsPerUnit() * std::sqrt(std::abs(world.x.x * world.y.y - world.x.y * world.y.x));
}

void Painter::Draw(const Geometry& geometry, const Affine& world, const Texture* texture,
                   const Material* material, Colour tint) {
  DeviceCall state;
  state.stencilTest = data_.stencilTest;
  state.stencilValue = data_.stencilValue;
  const Colour32 colour = tint;
  if (!material) {
    data_.Add(geometry, world, texture, colour, state);
    return;
  }
  const float* values = material->values_;
  Geometry& scratch = data_.scratch;
  // The caller's geometry must stay as it is, so cuts and colours go into the scratch copy. It is
  // shared, so each use begins by filling it anew.
  const auto copy = [&]() -> Geometry& {
    scratch.vertices.assign(geometry.vertices.begin(), geometry.vertices.end());
    scratch.indices.assign(geometry.indices.begin(), geometry.indices.end());
    return scratch;
  };
  // Opacity that changes along the height: `knees` are the heights between which it runs evenly.
  const auto fade = [&](std::initializer_list<float> knees, auto alphaAt) {
    // Each band is cut out between two knees and gets its opacity at the corners, between which it
    // runs evenly. Knees at or below the last one, such as those under 0, make no band.
    float from = 0;
    for (const float to : knees) {
      if (to <= from) continue;
      Geometry& band = copy();
      CutAlong(band, true, from, false);
      CutAlong(band, true, to, true);
      for (Geometry::Vertex& v : band.vertices)
        v.colour.a = uint8_t(std::lrint(float(v.colour.a) * Clamp01(alphaAt(v.place.y))));
      data_.Add(band, world, texture, colour, state);
      from = to;
    }
  };

  switch (material->shader) {
    case Shader::Plain: data_.Add(geometry, world, texture, colour, state); break;
    case Shader::Additive: data_.Add(geometry, world, texture, colour, state, true); break;
    case Shader::Flash:
      // Passes tint and not colour, which was converted before this opacity came in.
      tint.a *= Clamp01(values[1]);
      data_.Add(geometry, world, texture, tint, state, false, values[0]);
      break;
    case Shader::Gradient: {
      const Colour top{values[0], values[1], values[2], values[3]};
      const Colour bottom{values[4], values[5], values[6], values[7]};
      for (Geometry::Vertex& v : copy().vertices) v.colour = Colour(v.colour) * Lerp(bottom, top, v.place.y);
      data_.Add(scratch, world, texture, colour, state);
      break;
    }
    case Shader::AlphaGradient: {
      const float full = Clamp01(values[1]), end = values[0];
      fade({full, 1.0f}, [=](float y) { return y <= full ? 1 : Lerp(1, end, (y - full) / (1 - full)); });
      break;
    }
    case Shader::Fill:
      CutAlong(copy(), true, values[0]);
      data_.Add(scratch, world, texture, colour, state);
      break;
    case Shader::Split: {
      constexpr float kFade = 0.25f;
      const float middle = values[0];
      fade({middle - kFade, middle, middle + kFade, 1.0f},
           [=](float y) { return std::abs(y - middle) / kFade; });
      break;
    }
    case Shader::Arc:
      CutSector(copy(), {0.5f, 0.5f}, values[0], 360 - values[0]);
      data_.Add(scratch, world, texture, colour, state);
      break;
    case Shader::InnerOutline:
      state.program = Program::InnerOutline;
      // Turns pixels into a share of the texture: 2 of 100 are 0.02. The lower limit of 1 keeps a
      // size that was not set from dividing by 0.
      state.values = InPicture(geometry, std::abs(values[0]) / std::max(values[1], 1.0f),
                               std::abs(values[0]) / std::max(values[2], 1.0f));
      data_.Add(geometry, world, texture, colour, state);
      break;
    case Shader::Rounded: {
      // The radius is a share of the shorter side.
      const Rect bounds = geometry.Bounds();
      // Measured in the world, so that corners stay round when the shape is stretched. At 200 by
      // 100 with a radius of 0.25 the corner is 25 long, handed on as 0.125 of the width and 0.25
      // of the height.
      const float width = bounds.width * world.x.Length(), height = bounds.height * world.y.Length();
      const float radius = Clamp01(values[0] * 2) / 2 * std::min(width, height);
      state.program = Program::Rounded;
      state.values = {radius / std::max(width, 1e-6f), radius / std::max(height, 1e-6f)};
      data_.Add(geometry, world, texture, colour, state);
      break;
    }
    case Shader::Blur:
      state.program = Program::Blur;
      state.values = InPicture(geometry, 0, 0);
      // From a share of the picture to a share of its texture: 0.1 of a picture that covers a
      // quarter of it is 0.025.
      state.values[0] = values[0] * (state.values[6] - state.values[4]);
      state.values[1] = values[0] * (state.values[7] - state.values[5]);
      data_.Add(geometry, world, texture, colour, state);
      break;
  }
}

void Painter::Draw(TextLayout& text, const Affine& world, const Material* material, Colour tint) {
  const Geometry& glyphs = text.Glyphs(PixelsPerUnit(world));
  Affine place = world;
  // A text that stands still stands on whole pixels, where its letters are sharp.
  if (const float unit = camera_->PixelsPerUnit(); text.RestsAt(world.origin - data_.eye) && unit > 0) {
    // Pixels are counted from the view's lower left. A text at pixel 10.3 moves back by 0.3 of a
    // pixel, turned into units again.
    const Vec2 corner = data_.eye - Vec2{camera_->size * camera_->Aspect(), camera_->size};
    const Vec2 pixel = (world.origin - corner) * unit;
    place.origin += Vec2{std::round(pixel.x) - pixel.x, std::round(pixel.y) - pixel.y} * (1 / unit);
  }
  Draw(glyphs, place, &GlyphTexture(), material, tint);
}

void Painter::PushClip(const Rect& rect, const Affine& world, float fadeLeft, float fadeRight) {
  const Rect seen = data_.ToView(world).Around(rect);
  const SoftBox& before = data_.clips.back();
  // Turns the place's units into the view's: if a width of 200 is seen as 0.5, a fade of 20
  // becomes 0.05.
  const float unit = rect.width > 0 ? seen.width / rect.width : 0;
  SoftBox clip = before;  // also as soft as what it lies in
  clip.left = std::max(before.left, seen.x), clip.bottom = std::max(before.bottom, seen.y);
  clip.right = std::min(before.right, seen.Right()), clip.top = std::min(before.top, seen.Top());
  // Measured from the side that is left after the clips before, and in place of a fade taken over
  // from them.
  if (fadeLeft > 0) clip.softLeft = clip.left, clip.fadeLeft = fadeLeft * unit;
  if (fadeRight > 0) clip.softRight = clip.right, clip.fadeRight = fadeRight * unit;
  data_.clips.push_back(clip);
}

void Painter::PopClip() {
  // The first clip stays, because Add relies on there being one.
  if (data_.clips.size() > 1) data_.clips.pop_back();
}

void Painter::PushMask(const Geometry& shape, const Affine& world, const Texture* texture, bool outside) {
  // Counted even when too deep, so that the pops still match; such a mask has no effect.
  if (++data_.masks > kMasksDeep) return;
  DeviceCall state;
  state.program = Program::Mask;
  state.stencilWrite = uint8_t(1u << (data_.masks - 1));
  state.stencilSet = true;
  data_.Add(shape, world, texture, {}, state);
  // Only after the shape is added. Bits of all open masks are tested together: two give test 3 and
  // value 3, or value 1 if the second is an outside one.
  data_.stencilTest |= state.stencilWrite;
  if (!outside) data_.stencilValue |= state.stencilWrite;
}

void Painter::PopMask(const Geometry& shape, const Affine& world, const Texture* texture) {
  if (data_.masks == 0) return;
  if (data_.masks <= kMasksDeep) {
    DeviceCall state;
    // Draws the shape again without setting, which clears its bit for the next mask at this depth.
    // It needs the same shape under the same clip, or bits would stay behind.
    state.program = Program::Mask;
    state.stencilWrite = uint8_t(1u << (data_.masks - 1));
    data_.Add(shape, world, texture, {}, state);
    data_.stencilTest = uint8_t(data_.stencilTest & ~state.stencilWrite);
    data_.stencilValue = uint8_t(data_.stencilValue & ~state.stencilWrite);
  }
  --data_.masks;
}

void Painter::TurnMask() {
  if (data_.masks == 0 || data_.masks > kMasksDeep) return;
  // Changes only what the test expects, not the stencil itself, so a second turn undoes the first.
  data_.stencilValue = uint8_t(data_.stencilValue ^ (1u << (data_.masks - 1)));
}

void Painter::AddSpriteMask(const Geometry& shape, const Affine& world, const Texture* texture) {
  DeviceCall state;
  state.program = Program::Mask;
  state.stencilWrite = kSpriteMaskBit;
  state.stencilSet = true;
  data_.Add(shape, world, texture, {}, state);
}

void Painter::SetMaskRule(MaskRule rule) {
  // Drops the rule before, and leaves the bits of nested masks alone. Outside tests the bit but
  // expects 0.
  data_.stencilTest = uint8_t(data_.stencilTest & ~kSpriteMaskBit);
  data_.stencilValue = uint8_t(data_.stencilValue & ~kSpriteMaskBit);
  if (rule == MaskRule::None) return;
  data_.stencilTest |= kSpriteMaskBit;
  if (rule == MaskRule::Inside) data_.stencilValue |= kSpriteMaskBit;
}

}  // namespace engine
