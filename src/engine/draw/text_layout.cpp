/*
 * Turns a text, a style and a box into placed letters and then into quads. Set runs the steps in
 * order: Shape has HarfBuzz make letters from runs of one typeface, BestSize picks a size if the
 * style asks for it, SetLines breaks and balances, Cut drops what has no room, and Measure notes
 * what was taken. They share one Data, where a line is a range of indices into the letters.
 * Letters keep their measures in shares of the size, so another size needs new lines but no new
 * shaping. Glyphs makes the quads only when they are out of date, and the caret questions read the
 * same lines.
 */
#include <hb.h>

#include "engine/app/app.h"
#include "engine/data/text.h"
#include "engine/draw/font.h"
#include "engine/draw/markup.h"
#include "engine/draw/typefaces.h"
#include "engine/files/files.h"

namespace engine {
namespace {

// Of a line, in shares of the size: room above the letters' foot and below.
constexpr float kAscent = 1.0f, kDescent = 0.25f, kLine = kAscent + kDescent;
// Beyond these limits a letter takes the picture at the limit, and its quad is stretched to the
// size wanted.
constexpr float kLeastPixels = 6, kMostPixels = 300;  // of a letter in the texture

// One glyph from the shaper, or the end of a line. A character that gives several glyphs has
// several letters with the same byte, and these must stay on one line.
struct Letter {
  // Null for a new line, which is why Draw tests it before looking up a glyph.
  const Typeface* face;
  uint32_t glyph;
  uint32_t byte;        // where its character begins in the shown text
  float advance, x, y;  // in shares of the size
  float size = 0;       // 0: the text's own
  std::optional<Colour32> colour;
  bool italic = false;
  bool space = false;
  bool newLine = false;
  bool mayBreak = false;  // a line may begin with it
  bool startsWord = false;
};

// The letters from first up to but without last. A new line letter belongs to no line: it stands
// at last of the line it ends. After Cut a line may point to copies at the end of the letters.
struct Line {
  size_t first, last;
  float width;  // without blanks at its end
};

// Wider than Chinese characters: the first range takes in kana as well, so StartsWord has to sort
// those out with its own tests.
bool IsIdeograph(char32_t c) {
  return (c >= 0x2e80 && c < 0xa4d0) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xffe0) ||
         (c >= 0x20000 && c < 0x40000);
}
// Marks that join the character before.
bool Joins(char32_t c) {
  // Shape keeps these in the run of the character before, even if another typeface would have
  // them, since the shaper can only join what it gets in one run.
  return (c >= 0x300 && c < 0x370) || c == 0x200c || c == 0x200d || (c >= 0xfe00 && c < 0xfe10) ||
         (c >= 0x20d0 && c < 0x2100);
}
// The no-break space is not among them, so "10 km" written with one stays on one line.
bool IsSpace(char32_t c) {
  return c == ' ' || c == '\t' || c == 0x3000;
}
// The order of the tests matters: a blank never begins a line, whatever stands before it, so
// blanks hang at the end of the line they follow.
bool MayBreakBetween(char32_t before, char32_t after) {
  if (IsSpace(after)) return false;
  if (IsSpace(before) || before == 0x200b) return true;
  // "well-known" may break after the hyphen, but "-5" may not, as a digit is not above '9'.
  if (before == '-' || before == 0x2013 || before == 0x2014) return after > '9';
  // Inside a word of letters such as Latin ones there is no break; from here on at least one side
  // is an ideograph or kana.
  if (!IsIdeograph(before) && !IsIdeograph(after)) return false;
  // Closing marks and small kana can't begin a line, and opening brackets can't end one: 本 and 。
  // stay together.
  constexpr std::u32string_view kNeverFirst =
      U"、。，．・：；？！ー」』】）〕〉》”’ぁぃぅぇぉっゃゅょァィゥェォッャュョ々!?,.:;)]}%";
  constexpr std::u32string_view kNeverLast = U"「『【（〔〈《“‘([{";
  return kNeverFirst.find(after) == kNeverFirst.npos && kNeverLast.find(before) == kNeverLast.npos;
}
// A number stays with the short form before it: "No. 5", "p. 12".
bool FollowsShortForm(std::u32string_view text, size_t at) {
  constexpr size_t kLongest = 3;  // letters
  // The test for 3 comes first, as the others read up to two characters back and the loop below
  // starts at the third.
  if (at < 3 || text[at] < '0' || text[at] > '9' || !IsSpace(text[at - 1]) || text[at - 2] != '.')
    return false;
  // Counts back from the point to a blank or the start of the text, and stops at four, which is
  // enough to know the word is too long. For "No. 5" at is 4 and the count is 2, so the number
  // stays; for "page. 5" it is 4, so a line may begin with the 5.
  size_t letters = 0;
  while (letters <= kLongest && letters + 3 <= at && !IsSpace(text[at - 3 - letters])) ++letters;
  return letters > 0 && letters <= kLongest;
}
bool IsHiragana(char32_t c) {
  return c >= 0x3041 && c < 0x30a0;
}
bool IsKatakana(char32_t c) {
  return c >= 0x30a0 && c < 0x3100;
}
// Japanese has no blanks: whether a word is likely to begin at that place, where a line may break.
bool StartsWord(std::u32string_view text, size_t at) {
  // The tests go from sure signs to guesses, and the first that applies decides. The place must be
  // above 0, as the character before is read; ShapeRun asks only where a break is allowed, which
  // ensures that.
  constexpr std::u32string_view kEndsWord = U"、。，．・：；？！」』】）〕〉》”’を";
  constexpr std::u32string_view kPrefixes = U"おご";
  constexpr std::u32string_view kVerbGoesOn = U"えきけしちびみめりれ";  // 受け取る, 読み込む
  constexpr std::u32string_view kParticles = U"がはに", kJoinNi = U"はもてのぎ";
  const auto isOneOf = [](char32_t c, std::u32string_view these) { return these.find(c) != these.npos; };
  const char32_t before = text[at - 1], after = text[at];
  // Whether the character two back is a kanji or katakana, so that the one before may be a
  // particle or a verb's ending.
  const bool followsName = at > 1 && IsIdeograph(text[at - 2]) && !IsHiragana(text[at - 2]);
  if (IsSpace(before) || isOneOf(before, kEndsWord)) return true;
  // Hiragana mostly carries on a word. It begins one only after a particle behind a name: in 剣がある
  // a word begins at あ. In 村には the に and は are one particle and stay together.
  if (IsHiragana(after))
    return followsName && isOneOf(before, kParticles) && !(before == U'に' && isOneOf(after, kJoinNi));
  // A number keeps its counter: 3個 doesn't part.
  if (before >= '0' && before <= '9') return false;
  if (!IsIdeograph(before)) return true;
  // Two kanji or katakana in a row count as one word, and お or ご belongs to the word after it.
  // What is left is hiragana followed by something else, the usual place for a new word.
  if (!IsHiragana(before) || isOneOf(before, kPrefixes)) return false;
  // In 受け取る the け follows a kanji and 取 comes next, so the two verbs stay one word. Katakana after
  // it does begin a new word.
  const bool isCompound =
      followsName && isOneOf(before, kVerbGoesOn) && IsIdeograph(after) && !IsKatakana(after);
  return !isCompound && !(before == U'に' && after == U'入');  // お気に入り
}

}  // namespace

