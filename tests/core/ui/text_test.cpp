#include "config/text/localization.h"
#include "core/ui/text/localized.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"

namespace {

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
  Localization::SetLanguage("Klingon");
  EXPECT_EQ(Localization::language(), "English");
  Localization::SetLanguage("Vietnamese");
  EXPECT_EQ(Localization::Get("1", true, true), "<b>CHƠI <b>NGAY</b></b>");
  EXPECT_EQ(Localization::Get("2"), "By [author]\nand friends");
  EXPECT_EQ(Localization::Get("3"), "3");
  EXPECT_EQ(Localization::Get("3", "none", false, false), "none");
  app.restart();
  Localization::Load(kTable);
  EXPECT_EQ(Localization::language(), "Vietnamese");
}

TEST_F(LabelText, LabelsFollowTheLanguageAndCatchUpWhenTheyAreShown) {
  TextOrv& label = MakeLabel();
  label.SetText("1");
  label.object().Add<NewUILocalize>();
  app.step();
  EXPECT_EQ(label.Text(), "Play <b>now</b> ");
  Localization::SetLanguage("Vietnamese");
  EXPECT_EQ(label.Text(), "Chơi <b>ngay</b> ");
  EXPECT_TRUE(label.style.font);
  EXPECT_EQ(label.style.font, TextOrv::currentFont());
  label.object().SetActive(false);
  Localization::SetLanguage("Japanese");
  EXPECT_EQ(label.Text(), "Chơi <b>ngay</b> ");
  label.object().SetActive(true);
  EXPECT_EQ(label.Text(), "今すぐ<b>弾く</b> ");
}

TEST_F(LabelText, ALimitCutsWholeCharacters) {
  TextOrv& label = MakeLabel();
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
