#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"
#include "engine/draw/geometry.h"
#include "engine/files/resources.h"

namespace engine {

class Texture;

// Typefaces in order of fallback. The resource NAME.font is a text with one a line, "Quicksand:bold",
// found among the system's fonts when it is first needed. A text without a font has the system's plain one.
class Font : public Asset {
 public:
  static Font& Make(std::string_view lines);

  std::vector<std::string> faces;
};

enum class TextAlign : uint8_t { Left, Centre, Right };
enum class TextAnchor : uint8_t { Top, Middle, Bottom };
enum class TextOverflow : uint8_t {
  Show,
  Cut,
  Ellipsis
};  // of what doesn't fit the height or, unwrapped, the width

inline constexpr float kTextSizes[] = {44, 30, 24, 19};

struct TextStyle {
  Ref<Font> font;
  float size = 24;  // in the units of the box, from line to line about 1.25 times that
  bool bold = false;
  bool italic = false;
  Colour colour;
  TextAlign align = TextAlign::Left;
  TextAnchor anchor = TextAnchor::Top;
  float lineSpacing = 1;
  float letterSpacing = 0;  // in shares of the size
  bool wrap = true;
  TextOverflow overflow = TextOverflow::Show;
  // <b>, <i>, <size=30> and <color=#RRGGBB[AA]> act. Off for anything that a player typed: it shows as it is.
  bool markup = true;
  // Takes the greatest size between the two that fits the box; of texts in an interface, that is one of
  // kTextSizes, so that neighbours look alike.
  bool bestFit = false;
  float minSize = 10, maxSize = 40;
  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text set in a box. Its measures are true as soon as Set returns, without a window too.
class TextLayout {
 public:
  TextLayout();
  ~TextLayout();
  TextLayout(TextLayout&&) noexcept;
  TextLayout& operator=(TextLayout&&) noexcept;

  // Costs nothing when nothing changed. A box without width doesn't wrap, one without height has room for
  // all. Answers whether anything changed.
  bool Set(std::string_view text, const TextStyle& style, Vec2 box = {});

  Vec2 Size() const;           // of the lines as they are set
  Vec2 PreferredSize() const;  // on as many lines as the text itself has
  float FontSize() const;      // after the best fit
  int LineCount() const;
  bool IsCut() const;  // something didn't fit
  // The edge before a character, counted in UTF-8 bytes of the shown text, from the box's lower left.
  Vec2 CaretAt(size_t byte) const;
  size_t ByteAt(Vec2 point) const;

  // The triangles, from the box's lower left, with letters as sharp as `pixelsPerUnit` asks for. They are
  // made anew only when something changed; then the version is another one too.
  const Geometry& Glyphs(float pixelsPerUnit);
  uint32_t Version() const;

 private:
  friend class Painter;
  bool RestsAt(Vec2 place);  // where it was drawn the last time too, in the same size

  struct Data;
  std::unique_ptr<Data> data_;
};

// Characters that languages share have each language's own form: "ja", "ko", "zh-Hans", "zh-Hant". Texts are
// set anew when it changes.
void SetTextLanguage(std::string_view tag);

// Where all letters are, for the triangles of any text.
Texture& GlyphTexture();

}  // namespace engine