// --- Fonts ---

namespace {
// One typeface name for each line, with blank lines and those that begin with # left out. Their
// order is kept, as Shape takes the first face that has a character.
std::unique_ptr<Font> ReadFont(std::string_view lines) {
  auto font = std::make_unique<Font>();
  for (const std::string& line : Split(lines, '\n')) {
    if (const std::string_view face = Trim(line); !face.empty() && !face.starts_with('#'))
      font->faces.emplace_back(face);
  }
  return font;
}

// Never empty, which Shape and Cut rely on when they take the first name. The standard name is
// never freed, so a span of it stays valid to the end of the program.
std::span<const std::string> FacesOf(const Font* font) {
  static const std::string* const kStandard = new std::string("sans");
  return font && !font->faces.empty() ? std::span<const std::string>(font->faces)
                                      : std::span<const std::string>(kStandard, 1);
}

// The two steps pass the text on as a pointer to void, so the type made in the first and the cast
// in the second have to agree.
[[maybe_unused]] const bool fontsLoad = RegisterAssetLoader(
    typeid(Font), {{".font"},
                   [](const std::string& file) -> std::shared_ptr<void> {
                     std::optional<std::string> text = ReadFile(file);
                     return text ? std::make_shared<std::string>(std::move(*text)) : nullptr;
                   },
                   [](std::shared_ptr<void> text) -> std::unique_ptr<Asset> {
                     return ReadFont(*std::static_pointer_cast<std::string>(text));
                   }});
}  // namespace

