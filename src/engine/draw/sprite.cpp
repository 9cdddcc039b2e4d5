/*
 * Makes sprites and turns them into quads. A sprite comes from Make, from an atlas entry or from a
 * picture file of its own; Describe reads pivot, border and scale for the last two. AddSprite then
 * lays the sprite over a rectangle: a simple or filled one is a single quad, which Fill may cut,
 * while a sliced or tiled one is divided into spans on each axis and gets a quad for each pair of
 * spans. The atlas index is held per run and shared by FindInAtlas and AtlasPageOf.
 */
#include "engine/draw/sprite.h"

#include <fstream>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/draw/texture_data.h"
#include "engine/files/files.h"

namespace engine {

Sprite& Sprite::Make(Texture& texture, Vec2 pivot, float perUnit) {
  return Make(texture, {0, 0, float(texture.width()), float(texture.height())}, pivot, perUnit);
}

Sprite& Sprite::Make(Texture& texture, Rect rect, Vec2 pivot, float perUnit, Border border) {
  auto sprite = std::make_unique<Sprite>();
  sprite->name = texture.name;
  sprite->texture = texture;
  sprite->rect = rect;
  sprite->pivot = pivot;
  // Size() divides by this, so zero and negative values are replaced.
  sprite->perUnit = perUnit > 0 ? perUnit : 100;
  sprite->border = border;
  return KeepAsset(std::move(sprite));
}

Rect Sprite::Uv() const {
  if (!texture) return {};
  const auto width = float(texture->width()), height = float(texture->height());
  return {rect.x / width, rect.y / height, rect.width / width, rect.height / height};
}

// --- Triangles ---

namespace {

constexpr size_t kMostSpans = 128;  // on one axis; a picture repeated more often than that is stretched

// One step along an axis: from where to where, and what of the picture it shows.
struct Span {
  float from, to, uvFrom, uvTo;
  bool centre;
};
struct Spans {
  std::array<Span, kMostSpans> all;
  size_t count = 0;
  // Drops empty steps, such as a border of zero width, and whatever no longer fits into the array.
  void Add(float from, float to, float uvFrom, float uvTo, bool centre = false) {
    if (to > from && count < all.size()) all[count++] = {from, to, uvFrom, uvTo, centre};
  }
};

// `low` and `high` are the borders as shares of the picture, `native` its whole length.
void Divide(Spans& spans, float length, float native, float low, float high, bool tiled) {
  float first = low * native, last = high * native;
  // Borders without enough room shrink by the same factor. With a native length of 100, borders of
  // 0.2 each and a length of 30, both go from 20 to 15 and the centre vanishes.
  if (first + last > length && first + last > 0) {
    const float shrink = length / (first + last);
    first *= shrink;
    last *= shrink;
  }
  const float end = length - last, tile = (1 - low - high) * native;
  spans.Add(0, first, 0, low);
  // Two places stay free for the borders. A centre that needs too many tiles is stretched by the
  // other branch.
  if (tiled && tile > 0 && (end - first) / tile < float(kMostSpans - 2)) {
    for (float from = first; from < end; from += tile) {
      const float to = std::min(from + tile, end);
      // The last tile is cut, not squeezed. With a native length of 100, borders of 0.2 and a
      // length of 200, the tiles cover 20 to 80, 80 to 140 and 140 to 180; the last shows 0.2 to
      // 0.6 of the picture.
      spans.Add(from, to, low, low + (to - from) / native, true);
    }
  } else {
    spans.Add(first, end, low, 1 - high, true);
  }
  spans.Add(end, length, 1 - high, 1);
}

void Fill(Geometry& geometry, const SpriteStyle& style) {
  const float amount = Clamp01(style.fillAmount);
  if (amount >= 1) return;
  if (style.fillMethod == FillMethod::Horizontal || style.fillMethod == FillMethod::Vertical) {
    const bool fromLow = style.fillOrigin == 0;
    // Filling from the high end puts the cut at the rest: an amount of 0.3 cuts at 0.7.
    CutAlong(geometry, style.fillMethod == FillMethod::Vertical, fromLow ? amount : 1 - amount, fromLow);
    return;
  }
  // The whole sweep, and the angle at which it begins clockwise.
  constexpr Vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  constexpr Vec2 kSides[] = {{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
  constexpr float kStarts[] = {180, 90, 0, 270};
  // Keeps the index within the four entries of each table.
  const int origin = style.fillOrigin & 3;
  Vec2 centre{0.5f, 0.5f};
  float whole = 360, begin = kStarts[origin];
  if (style.fillMethod == FillMethod::Radial90) {
    centre = kCorners[origin];
    whole = 90;
    // Angles count clockwise from straight up. The lower left corner sweeps from 0 to 90, the
    // upper left one from 90 to 180.
    begin = 90.0f * float(origin);
  } else if (style.fillMethod == FillMethod::Radial180) {
    centre = kSides[origin];
    whole = 180;
    begin = 90.0f * float(origin) - 90;
  }
  const float sweep = whole * amount;
  // Counter-clockwise filling grows back from the far end: a third of a Radial90 that begins at 0
  // is the sector from 60 to 90.
  CutSector(geometry, centre, style.fillClockwise ? begin : begin + whole - sweep, sweep);
}

}  // namespace

void AddSprite(Geometry& geometry, const Sprite* sprite, const Rect& rect, const SpriteStyle& style,
               Colour32 colour, float unit) {
  if (!sprite || !sprite->texture) {
    geometry.AddQuad(rect, {}, colour);
    if (style.mode == SpriteMode::Filled) Fill(geometry, style);
    return;
  }
  Rect uv = sprite->Uv();
  // Starting at the far edge with a negative width mirrors the picture without touching the
  // rectangle.
  if (style.flipX) uv = {uv.Right(), uv.y, -uv.width, uv.height};
  if (style.flipY) uv = {uv.x, uv.Top(), uv.width, -uv.height};
  const bool divided = style.mode == SpriteMode::Sliced || style.mode == SpriteMode::Tiled;
  // The shares below divide by width and height, so an empty rectangle must not get that far.
  if (!divided || rect.width <= 0 || rect.height <= 0) {
    geometry.AddQuad(rect, uv, colour);
    if (style.mode == SpriteMode::Filled) Fill(geometry, style);
    return;
  }

  // Borders become shares of the picture and are scaled by this size. A sprite 200 pixels wide at
  // 100 a unit is 2 units long, so a border of 20 pixels takes 0.2 units.
  const Vec2 native = sprite->Size() * unit;
  Border border = sprite->border;
  // The mirrored picture has its right border on the left, so the borders must change sides too.
  if (style.flipX) std::swap(border.left, border.right);
  if (style.flipY) std::swap(border.bottom, border.top);
  const bool tiled = style.mode == SpriteMode::Tiled;
  Spans across, up;
  Divide(across, rect.width, native.x, border.left / sprite->rect.width, border.right / sprite->rect.width,
         tiled);
  Divide(up, rect.height, native.y, border.bottom / sprite->rect.height, border.top / sprite->rect.height,
         tiled);
  for (size_t row = 0; row < up.count; ++row) {
    for (size_t column = 0; column < across.count; ++column) {
      const Span &x = across.all[column], &y = up.all[row];
      if (x.centre && y.centre && !style.fillCentre) continue;
      // Rows go upwards but the picture's rows count from its top, hence 1 - uvTo. The last
      // rectangle is the quad's place as shares of the whole.
      geometry.AddQuad({rect.x + x.from, rect.y + y.from, x.to - x.from, y.to - y.from},
                       {uv.x + uv.width * x.uvFrom, uv.y + uv.height * (1 - y.uvTo),
                        uv.width * (x.uvTo - x.uvFrom), uv.height * (y.uvTo - y.uvFrom)},
                       colour,
                       {x.from / rect.width, y.from / rect.height, (x.to - x.from) / rect.width,
                        (y.to - y.from) / rect.height});
    }
  }
}

// --- Atlases ---

namespace {

// Where each sprite of the content folder is, by its lower-case name.
struct Atlases {
  struct Place {
    std::string page;
    Json sprite;
  };
  std::unordered_map<std::string, Place> places;

  // Indexes every .json file of the atlas folder. One that can't be parsed is logged and skipped.
  // If a name occurs twice, also in different case, the first one read stays.
  Atlases() {
    const std::string folder = ContentFolder() + "/atlas";
    for (const std::string& file : ListFolder(folder)) {
      if (!file.ends_with(".json")) continue;
      const std::optional<std::string> text = ReadFile(folder + "/" + file);
      const Json::Parsed atlas = Json::Parse(text ? *text : "");
      if (!atlas) {
        LogError("Can't read the atlas " + file + ": " + atlas.error);
        continue;
      }
      std::string page = atlas.value["page"].AsText();
      // FindInAtlas loads the page as a texture by this name, without its ending.
      if (page.ends_with(".png")) page.resize(page.size() - 4);
      for (const auto& [name, sprite] : atlas.value["sprites"].members())
        places.try_emplace(ToLower(name), Place{page, sprite});
    }
  }
};

// Where it stands, what of it stretches and how large it is, as the content build says.
void Describe(Sprite& sprite, const Json& json) {
  const auto number = [&json](const char* member, int i, double fallback = 0) {
    return float(json[member][i].AsNumber(fallback));
  };
  sprite.pivot = {number("pivot", 0, 0.5), number("pivot", 1, 0.5)};
  sprite.border = {number("border", 0), number("border", 1), number("border", 2), number("border", 3)};
  // At least 1, so that a zero in the description can't lead to a division by zero in Size().
  sprite.perUnit = std::max(1.0f, float(json["perUnit"].AsNumber(100)));
}

// Gives null both for an unknown name and for a page that doesn't load.
std::unique_ptr<Asset> FindInAtlas(std::string_view path) {
  const auto& places = PerRun<Atlases>().places;
  const auto place = places.find(ToLower(path));
  if (place == places.end()) return nullptr;
  const Ref<Texture> texture = LoadResource<Texture>(place->second.page);
  if (!texture) return nullptr;
  const Json& json = place->second.sprite;
  const Json& rect = json["rect"];
  const auto side = [&rect](int i) { return float(rect[i].AsNumber(0)); };
  auto sprite = std::make_unique<Sprite>();
  sprite->texture = texture;
  sprite->rect = {side(0), side(1), side(2), side(3)};
  Describe(*sprite, json);
  return sprite;
}

// A picture's own description: the text chunk "sprite" that a .png may have behind its head.
Json DescriptionIn(const std::string& file) {
  constexpr size_t kHead = 33, kName = 8;  // bytes: the file's head; the chunk's length and kind
  // The length is given because the mark holds a zero byte, which ends the keyword in a tEXt
  // chunk.
  constexpr std::string_view kMark("tEXtsprite\0", 11);
  char bytes[512] = {};
  // A missing or short file leaves zeros behind, which don't match the mark. After head, chunk
  // start and keyword, 464 of the 512 bytes remain for the description.
  std::ifstream(file, std::ios::binary).read(bytes, sizeof bytes);
  const std::string_view chunk = std::string_view(bytes, sizeof bytes).substr(kHead);
  if (!chunk.substr(4).starts_with(kMark)) return {};
  // PNG lengths are big-endian; the lower two of the four bytes suffice here. The length includes
  // the keyword and its zero, 7 bytes, which are taken off to get the text.
  const size_t length = uint8_t(chunk[2]) * 256u + uint8_t(chunk[3]), named = kMark.size() - 4;
  return length < named ? Json() : Json::Parse(chunk.substr(kName + named, length - named)).value;
}

// Carries the results of the loader's first function to its second, which makes the assets.
struct DecodedSprite {
  std::shared_ptr<void> picture;
  Json description;
};

// A picture file is one sprite.
[[maybe_unused]] const bool spritesLoad = RegisterAssetLoader(
    typeid(Sprite),
    {{".png", ".jpg", ".jpeg", ".webp"},
     [](const std::string& file) -> std::shared_ptr<void> {
       std::shared_ptr<void> picture = TextureLoader::Decode(file);
       if (!picture) return nullptr;
       return std::make_shared<DecodedSprite>(DecodedSprite{std::move(picture), DescriptionIn(file)});
     },
     [](std::shared_ptr<void> decoded) -> std::unique_ptr<Asset> {
       // The references outlive the cast's temporary pointer because `decoded` still owns the
       // object.
       auto& [picture, description] = *std::static_pointer_cast<DecodedSprite>(decoded);
       Texture& texture = KeepAsset(TextureLoader::Finish(std::move(picture)));
       auto sprite = std::make_unique<Sprite>();
       // Without a description the sprite keeps its defaults: centred pivot, no border, 100 pixels
       // a unit.
       if (description.IsObject()) Describe(*sprite, description);
       sprite->texture = texture;
       sprite->rect = {0, 0, float(texture.width()), float(texture.height())};
       return sprite;
     },
     FindInAtlas});

}  // namespace

// Gives the page's name without .png, or an empty text if no atlas has the sprite.
std::string AtlasPageOf(std::string_view sprite) {
  const auto& places = PerRun<Atlases>().places;
  const auto place = places.find(ToLower(sprite));
  return place == places.end() ? "" : place->second.page;
}

}  // namespace engine
