/*
 * Turns a typeface name or a character into an opened system typeface, and draws letters into one
 * shared texture. Fontconfig chooses the file, HarfBuzz gets it for shaping and FreeType for
 * drawing. Typeface::For ends in Typeface::Find, so both share the same cached faces.
 * GlyphPage::Find draws a letter when it is first asked for; once one finds no room, the next
 * BeginPicture starts an empty page and the version rises. Faces and page are shared without a
 * lock, so calls belong on one thread.
 */
#include "engine/draw/typefaces.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include "engine/app/log.h"
#include "engine/draw/font.h"
#include "engine/draw/texture_data.h"

namespace engine {
namespace {

FT_Library library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

struct FreePattern {
  void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using Pattern = std::unique_ptr<FcPattern, FreePattern>;

struct Faces {
  std::map<std::pair<std::string, int>, std::unique_ptr<Typeface>> byFile;
  std::unordered_map<std::string, Typeface*> byName;
  std::unordered_map<char32_t, Typeface*> byCharacter;
};
// Never destroyed: texts last until the very end.
Faces& faces() {
  static Faces* const faces = new Faces;
  return *faces;
}

// What fits best, as a file and the number of the face in it.
std::pair<std::string, int> Match(FcPattern* pattern) {
  // A static's initialiser runs once, so FcFini is registered once, however many matches follow.
  [[maybe_unused]] static const int ends = std::atexit(FcFini);
  FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
  FcDefaultSubstitute(pattern);
  FcResult result;
  const Pattern found(FcFontMatch(nullptr, pattern, &result));
  FcChar8* file = nullptr;
  int index = 0;
  if (found) {
    FcPatternGetString(found.get(), FC_FILE, 0, &file);
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
  }
  // The path belongs to `found` and is copied before that is freed. Without a match it is "".
  return {file ? reinterpret_cast<const char*>(file) : "", index};
}

}  // namespace

Typeface& Typeface::Find(std::string_view name, bool bold) {
  static std::string key;  // keeps its memory
  key.assign(name).append(bold ? "*" : "");
  Typeface*& known = faces().byName[key];
  if (known) return *known;
  const Pattern pattern(FcNameParse(reinterpret_cast<const FcChar8*>(std::string(name).c_str())));
  if (bold) {
    FcPatternDel(pattern.get(), FC_WEIGHT);
    FcPatternAddInteger(pattern.get(), FC_WEIGHT, FC_WEIGHT_BOLD);
  } else if (const size_t colon = name.find(':'); colon != name.npos) {
    // Some weights are families of their own: "Quicksand Medium".
    std::string family(name);
    // "Quicksand:medium" gives the family "Quicksand medium". It goes first and the families from
    // the name follow it as the fallback.
    family[colon] = ' ';
    FcPattern* const named = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, family.c_str(), nullptr);
    FcValue value;
    for (int i = 0; FcPatternGet(pattern.get(), FC_FAMILY, i, &value) == FcResultMatch; ++i)
      FcPatternAdd(named, FC_FAMILY, value, FcTrue);
    FcPatternDel(pattern.get(), FC_FAMILY);
    for (int i = 0; FcPatternGet(named, FC_FAMILY, i, &value) == FcResultMatch; ++i)
      FcPatternAdd(pattern.get(), FC_FAMILY, value, FcTrue);
    FcPatternDestroy(named);
  }
  FcPatternAddBool(pattern.get(), FC_OUTLINE, FcTrue);
  const auto place = Match(pattern.get());
  // Different names can lead to one file; they then share a Typeface, and with it the id and the
  // drawn letters.
  std::unique_ptr<Typeface>& face = faces().byFile[place];
  if (!face) {
    face = std::make_unique<Typeface>();
    // The new entry is already in the map, so ids start at 1.
    face->id_ = uint32_t(faces().byFile.size());
    FT_Face opened = nullptr;
    if (FT_New_Face(library(), place.first.c_str(), place.second, &opened))
      LogError("Can't open the typeface " + std::string(name) + ", found as \"" + place.first + "\"");
    // Null when opening failed. The face is kept even so: Has then says no, and GlyphPage::Find
    // gives no letter.
    face->face_ = opened;
    hb_blob_t* const blob = hb_blob_create_from_file(place.first.c_str());
    // FreeType's number may hold a named instance in its upper 16 bits; the lower ones count the
    // faces: 0x20001 is face 1.
    hb_face_t* const shaped = hb_face_create(blob, unsigned(place.second & 0xffff));
    face->shaper_ = hb_font_create(shaped);
    hb_font_set_scale(face->shaper_, kUnits, kUnits);
    // The font keeps its own hold on the face, and the face on the blob, so the shaper outlives
    // both calls.
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
  }
  return *(known = face.get());
}

Typeface& Typeface::For(char32_t character) {
  Typeface*& known = faces().byCharacter[character];
  if (known) return *known;
  const Pattern pattern(FcPatternCreate());
  FcCharSet* const characters = FcCharSetCreate();
  FcCharSetAddChar(characters, character);
  FcPatternAddCharSet(pattern.get(), FC_CHARSET, characters);
  FcPatternAddBool(pattern.get(), FC_OUTLINE, FcTrue);
  FcPatternAddBool(pattern.get(), FC_COLOR, FcFalse);
  FcCharSetDestroy(characters);
  FcConfigSubstitute(nullptr, pattern.get(), FcMatchPattern);
  FcDefaultSubstitute(pattern.get());
  FcResult result;
  const Pattern found(FcFontMatch(nullptr, pattern.get(), &result));
  FcChar8* family = nullptr;
  if (found) FcPatternGetString(found.get(), FC_FAMILY, 0, &family);
  // The match gives just a family name, so that Find can return a face it already has.
  return *(known = &Find(family ? reinterpret_cast<const char*>(family) : "sans"));
}

bool Typeface::Has(char32_t character) const {
  return face_ && FT_Get_Char_Index(static_cast<FT_Face>(face_), character) != 0;
}

// --- The page of letters ---

namespace {

constexpr int kFirstSide = 1024, kLastSide = 4096;
constexpr int kGap = 1;    // around letters: each shows half a pixel of it, and none its neighbour
constexpr int kWhite = 4;  // a white corner for pictures without a texture

struct Page {
  std::unique_ptr<Texture> texture;
  std::unordered_map<uint64_t, GlyphPage::Glyph> glyphs;
  int x = 0, y = 0, rowHeight = 0;
  bool isFull = false;
  uint32_t version = 0;
};
Page& page() {
  static Page* const page = new Page;
  return *page;
}

}  // namespace

Texture& GlyphPage::texture() {
  if (!page().texture) Begin(kFirstSide);
  return *page().texture;
}

Texture& GlyphTexture() {
  return GlyphPage::texture();
}

// Drops the old texture and all its letters, so pointers from Find end here; the higher version
// tells their holders.
void GlyphPage::Begin(int side) {
  Page& p = page();
  p.texture = std::make_unique<Texture>(side, side);
  Texture::Data& data = *p.texture->data_;
  data.isAlpha = true;
  data.pixels.assign(size_t(side) * size_t(side), '\0');
  for (int y = 0; y < kWhite; ++y) std::fill_n(data.pixels.begin() + y * side, kWhite, '\xff');
  data.changedTo = side;
  p.glyphs.clear();
  // The first row starts right of the white corner, at 5, 1. With a row height of 4 the next one
  // starts at 6 or lower, clear of the corner.
  p.x = kWhite + kGap;
  p.y = kGap;
  p.rowHeight = kWhite;
  p.isFull = false;
  ++p.version;
}

// Sides go 1024, 2048, 4096 and then stay. Waiting for a new picture keeps letters already placed
// in this one where they are.
void GlyphPage::BeginPicture() {
  if (page().isFull) Begin(std::min(page().texture->width() * 2, kLastSide));
}

uint32_t GlyphPage::Version() {
  return page().version;
}

const GlyphPage::Glyph* GlyphPage::Find(const Typeface& face, uint32_t glyph, int quarters, bool slanted) {
  texture();
  Page& p = page();
  // From the top: 16 bits of id, 32 of glyph, 15 of quarters, one for the slant. Quarters must
  // stay below 32768 or they run into the glyph.
  const uint64_t key =
      uint64_t(face.id_) << 48 | uint64_t(glyph) << 16 | uint64_t(quarters) << 1 | uint64_t(slanted);
  if (const auto known = p.glyphs.find(key); known != p.glyphs.end()) return &known->second;
  const auto ft = static_cast<FT_Face>(face.face_);
  if (!ft) return nullptr;
  FT_Set_Char_Size(ft, 0, quarters * 16, 72, 72);  // in 64ths, at one point a pixel
  if (FT_Load_Glyph(ft, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return nullptr;
  if (slanted) {
    // In 16.16 fixed point: x grows by 0x3500 / 0x10000, about 0.21, of the height, so a point 10
    // pixels up moves 2 to the right and the baseline stays.
    FT_Matrix slant{0x10000, 0x3500, 0, 0x10000};
    FT_Outline_Transform(&ft->glyph->outline, &slant);
  }
  if (FT_Render_Glyph(ft->glyph, FT_RENDER_MODE_NORMAL)) return nullptr;
  const FT_Bitmap& bitmap = ft->glyph->bitmap;
  Glyph made{0, 0, int(bitmap.width), int(bitmap.rows), ft->glyph->bitmap_left, ft->glyph->bitmap_top};
  // A space has no pixels: it takes no room but is remembered like the others.
  if (made.width > 0 && made.height > 0) {
    const int side = p.texture->width();
    if (p.x + made.width + kGap > side) {
      p.x = kGap;
      p.y += p.rowHeight + kGap;
      p.rowHeight = 0;
    }
    if (p.y + made.height + kGap > side || made.width + kGap > side) {
      // Smaller letters may still find room after this, until BeginPicture clears the page.
      p.isFull = true;
      return nullptr;
    }
    made.x = p.x;
    made.y = p.y;
    p.x += made.width + kGap;
    p.rowHeight = std::max(p.rowHeight, made.height);
    Texture::Data& data = *p.texture->data_;
    for (int y = 0; y < made.height; ++y)
      std::memcpy(data.pixels.data() + size_t(made.y + y) * size_t(side) + size_t(made.x),
                  bitmap.buffer + ptrdiff_t(y) * bitmap.pitch, size_t(made.width));
    // If changed rows are still waiting, the spans join: 10 to 20 and 30 to 42 become 10 to 42.
    // Otherwise the old start means nothing.
    data.changedFrom = data.changedFrom < data.changedTo ? std::min(data.changedFrom, made.y) : made.y;
    data.changedTo = std::max(data.changedTo, made.y + made.height);
  }
  return &p.glyphs.emplace(key, made).first->second;
}

}  // namespace engine