Font& Font::Make(std::string_view lines) {
  return KeepAsset(ReadFont(lines));
}

namespace {
struct TextLanguage {
  hb_language_t current = HB_LANGUAGE_INVALID;
};
}  // namespace

// Layouts are not told of it: each compares the language at its next Set and shapes its text again
// if it is another one.
void SetTextLanguage(std::string_view tag) {
  PerRun<TextLanguage>().current = hb_language_from_string(tag.data(), int(tag.size()));
}

// --- Layout ---

struct TextLayout::Data {
  // The text as it was given, and without its markup. The bytes in letters, CaretAt and ByteAt
  // count in the second.
  std::string text, shown;
  TextStyle style;
  Vec2 box;
  hb_language_t language = HB_LANGUAGE_INVALID;
  // Until the first Set, so that an empty text is not taken for one already laid out.
  bool isSet = false;

  bool isJapanese = false;
  std::vector<Letter> letters;
  std::vector<Line> lines;
  float size = 0;
  Vec2 measured;
  bool isCut = false;

  Geometry geometry;
  // While these two differ, the quads are being stretched.
  float sharpness = 0, wanted = 0;  // pixels for one unit: as drawn, and as asked for last
  Vec2 place;                       // where it was drawn last
  uint32_t version = 0, pageVersion = 0;
  bool isDrawn = false;

  void Shape();
  void ShapeRun(const Typeface& face, std::u32string_view characters, size_t first, size_t count,
                std::span<const uint32_t> bytes, const TextSpan& look);
  void Break(float size, std::vector<Line>& lines, float width, bool keepsWords) const;
  // A letter's own size from the markup goes before the size given. The spacing is a share of the
  // size too, and a new line takes none.
  float Width(const Letter& letter, float size) const {
    return (letter.advance + (letter.newLine ? 0 : style.letterSpacing)) *
           (letter.size > 0 ? letter.size : size);
  }
  float LineHeight(float size) const { return size * kLine * style.lineSpacing; }
  Vec2 Measure(const std::vector<Line>& lines, float size) const;
  // How many lines begin elsewhere than at such letters.
  int Torn(const std::vector<Line>& lines, bool Letter::*where) const;
  // Leaves its trial in lines, so SetLines has to run after the last call.
  bool Fits(float size, bool keepsWords);
  float BestSize();
  void SetLines();
  void Balance(bool keepsWords);
  void Cut();
  // A side of the box that is 0 takes the text's own measure, so this holds only once Set has
  // measured the lines.
  Vec2 Room() const { return {box.x > 0 ? box.x : measured.x, box.y > 0 ? box.y : measured.y}; }
  float LineStart(const Line& line) const;
  float Baseline(size_t line) const;
  void Draw();
};

// Appends the letters of one run. The shaper gets the whole text with the run's place in it, so it
// sees the neighbours, and its clusters are indices into the whole text, fit for characters and
// bytes alike.
void TextLayout::Data::ShapeRun(const Typeface& face, std::u32string_view characters, size_t first,
                                size_t count, std::span<const uint32_t> bytes, const TextSpan& look) {
  // One buffer for all runs, like the static vectors in Shape: only one thread at a time may
  // shape.
  static hb_buffer_t* const buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(characters.data()), int(characters.size()),
                      unsigned(first), int(count));
  hb_buffer_set_language(buffer, language);
  // Fills in script and direction from the characters. The language has to be set before, or it
  // would be filled in as well.
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(face.shaper(), buffer, nullptr, 0);
  unsigned length = 0;
  const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &length);
  const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &length);
  constexpr float kUnit = 1.0f / Typeface::kUnits;
  for (unsigned i = 0; i < length; ++i) {
    const size_t character = infos[i].cluster;
    Letter letter{&face,
                  infos[i].codepoint,
                  bytes[character],
                  float(places[i].x_advance) * kUnit,
                  float(places[i].x_offset) * kUnit,
                  float(places[i].y_offset) * kUnit};
    letter.size = look.size;
    letter.colour = look.colour;
    letter.italic = look.italic || style.italic;
    letter.space = IsSpace(characters[character]);
    // Of several glyphs for one character only the first may begin a line.
    const bool startsCharacter = i == 0 || infos[i - 1].cluster != infos[i].cluster;
    letter.mayBreak =
        startsCharacter && character > 0 && MayBreakBetween(characters[character - 1], characters[character]);
    // Outside Japanese every allowed break is the start of a word, except for a number after a
    // short form.
    letter.startsWord = letter.mayBreak && !FollowsShortForm(characters, character) &&
                        (!isJapanese || StartsWord(characters, character));
    letters.push_back(letter);
  }
}

