/*
 * Checks the way of a text from a table of languages to a label on the canvas. The fixture loads a
 * small table, and the tests change the language and read what the labels then show, along with
 * their font, weight, size and colour. A change of language reaches visible labels at once,
 * without a frame in between. Counted texts, colour gradients and the cutting of long texts are
 * tried as well.
 */
#include "config/files/game_setting_initial.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "ui/text/advanced_text.h"
#include "ui/text/fill_text.h"
#include "ui/text/gradient_text_effect.h"
#include "ui/text/localized.h"

namespace {

// Tabs part the columns and line ends the rows; the first row names the languages. A break inside
// a cell is therefore written as a backslash and an n. Row 2 has only its English text, to show
// what the other languages do with an empty cell.
constexpr std::string_view kTable =
    "KEY\tEnglish\tVietnamese\tJapanese\n"
    "1\tPlay <b>now</b>\tChơi <b>ngay</b>\t今すぐ<b>弾く</b>\n"
    "2\tBy [author]\\nand friends\t\t\n";

class LabelText : public testing::Test {
 protected:
  LabelText() {
    MessageBus::Instance()->Initialize();
    Localization::Load(kTable);
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
  }
  // The label has no text and no component that translates; each test adds these in the order it
  // wants to try.
  TextOrv& MakeLabel() {
    SceneObject& object = SceneObject::Make("Label", &canvas);
    object.Add<UiRect>();
    return object.Add<TextOrv>();
  }
  TestApp app;
  SceneObject& canvas = SceneObject::Make("Canvas");
};

}  // namespace

TEST_F(LabelText, TheTableAnswersInTheChosenLanguage) {
  EXPECT_EQ(Localization::language(), "English");
  EXPECT_EQ(Localization::Get("1"), "Play <b>now</b>");
  // A language that the table doesn't have leaves the current one as it is.
  Localization::SetLanguage("Klingon");
  EXPECT_EQ(Localization::language(), "English");
  Localization::SetLanguage("Vietnamese");
  // The letters become capitals, Ơ among them, but the tags inside stay small, and the whole is
  // wrapped in a pair of its own.
  EXPECT_EQ(Localization::Get("1", true, true), "<b>CHƠI <b>NGAY</b></b>");
  // Its Vietnamese cell is empty, so the English text answers, with the written \n turned into a
  // real line break.
  EXPECT_EQ(Localization::Get("2"), "By [author]\nand friends");
  // An unknown key answers with itself, unless a text for that case is given, as in the next call.
  EXPECT_EQ(Localization::Get("3"), "3");
  EXPECT_EQ(Localization::Get("3", "none", false, false), "none");
  app.restart();
  // The choice of language outlasts the restart, whereas the table is loaded anew.
  Localization::Load(kTable);
  EXPECT_EQ(Localization::language(), "Vietnamese");
}

TEST_F(LabelText, LabelsFollowTheLanguageAndCatchUpWhenTheyAreShown) {
  Font &latin = Font::Make("Quicksand"), &japanese = Font::Make("Noto Sans CJK JP");
  GameSettingInitial::Instance()->alphabetFont = latin;
  GameSettingInitial::Instance()->japanFont = japanese;
  TextOrv& label = MakeLabel();
  label.SetText("1");
  label.object().Add<NewUILocalize>();
  app.step();
  // The text set before, "1", served as the key. This component ends its texts with a space.
  EXPECT_EQ(label.Text(), "Play <b>now</b> ");
  Localization::SetLanguage("Vietnamese");
  EXPECT_EQ(label.Text(), "Chơi <b>ngay</b> ");
  EXPECT_EQ(label.style.font, &latin);
  label.object().SetActive(false);
  Localization::SetLanguage("Japanese");
  // A hidden label keeps its old text and font, and catches up as soon as it is active again.
  EXPECT_EQ(label.Text(), "Chơi <b>ngay</b> ");
  label.object().SetActive(true);
  EXPECT_EQ(label.Text(), "今すぐ<b>弾く</b> ");
  EXPECT_EQ(label.style.font, &japanese);
  Localization::SetLanguage("English");
  EXPECT_EQ(label.Text(), "Play <b>now</b> ");
  EXPECT_EQ(label.style.font, &latin);
}

TEST_F(LabelText, SaysOneOtherwiseThanMany) {
  Localization::Load("KEY\tEnglish\nSongs\t{0} songs\nSongsOne\t{0} song\nInARow\t{0} in a row\n");
  EXPECT_EQ(FillCount("Songs", 1), "1 song");
  EXPECT_EQ(FillCount("Songs", 3, "<b>3</b>"), "<b>3</b> songs");
  // One looks for the key with "One" at its end, as in SongsOne; there is no InARowOne, so the
  // plain key serves.
  EXPECT_EQ(FillCount("InARow", 1), "1 in a row");
}

