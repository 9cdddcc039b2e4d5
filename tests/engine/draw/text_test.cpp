/*
 * Lays out text and checks its markup, measures, line breaks, carets and glyphs. The fixture holds
 * one layout and one style; tests change the style and call Set again, and sizes and line counts
 * can be read straight after it. Glyphs is needed only where the drawn quads matter, such as their
 * colours or their places in the glyph texture. Widths are mostly given as shares of a measured
 * text or in letters of size 20, so that few numbers hang on the font.
 */
#include "engine/app/test_app.h"
#include "engine/draw/font.h"
#include "engine/draw/markup.h"

using namespace engine;

namespace {

class TextTest : public testing::Test {
 protected:
  // The colours of the letters that are drawn.
  std::vector<Colour32> Letters() {
    std::vector<Colour32> colours;
    const Geometry& glyphs = text.Glyphs(1);
    // A letter is a quad of 4 vertices, so the first of each four stands for it. Blanks have no
    // quad.
    for (size_t i = 0; i < glyphs.vertices.size(); i += 4) colours.push_back(glyphs.vertices[i].colour);
    return colours;
  }

  TestApp app;
  TextLayout text;
  TextStyle style{.font = Font::Make("Quicksand:medium\nNoto Sans CJK JP\nNoto Sans Devanagari"), .size = 20};
  const Colour32 kWhite{255, 255, 255, 255}, kCoral{255, 107, 107, 255};
};

TEST_F(TextTest, MarksActInOurTextsAndShowInWhatAPlayerTyped) {
  const std::string name = "<b>A</b><color=#FF6B6B>b</color> <3";
  text.Set(name, style);
  // The marks vanish and leave A, b, < and 3. The last < opens no mark and is shown as it is.
  EXPECT_EQ(Letters(), (std::vector{kWhite, kCoral, kWhite, kWhite}));
  const float marked = text.Size().x;

  style.markup = false;
  text.Set(name, style);
  EXPECT_EQ(Letters().size(), name.size() - 1);  // all but the blank
  // With markup off 34 letters are drawn where there were 4.
  EXPECT_GT(text.Size().x, marked * 4);
}

TEST(Markup, IsReadOnce) {
  std::string shown;
  const std::string open(1'000'000, '<');  // takes 10 s when each looks for its own end
  for (const char* end : {"", ">", "=\">"}) {
    // EXPECT_TRUE keeps a failure from printing a million characters, as EXPECT_EQ would.
    EXPECT_TRUE(ReadMarkup(open + end, shown).size() == 1);
    EXPECT_TRUE(shown == open + end);
  }
  // The first <b has no end of its own before the next <, so it stays text; the second is a mark
  // and starts another run.
  EXPECT_EQ(ReadMarkup("a <b <b>c", shown).size(), 2u);
  EXPECT_EQ(shown, "a <b c");
}

TEST_F(TextTest, MeasuresAreTrueAtOnce) {
  text.Set("Twinkle twinkle little star", style);
  const Vec2 line = text.Size();
  EXPECT_FLOAT_EQ(line.y, 25);
  EXPECT_EQ(text.PreferredSize(), line);

  text.Set("Twinkle twinkle little star", style, {line.x * 0.7f, 0});
  // A line is 25 high at size 20, so two take 50. PreferredSize ignores the room that was given
  // and stays that of one line.
  EXPECT_EQ(text.LineCount(), 2);
  EXPECT_LE(text.Size().x, line.x * 0.7f);
  EXPECT_FLOAT_EQ(text.Size().y, 50);
  EXPECT_EQ(text.PreferredSize(), line);

  style.wrap = false;
  style.overflow = TextOverflow::Ellipsis;
  text.Set("Twinkle twinkle little star", style, {line.x * 0.6f, 25});
  EXPECT_TRUE(text.IsCut());
  EXPECT_EQ(text.LineCount(), 1);
  EXPECT_LE(text.Size().x, line.x * 0.6f);
  EXPECT_GT(text.Size().x, line.x * 0.5f);

  style.overflow = TextOverflow::Show;
  style.bestFit = true;
  style.maxSize = 100;
  text.Set("Twinkle twinkle little star", style, {line.x * 2, 100});
  // The room would let 20 * 2 = 40 fit, but sizes go in steps, and the step taken is 30.
  EXPECT_EQ(text.FontSize(), 30) << "the next of our sizes, for 40 would fit";
  // Size 30 needs 30 / 20 = 1.5 times the width and gets 1.498, so the next step down is taken.
  text.Set("Twinkle twinkle little star", style, {line.x * 1.498f, 100});
  EXPECT_EQ(text.FontSize(), 24) << "30 is a hair too wide";
  style.maxSize = 1;
  style.minSize = 0.2f;
  // A fortieth of the width fits a size of 20 / 40 = 0.5. Steps made for whole sizes would leave
  // nothing here.
  text.Set("Twinkle twinkle little star", style, {line.x / 40, 10});
  EXPECT_NEAR(text.FontSize(), 0.5, 0.3) << "texts in the world have sizes of their own";
}

TEST_F(TextTest, BreaksLinesWhereALanguageDoes) {
  struct Case {
    const char* text;
    float width;  // in letters of 20
    int lines;
  };
  for (const auto& [shown, width, lines] :
       {Case{"音楽に合わせて", 4.2f, 2}, Case{"これは曲。", 4.2f, 2}, Case{"one\n\ntwo", 10, 3},
        Case{"Unbreakablelongword", 6, 2}, Case{"", 5, 1}, Case{"\xff\xfe broken", 20, 1}}) {
    text.Set(shown, style, {width * 20, 0});
    EXPECT_EQ(text.LineCount(), lines) << shown;
    EXPECT_LE(text.Size().x, width * 20) << shown;
  }
}

TEST_F(TextTest, TheNumberOfAWorkFollowsItsPoint) {
  text.Set("Sonata K.", style, {});
  const float width = text.Size().x;
  // There is room for "Sonata K." on the first line. A break after the blank would fill that
  // width, so a smaller one shows that K. went down to its number.
  text.Set("Sonata K. 331", style, {width + 1, 0});
  EXPECT_LT(text.Size().x, width) << "the second line begins with K.";
}

TEST_F(TextTest, LinesInTheMiddleAreAboutAsLongAsEachOther) {
  text.Set("Twinkle little star", style);
  const float width = text.Size().x;
  // Filling the first line would leave "star" alone. Centred text breaks earlier, and its widest
  // line gets shorter.
  for (const auto& [shown, widest] :
       {std::pair{"Twinkle twinkle little star", 0.9f}, {"Little star\n\nup", 1.1f}}) {
    style.align = TextAlign::Centre;
    text.Set(shown, style, {width * 1.2f, 0});
    const int lines = text.LineCount();
    EXPECT_LT(text.Size().x, width * widest) << shown;
    style.align = TextAlign::Left;
    text.Set(shown, style, {width * 1.2f, 0});
    // Evening out may move words but not add a line. The left aligned text gives the number to
    // compare with.
    EXPECT_EQ(text.LineCount(), lines) << shown;
  }
}

TEST_F(TextTest, JapaneseBreaksBetweenWords) {
  const struct {
    const char* text;
    int across;  // letters
    float height;
    float widest;
    int lines;
  } cases[] = {{"小さな課題で、うれしいごほうび", 13, 0, 8, 2},
               {"宝箱が開きます", 6, 0, 4, 2},
               {"次のプレゼントがもらえます", 9, 0, 8, 2},
               {"曲をお気に入りに追加", 6, 0, 6, 3},
               {"宝箱を音符を王冠を", 5, 0, 3, 3},
               {"宝箱を音符を王冠を", 5, 50, 5, 2}};  // no room for a third line
  for (const auto& c : cases) {
    for (const TextAlign align : {TextAlign::Left, TextAlign::Centre}) {
      style.align = align;
      text.Set(c.text, style, {20.0f * float(c.across), c.height});
      EXPECT_EQ(text.LineCount(), c.lines) << c.text;
      EXPECT_NEAR(text.Size().x, 20 * c.widest, 1) << c.text;
    }
  }
}

TEST_F(TextTest, CostsNothingWhileNothingChanges) {
  EXPECT_TRUE(text.Set("Play", style));
  text.Glyphs(2);
  const uint32_t version = text.Version();
  // Set tells whether anything changed. With the same text and style the version must stay too,
  // since a new one would mean that the glyphs were made again.
  EXPECT_FALSE(text.Set("Play", style));
  text.Glyphs(2);
  EXPECT_EQ(text.Version(), version);
}

TEST_F(TextTest, FindsThePlaceOfACaret) {
  text.Set("añb", style);  // the second letter has two bytes
  // Carets are counted in bytes: a is byte 0, ñ takes 1 and 2, b is 3, and 4 is the end.
  EXPECT_EQ(text.CaretAt(0).x, 0);
  const float middle = text.CaretAt(1).x, end = text.CaretAt(4).x;
  EXPECT_LT(middle, text.CaretAt(3).x);
  EXPECT_FLOAT_EQ(end, text.Size().x);
  // A point just right of a border belongs to that border, and one past the text to its end.
  EXPECT_EQ(text.ByteAt({middle + 1, 5}), 1);
  EXPECT_EQ(text.ByteAt({end + 5, 5}), 4);
}

TEST_F(TextTest, SharedCharactersHaveTheFormOfTheLanguage) {
  const auto form = [&](const char* language) {
    SetTextLanguage(language);
    text.Set("骨直", style);
    const Geometry& glyphs = text.Glyphs(1);
    // Vertices 0 and 4 begin the two letters. Another form of a letter has another place in the
    // glyph texture, so uv tells the forms apart without a look at pixels.
    return std::pair(glyphs.vertices[0].uv.x, glyphs.vertices[4].uv.x);
  };
  const auto japanese = form("ja"), simplified = form("zh-Hans"), traditional = form("zh-Hant");
  EXPECT_NE(japanese, simplified);
  EXPECT_NE(japanese, traditional);
  EXPECT_NE(simplified, traditional);
  // Text and style are the same in each call, so the language alone must bring a new layout, and
  // going back must find the first forms again.
  EXPECT_EQ(form("ja"), japanese);
}

}  // namespace