void TextLayout::Data::Shape() {
  letters.clear();
  // One text after the other uses them: a number that changes takes no memory.
  static std::vector<TextSpan> spans;
  static std::u32string characters;
  static std::vector<uint32_t> bytes;  // where each character begins; a broken byte reads as one character
  if (style.markup && text.find('<') != text.npos) {
    spans = ReadMarkup(text, shown);
  } else {
    shown = text;
    spans.assign({{0, shown.size()}});
  }
  ToUtf32(shown, characters);
  // Kana tell Japanese from Chinese, so a text in kanji alone is not held to be Japanese.
  isJapanese = std::ranges::any_of(characters, [](char32_t c) { return IsHiragana(c) || IsKatakana(c); });
  bytes.clear();
  bytes.reserve(characters.size() + 1);
  // In valid UTF-8 a character begins at each byte that doesn't carry on another one: "é!" gives 0
  // and 2, then 3 as the end. In a broken text every byte counts. Running past the end is allowed
  // for, so the loop always fills one entry for each character.
  for (size_t byte = 0; bytes.size() < characters.size(); ++byte) {
    if (byte >= shown.size() || (shown[byte] & 0xc0) != 0x80 || !IsValidUtf8(shown))
      bytes.push_back(uint32_t(byte));
  }
  bytes.push_back(uint32_t(shown.size()));

  const std::span<const std::string> names = FacesOf(style.font.Get());
  size_t i = 0;
  for (const TextSpan& look : spans) {
    const bool bold = style.bold || look.bold;
    // The first listed face that has the character wins, and only then the search among the
    // others. Control characters, which faces rarely have, stay with the first face and start no
    // such search.
    const auto faceFor = [&](char32_t c) -> const Typeface& {
      for (const std::string& name : names) {
        const Typeface& face = Typeface::Find(name, bold);
        if (face.Has(c)) return face;
      }
      return c < 0x20 ? Typeface::Find(names[0], bold) : Typeface::For(c);
    };
    // The index runs on from span to span. A run ends with its span, as each letter takes its look
    // from one span.
    while (i < characters.size() && bytes[i] < look.end) {
      if (characters[i] == '\n') {
        // Has no face and no width, but keeps its byte so that the caret can be placed before it.
        Letter end{nullptr, 0, bytes[i], 0, 0, 0};
        end.newLine = true;
        letters.push_back(end);
        ++i;
        continue;
      }
      const size_t first = i;
      const Typeface& face = faceFor(characters[i]);
      // Goes on as long as the same face would be chosen. Faces are compared by address.
      for (++i; i < characters.size() && bytes[i] < look.end && characters[i] != '\n'; ++i) {
        // Blanks and joining marks stay with the letters around them.
        if (!IsSpace(characters[i]) && !Joins(characters[i]) && &faceFor(characters[i]) != &face) break;
      }
      ShapeRun(face, characters, first, i - first, bytes, look);
    }
  }
}

