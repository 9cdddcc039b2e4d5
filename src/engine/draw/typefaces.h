#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/texture.h"

struct hb_font_t;

namespace engine {

// One typeface of the system. They stay open for the whole program.
class Typeface {
 public:
  // By family and style, "Quicksand:bold"; the nearest there is.
  static Typeface& Find(std::string_view name, bool bold = false);
  // Any that has the character; the first one found otherwise.
  static Typeface& For(char32_t character);

  bool Has(char32_t character) const;
  hb_font_t* shaper() const { return shaper_; }  // one unit is 1 / kUnits of the size

  static constexpr int kUnits = 4096;

 private:
  friend class GlyphPage;
  void* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  uint32_t id_ = 0;
};

// The drawn letters, side by side in one texture.
class GlyphPage {
 public:
  struct Glyph {
    int x = 0, y = 0, width = 0, height = 0;  // in the texture
    int left = 0, top = 0;                    // from the pen to its upper left corner, up being positive
  };

  static Texture& texture();
  // A letter of so many quarters of a pixel; none when the page is full, which mends itself with the next
  // picture.
  static const Glyph* Find(const Typeface& face, uint32_t glyph, int quarters, bool slanted);
  // Begins anew, with more room, if the page was full.
  static void BeginPicture();
  // Changes whenever letters found before are no longer where they were.
  static uint32_t Version();

 private:
  static void Begin(int side);
};

}  // namespace engine