TEST_F(LabelText, ALabelWithoutAKeyKeepsItsFirstTextAsTheKey) {
  Localization::Load("KEY\tEnglish\tJapanese\n239\tEndless\tエンドレス\n");
  TextOrv& label = MakeLabel();
  label.SetText("239");
  NewUILocalize& text = label.object().Add<NewUILocalize>();
  app.step();
  // Going there and back shows whether the key was kept: taken anew from the label, it would be
  // "Endless", which the table doesn't have.
  for (const char* language : {"Japanese", "English", "Japanese"}) Localization::SetLanguage(language);
  EXPECT_EQ(text.key, "239");
  EXPECT_EQ(label.Text(), "エンドレス ");
}

TEST_F(LabelText, AnAdvancedLabelGetsTheFontWithAllLettersWhileItNeedsIt) {
  Font &own = Font::Make("Quicksand"), &wide = Font::Make("Noto Sans CJK JP");
  TextOrv& label = MakeLabel();
  label.isAdvanced = true;
  label.style.font = own;
  TMPTextReplacement& replacement = label.object().Add<TMPTextReplacement>();
  replacement.shouldBoldAfterReplaced = true;
  TMPFontAssetDownloader::fontAsset() = wide;
  Localization::SetLanguage("Vietnamese");
  EXPECT_EQ(label.style.font, &wide);
  EXPECT_TRUE(label.style.bold);
  // Leaving the language must undo both changes, so the label's own font and weight have to be
  // remembered.
  Localization::SetLanguage("English");
  EXPECT_EQ(label.style.font, &own);
  EXPECT_FALSE(label.style.bold);
}

TEST_F(LabelText, AnAdvancedLabelBecomesAnOrdinaryOneInItsPlace) {
  Font& current = Font::Make("Noto Sans CJK JP");
  GameSettingInitial::Instance()->alphabetFont = current;
  TextOrv& label = MakeLabel();
  label.isAdvanced = true;
  label.SetText("1");
  label.style.bestFit = true;
  label.style.size = 36;
  label.style.minSize = 18.6f;
  label.style.maxSize = 40;
  GradientTextEffect& gradient = label.object().Add<GradientTextEffect>();
  gradient.colors = {{0, 0, 1}, {1, 0, 0}};
  const Ref<TextOrv> held(label);
  Localization::SetLanguage("Vietnamese");
  label.object().Add<TMPTextReplacement>().Replace();
  // Unlike the text of NewUILocalize, this one ends without a space.
  EXPECT_EQ(label.Text(), "Chơi <b>ngay</b>");
  EXPECT_EQ(label.style.font, &current);
  // With bestFit the size comes from minSize and not from size, and its fraction is cut off: 18.6
  // gives 18, not 19.
  EXPECT_EQ(label.style.size, 18);
  // An ordinary label has one colour, so it takes the last of the gradient, which is switched off.
  EXPECT_EQ(label.colour, Colour(1, 0, 0));
  EXPECT_FALSE(gradient.IsEnabled());
  // A reference taken before the change still leads to the label that is shown.
  held->SetText("Xin chào");
  EXPECT_EQ(label.Text(), "Xin chào");
}

TEST_F(LabelText, AGradientRunsFromItsFirstColourToItsLast) {
  GradientTextEffect& effect = MakeLabel().object().Add<GradientTextEffect>();
  effect.colors = {{1, 0, 0}, {0, 0, 1}};
  Geometry picture;
  picture.AddQuad({0, 0, 10, 20}, {}, {});
  picture.AddQuad({0, 10, 10, 0}, {}, {});
  effect.Rewrite(picture);
  EXPECT_EQ(picture.vertices[0].colour, Colour32(255, 0, 0, 255));
  EXPECT_EQ(picture.vertices[1].colour, Colour32(0, 0, 255, 255));
  // The second quad starts at vertex 4 and lies at height 10 of 0 to 20, so it gets half of each
  // colour: 127.5, rounded to 128.
  EXPECT_EQ(picture.vertices[4].colour, Colour32(128, 0, 128, 255));
  Geometry flat;
  flat.AddQuad({0, 5, 10, 0}, {}, {});
  // A picture without height has no way to take a share of; the first colour is expected instead
  // of a division by zero.
  effect.Rewrite(flat);
  EXPECT_EQ(flat.vertices[0].colour, Colour32(255, 0, 0, 255));
}

TEST_F(LabelText, ALimitCutsWholeCharacters) {
  TextOrv& label = MakeLabel();
  // The three dots count towards the limit: 10 leaves 7 characters. A limit of 3 would leave
  // nothing but dots, so the text stays whole. In the last case 3 units are left, 2 after "12"'s
  // first; the clef takes more than one unit in UTF-8 and UTF-16 alike and would be split, so it
  // is dropped whole.
  const struct {
    int limit;
    std::string text, shown;
  } cases[] = {{10, "123456789012", "1234567..."},
               {10, "1234567890", "1234567890"},
               {3, "12345", "12345"},
               {6, "12𝄞4567", "12..."}};
  for (const auto& c : cases) {
    label.limitChar = c.limit;
    label.SetText(c.text);
    EXPECT_EQ(label.Text(), c.shown);
  }
}