// A word that is too long for a line breaks where it may, and at worst anywhere.
void TextLayout::Data::Break(float at, std::vector<Line>& into, float boxWidth, bool keepsWords) const {
  into.clear();
  // The small extra keeps a rounding error from breaking a line that fits exactly. Without a width
  // to keep to, only new line letters end a line.
  const float room = style.wrap && boxWidth > 0 ? boxWidth + 0.01f : std::numeric_limits<float>::infinity();
  size_t first = 0, lastBreak = 0;
  bool breaksAtWord = false;
  float width = 0, inked = 0;  // with and without the blanks at the end
  float inkedAtBreak = 0, widthAtBreak = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    const Letter& letter = letters[i];
    if (letter.newLine) {
      into.push_back({first, i, inked});
      first = lastBreak = i + 1;
      breaksAtWord = false;
      width = inked = 0;
      continue;
    }
    // When words are kept, a break inside a word counts only as long as this line has no break
    // between words yet; the first one between words replaces it.
    if (letter.mayBreak && i > first && (letter.startsWord || !keepsWords || !breaksAtWord)) {
      lastBreak = i;
      breaksAtWord = letter.startsWord;
      inkedAtBreak = inked;
      widthAtBreak = width;
    }
    const float advance = Width(letter, at);
    // Blanks never push a line over, and a line takes at least one letter, however narrow the box
    // is.
    if (!letter.space && width + advance > room && i > first) {
      if (lastBreak > first) {
        // With letters and blanks one wide and room for 8, "one two six" overflows at the s: the
        // line ends at index 8 with a width of 7, without its blank. The 8 up to the break are
        // taken off, and the new line starts at 0.
        into.push_back({first, lastBreak, inkedAtBreak});
        first = lastBreak;
        breaksAtWord = false;
        width -= widthAtBreak;
      } else if (letters[i - 1].byte != letter.byte) {  // a word too long for any line
        into.push_back({first, i, inked});
        first = lastBreak = i;
        breaksAtWord = false;
        width = 0;
      }
    }
    width += advance;
    if (!letter.space) inked = width;
  }
  // There is always a last line, even for an empty text or after a final new line. Measure needs
  // at least one.
  into.push_back({first, letters.size(), inked});
}

// Line spacing counts only between lines: three lines of size 10 with a spacing of 1.2 take 12.5 +
// 2 * 15 = 42.5.
Vec2 TextLayout::Data::Measure(const std::vector<Line>& measuredLines, float at) const {
  float width = 0;
  for (const Line& line : measuredLines) width = std::max(width, line.width);
  return {width, at * kLine + LineHeight(at) * float(measuredLines.size() - 1)};
}

int TextLayout::Data::Torn(const std::vector<Line>& from, bool Letter::*where) const {
  int torn = 0;
  for (size_t i = 1; i < from.size(); ++i) {
    const size_t start = from[i].first;
    // A line after a new line is where it should be, and an empty last line has no letter to ask.
    torn += start < letters.size() && !(letters[start].*where) && !letters[start - 1].newLine;
  }
  return torn;
}

bool TextLayout::Data::Fits(float at, bool keepsWords) {
  Break(at, lines, box.x, keepsWords);
  const Vec2 taken = Measure(lines, at);
  // A side of 0 sets no limit. A size that fits only by tearing a word is refused.
  return (box.x <= 0 || taken.x <= box.x + 0.01f) && (box.y <= 0 || taken.y <= box.y + 0.01f) &&
         Torn(lines, keepsWords ? &Letter::startsWord : &Letter::mayBreak) == 0;
}

// The greatest size that fits, or the smallest one. Words stay whole if that is possible at all.
float TextLayout::Data::BestSize() {
  const float greatest = std::max(style.minSize, style.maxSize);
  // Tried at the smallest size: if words can't stay whole even there, no size is turned down for
  // breaking inside them.
  const bool keepsWords = Fits(style.minSize, true);
  if (Fits(greatest, keepsWords)) return greatest;
  float fits = style.minSize, tooLarge = greatest;
  // Halves the range between a size taken as fitting and one too large; from 10 to 40 that takes
  // seven steps. If nothing fits, the smallest size is left.
  while (tooLarge - fits > 0.25f) {
    const float middle = (fits + tooLarge) / 2;
    (Fits(middle, keepsWords) ? fits : tooLarge) = middle;
  }
  const bool isScore = fits > kTextSizes[0] + 1;
  // The search may stop up to a quarter below the true limit, so a listed size just above it is
  // tried too. The first in the list that passes is taken, though never below the style's
  // smallest.
  const auto isNext = [&](float at) { return at <= fits + 0.25f && Fits(at, keepsWords); };
  const float* const next = std::ranges::find_if(kTextSizes, isNext);
  return !isScore && next != std::end(kTextSizes) ? std::max(*next, style.minSize) : fits;
}

// Lines break between words, also where that takes more of them, as long as the box has room.
void TextLayout::Data::SetLines() {
  Break(size, lines, box.x, true);
  bool keepsWords = true;
  // Only Japanese gives up whole words to save height; other texts keep them and leave the rest to
  // Cut.
  if (isJapanese && box.y > 0 && Measure(lines, size).y > box.y + 0.01f) {
    keepsWords = false;
    Break(size, lines, box.x, false);
  }
  Balance(keepsWords);
}

// Makes the lines of a centred text about as long as each other: no last word stands alone.
void TextLayout::Data::Balance(bool keepsWords) {
  // Looks for the narrowest width that still gives as many lines. Words of 4, 4, 4 and 2 letters,
  // each letter and blank one wide, first break as 14 and 2 in a box of 14, and end as 9 and 7.
  if (style.align != TextAlign::Centre || !style.wrap || box.x <= 0 || lines.size() < 2) return;
  std::vector<Line> tried;
  const int torn = Torn(lines, &Letter::startsWord);
  float tooNarrow = 0, width = box.x;
  while (width - tooNarrow > size / 4) {
    const float middle = (tooNarrow + width) / 2;
    Break(size, tried, middle, keepsWords);
    // A trial may tear no more words than the first break did, and must never break where it isn't
    // allowed. Otherwise the lines accepted last stay.
    if (tried.size() == lines.size() && Torn(tried, &Letter::startsWord) <= torn &&
        Torn(tried, &Letter::mayBreak) == 0) {
      width = middle;
      lines = tried;
    } else {
      tooNarrow = middle;
    }
  }
}

// Takes away what doesn't fit the box, and shows that by three points if the style says so.
void TextLayout::Data::Cut() {
  const float height = LineHeight(size);
  // The first line takes its full height and each further one the line height: at size 10 and a
  // spacing of 1, a box 40 high has room for 1 + floor(27.51 / 12.5) = 3. One line always stays.
  const auto most = box.y > 0
                        ? size_t(std::max(1.0f, 1 + std::floor((box.y - size * kLine + 0.01f) / height)))
                        : lines.size();
  const bool tooMany = lines.size() > most;
  if (tooMany) lines.resize(most);
  isCut = tooMany || Torn(lines, &Letter::mayBreak) > 0;
  for (size_t i = 0; i < lines.size(); ++i) {
    Line& line = lines[i];
    const bool tooWide = box.x > 0 && line.width > box.x + 0.01f;
    // Lines that fit stay as they are, except the last one when others were dropped after it: that
    // one has to show the points.
    if (!tooWide && !(tooMany && i + 1 == lines.size())) continue;
    isCut = true;
    float points = 0;
    std::vector<Letter> ellipsis;
    if (style.overflow == TextOverflow::Ellipsis && line.last > line.first) {
      const size_t before = letters.size();
      const std::u32string_view kPoints = U"…";
      // The points take the byte of the line's last letter, since they stand for no character in
      // the shown text.
      const uint32_t byte[] = {letters[line.last - 1].byte, letters[line.last - 1].byte};
      const Typeface* face = &Typeface::Find(FacesOf(style.font.Get())[0], style.bold);
      if (!face->Has(kPoints[0])) face = &Typeface::For(kPoints[0]);
      // ShapeRun can only append to the letters, so the points are taken out again at once; they
      // are needed first for their width.
      ShapeRun(*face, kPoints, 0, 1, byte, {});
      ellipsis.assign(letters.begin() + ptrdiff_t(before), letters.end());
      letters.resize(before);
      for (const Letter& letter : ellipsis) points += Width(letter, size);
    }
    float width = 0;
    size_t last = line.first;
    float inked = 0;
    size_t end = line.first;
    // Room for the points is kept free from the start. The end moves only with letters that aren't
    // blanks, so no gap is left before the points. If not even one letter fits, the points stand
    // alone.
    while (last < line.last && (box.x <= 0 || width + Width(letters[last], size) + points <= box.x + 0.01f)) {
      width += Width(letters[last], size);
      if (!letters[last++].space) {
        inked = width;
        end = last;
      }
    }
    // The letters that are left out stay for the lines after; this line takes its own copy.
    const size_t start = letters.size();
    // Makes the room before copying: the insertion may move all letters, so iterators are taken
    // only after it.
    letters.insert(letters.end(), size_t(end - line.first) + ellipsis.size(), Letter{});
    std::copy(letters.begin() + ptrdiff_t(line.first), letters.begin() + ptrdiff_t(end),
              letters.begin() + ptrdiff_t(start));
    std::copy(ellipsis.begin(), ellipsis.end(), letters.end() - ptrdiff_t(ellipsis.size()));
    line = {start, letters.size(), inked + points};
  }
}

float TextLayout::Data::LineStart(const Line& line) const {
  // Negative for a line wider than the room: centred, it sticks out as far on both sides.
  const float spare = Room().x - line.width;
  return style.align == TextAlign::Left ? 0 : style.align == TextAlign::Right ? spare : spare / 2;
}

// Heights grow upwards from the foot of the box. Two lines of size 10 in the middle of a box 100
// high take 25, so the top is at 62.5 and the lines stand at 52.5 and 40.
float TextLayout::Data::Baseline(size_t line) const {
  const float spare = Room().y - measured.y;
  const float top = Room().y - (style.anchor == TextAnchor::Top      ? 0
                                : style.anchor == TextAnchor::Bottom ? spare
                                                                     : spare / 2);
  return top - kAscent * size - LineHeight(size) * float(line);
}

void TextLayout::Data::Draw() {
  geometry.Clear();
  isDrawn = true;
  ++version;
  const Texture& page = GlyphTexture();
  // Noted before any letter is looked up: if a lookup changes the page, the versions differ and
  // the next Glyphs draws again.
  pageVersion = GlyphPage::Version();
  const float texel = 1.0f / float(page.width());
  const Vec2 room = Room();
  for (size_t i = 0; i < lines.size(); ++i) {
    float x = LineStart(lines[i]);
    const float foot = std::round(Baseline(i) * sharpness) / sharpness;  // on whole pixels
    for (size_t at = lines[i].first; at < lines[i].last; ++at) {
      const Letter& letter = letters[at];
      const float size = letter.size > 0 ? letter.size : this->size;
      // Sizes go in quarters of a pixel, so that close ones share a picture: 12.3 pixels give 49,
      // which is 12.25. The unit below makes up for the rounding and the limits.
      const int quarters = int(std::lrint(std::clamp(size * sharpness, kLeastPixels, kMostPixels) * 4));
      const GlyphPage::Glyph* const glyph =
          letter.face && !letter.space ? GlyphPage::Find(*letter.face, letter.glyph, quarters, letter.italic)
                                       : nullptr;
      if (glyph && glyph->width > 0) {
        // One pixel of the letter's picture, and half a one more all around: its edges run out softly.
        const float unit = size * 4 / float(quarters);
        const Rect at{x + letter.x * size + (float(glyph->left) - 0.5f) * unit,
                      foot + letter.y * size + (float(glyph->top - glyph->height) - 0.5f) * unit,
                      float(glyph->width + 1) * unit, float(glyph->height + 1) * unit};
        // The colour is part of the quads, so a new colour means drawing again. The last rectangle
        // is the quad's place in shares of the room.
        geometry.AddQuad(at,
                         {(float(glyph->x) - 0.5f) * texel, (float(glyph->y) - 0.5f) * texel,
                          float(glyph->width + 1) * texel, float(glyph->height + 1) * texel},
                         letter.colour.value_or(Colour32(style.colour)),
                         {at.x / room.x, at.y / room.y, at.width / room.x, at.height / room.y});
      }
      x += Width(letter, this->size);
    }
  }
}

TextLayout::TextLayout() : data_(std::make_unique<Data>()) {}
// These stand here because Data has to be complete for them. A layout that was moved from has no
// Data and may only be destroyed or assigned to.
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

// Tells whether anything changed. The same text, style, box and language cost only the comparison.
bool TextLayout::Set(std::string_view text, const TextStyle& style, Vec2 box) {
  Data& d = *data_;
  const hb_language_t language = PerRun<TextLanguage>().current;
  const bool sameText = d.isSet && d.text == text && d.language == language;
  if (sameText && d.style == style && d.box == box) return false;
  // A new colour alone leaves every letter in its place.
  TextStyle recoloured = d.style;
  recoloured.colour = style.colour;
  const bool sameLook = sameText && recoloured == style;
  d.isDrawn = false;
  d.style = style;
  // Only the colour differs, so letters and lines stay and just the quads are made again by the
  // next Glyphs.
  if (sameLook && d.box == box) return true;

  d.text = text;
  d.language = language;
  d.box = box;
  d.isSet = true;
  d.Shape();
  // The size comes before the lines, as the search overwrites them, and the measure after Cut,
  // which may shorten them.
  d.size = style.bestFit ? d.BestSize() : style.size;
  d.SetLines();
  d.isCut = false;
  if (style.overflow != TextOverflow::Show) d.Cut();
  d.measured = d.Measure(d.lines, d.size);
  return true;
}

Vec2 TextLayout::Size() const {
  return data_->measured;
}

Vec2 TextLayout::PreferredSize() const {
  const Data& d = *data_;
  Vec2 size{0, d.style.size * kLine};
  float width = 0, inked = 0;
  for (const Letter& letter : d.letters) {
    if (letter.newLine) {
      size.y += d.LineHeight(d.style.size);
      width = 0;
      continue;
    }
    width += d.Width(letter, d.style.size);
    if (!letter.space) inked = width;
    size.x = std::max(size.x, inked);
  }
  return size;
}

// With best fit this is the size that was found, not the one in the style.
float TextLayout::FontSize() const {
  return data_->size;
}
int TextLayout::LineCount() const {
  return int(data_->lines.size());
}
bool TextLayout::IsCut() const {
  return data_->isCut;
}

// Gives the foot of the caret, before the first letter at or after that byte. A byte beyond the
// text gives the end of the last line.
Vec2 TextLayout::CaretAt(size_t byte) const {
  const Data& d = *data_;
  Vec2 place{0, d.lines.empty() ? 0 : d.Baseline(0) - kDescent * d.size};
  for (size_t i = 0; i < d.lines.size(); ++i) {
    const Line& line = d.lines[i];
    // A byte at which a line begins belongs to that line, not to the end of the one before.
    if (i > 0 && line.first < d.letters.size() && d.letters[line.first].byte > byte) break;
    place = {d.LineStart(line), d.Baseline(i) - kDescent * d.size};
    for (size_t at = line.first; at < line.last && d.letters[at].byte < byte; ++at)
      place.x += d.Width(d.letters[at], d.size);
  }
  return place;
}

// A point above the text counts for the first line and one below it for the last.
size_t TextLayout::ByteAt(Vec2 point) const {
  const Data& d = *data_;
  if (d.lines.empty()) return 0;
  size_t row = 0;
  while (row + 1 < d.lines.size() && point.y < d.Baseline(row) - kDescent * d.size) ++row;
  const Line& line = d.lines[row];
  float x = d.LineStart(line);
  for (size_t at = line.first; at < line.last; ++at) {
    const float width = d.Width(d.letters[at], d.size);
    // Past the middle of a letter the place after it is nearer.
    if (point.x < x + width / 2) return d.letters[at].byte;
    x += width;
  }
  return line.last < d.letters.size() ? d.letters[line.last].byte : d.shown.size();
}

const Geometry& TextLayout::Glyphs(float pixelsPerUnit) {
  Data& d = *data_;
  // While a text grows or shrinks its letters are stretched; once it rests they are drawn anew.
  const bool rests = pixelsPerUnit == d.wanted;
  d.wanted = pixelsPerUnit;
  const float change = d.sharpness > 0 ? pixelsPerUnit / d.sharpness : 0;
  const bool isFar = change < 0.5f || change > 1.5f;
  if (!d.isDrawn || d.pageVersion != GlyphPage::Version() ||
      (pixelsPerUnit != d.sharpness && (rests || isFar))) {
    d.sharpness = pixelsPerUnit;
    d.Draw();
  }
  return d.geometry;
}

// Each call notes the place, so it takes two calls with the same one to get true, and the quads
// must be those of the scale asked for last.
bool TextLayout::RestsAt(Vec2 place) {
  return std::exchange(data_->place, place) == place && data_->wanted == data_->sharpness;
}

// Rises with each drawing, not with Set: ask after Glyphs to see a change.
uint32_t TextLayout::Version() const {
  return data_->version;
}

}  // namespace engine
