/*
 * Tries out buttons, toggles, sliders, text fields, drop-downs and layouts on a canvas. The
 * fixture makes a camera and a canvas, and Make hangs a touchable control of a given size below
 * it. The tests tap, move a finger or type, let the app step and then read the control's value or
 * the events it raised. The layout tests compare sizes and places with sums done by hand.
 */
#include "engine/ui/controls.h"

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

using namespace engine;

namespace {

class ControlsTest : public testing::Test {
 protected:
  // Members are built before this body runs, so the app is there when the first objects are made.
  ControlsTest() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas = &SceneObject::Make("Canvas");
    canvas->Add<Canvas>();
  }
  template <class T>
  T& Make(Vec2 size = {200, 80}) {
    SceneObject& object = SceneObject::Make("Control", canvas);
    object.Add<UiRect>().sizeDelta = size;
    object.Add<Image>().takesTouches = true;
    return object.Add<T>();
  }

  TestApp app;
  SceneObject* canvas;
};

}  // namespace

TEST_F(ControlsTest, AButtonClicksUnlessAGroupAboveForbidsIt) {
  Button& button = Make<Button>();
  int clicks = 0;
  button.clicked.Add([&] { ++clicks; });
  app.tap(button.object());
  EXPECT_EQ(clicks, 1);
  canvas->Add<CanvasGroup>().interactable = false;
  app.tap(button.object());
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, AButtonThatDoesntSinkLeavesItsSizeToOthers) {
  Button& button = Make<Button>();
  button.pressedScale = 1;
  const Vec2 middle = Camera::Main()->ToScreen(button.object().Position()).XY();
  FingerDown(1, middle);
  app.step();
  // Something else changes the size in the middle of a press. With a pressedScale of 1 the release
  // must not set it back.
  button.object().SetLocalScale(1.4f);
  FingerUp(1);
  app.run(0.5);
  EXPECT_FLOAT_EQ(button.object().LocalScale().x, 1.4f);
}

TEST_F(ControlsTest, AToggleSetSilentlyTellsNobody) {
  Toggle& toggle = Make<Toggle>();
  std::vector<bool> changes;
  toggle.changed.Add([&](bool on) { changes.push_back(on); });
  toggle.SetSilently(true);
  EXPECT_TRUE(changes.empty());
  toggle.SetOn(false);
  app.tap(toggle.object());
  // The false comes from SetOn and the true from the tap, which switches it on again.
  EXPECT_EQ(changes, (std::vector<bool>{false, true}));
}

TEST_F(ControlsTest, ASliderFollowsTheFingerInWholeSteps) {
  Slider& slider = Make<Slider>();
  slider.max = 10;
  slider.wholeNumbers = true;
  const Vec2 middle = Camera::Main()->ToScreen(slider.object().Position()).XY();
  FingerDown(1, middle);
  app.step();
  EXPECT_EQ(slider.Value(), 5);
  // Far beyond the right end, where the value has to stop at max.
  FingerMove(1, middle + Vec2{1000, 0});
  app.step();
  EXPECT_EQ(slider.Value(), 10);
}

TEST_F(ControlsTest, AFieldTakesWhatIsTypedUpToItsLimit) {
  InputField& field = Make<InputField>();
  field.label = SceneObject::Make("Label", &field.object()).Add<Label>();
  field.label->object().Add<UiRect>();
  field.limit = 4;
  app.tap(field.object());
  TextTyped("Zoë<b>");
  KeyDown("Backspace");
  app.step();
  // The limit of 4 lets in Zoë< and Backspace takes the last sign away. Characters are counted,
  // not bytes: Zoë alone has 4 bytes in UTF-8.
  EXPECT_EQ(field.Text(), "Zoë");
  // With markup on, a typed tag would change the look of the text instead of showing up in it.
  EXPECT_FALSE(field.label->style.markup);
  field.digits = true;
  field.SetText("");
  TextTyped("a0x07-1");
  app.step();
  // Letters and the minus are dropped before the limit counts, and leading zeros stay.
  EXPECT_EQ(field.Text(), "0071");
}

TEST_F(ControlsTest, ADropDownOpensOverWhatLiesBelowAndTakesOneChoice) {
  DropDown& drop = Make<DropDown>({200, 50});
  drop.options = {"One", "Two"};
  drop.list = SceneObject::Make("List", &drop.object());
  drop.list->SetActive(false);
  drop.list->Add<UiRect>().SetSize({200, 100});
  drop.list->Add<LineLayout>();
  SceneObject& pattern = SceneObject::Make("Choice", drop.list.Get());
  pattern.Add<UiRect>().SetSize({200, 50});
  pattern.Add<Image>().takesTouches = true;
  pattern.Add<Button>();
  Make<Button>({300, 300});  // made later, so it lies above

  drop.Open();
  app.step();
  // While open, the list is the last child of the canvas. It so lies above the large button, which
  // would otherwise catch the tap.
  SceneObject& opened = *drop.object().GetInParents<Canvas>()->object().children().back();
  ASSERT_EQ(opened.name(), "List");
  // The child at index 2 is the second option, with value 1, so one child comes before the
  // choices.
  app.tap(*opened.children()[2]);
  app.step();
  EXPECT_EQ(drop.Value(), 1);
  EXPECT_NE(drop.object().GetInParents<Canvas>()->object().children().back()->name(), "List");
}

TEST_F(ControlsTest, RectanglesHoldOnToTheirParentWheneverTheyAreRead) {
  UiRect& outer = RectOf(Make<Button>({300, 200}).object());
  UiRect& inner = SceneObject::Make("Inner", &outer.object()).Add<UiRect>();
  inner.SetAnchor("stretch-bottom");
  inner.sizeDelta = {-20, 50};
  // The width is the parent's 300 less 20, the height is its own. No step comes before these
  // reads, so size and place have to be right whenever they are asked for.
  EXPECT_EQ(inner.Size(), (Vec2{280, 50}));
  // The bottom edge lies half the parent's height, 200 / 2, below its middle.
  EXPECT_EQ(inner.object().LocalPosition(), (Vec3{0, -100}));
  outer.SetSize({500, 400});
  EXPECT_EQ(inner.Size(), (Vec2{480, 50}));
  EXPECT_EQ(inner.object().LocalPosition(), (Vec3{0, -200}));
}

TEST_F(ControlsTest, LinesAndGridsLeaveOutWhatIsInactive) {
  UiRect& column = RectOf(Make<Button>({100, 500}).object());
  LineLayout& line = column.object().Add<LineLayout>();
  line.spacing = 10;
  std::vector<SceneObject*> rows;
  for (int i = 0; i < 3; ++i) {
    rows.push_back(&SceneObject::Make("Row", &column.object()));
    rows.back()->Add<UiRect>().sizeDelta = {100, 40};
  }
  rows[1]->SetActive(false);
  app.step();
  EXPECT_EQ(rows[0]->LocalPosition().y, 250 - 20);
  // Places count from the middle of the column, so its top is at 250. The inactive row takes
  // neither height nor spacing, which also leaves 40 + 10 + 40 = 90 as the preferred height.
  EXPECT_EQ(rows[2]->LocalPosition().y, 250 - 40 - 10 - 20);
  EXPECT_EQ(line.PreferredSize(), (Vec2{100, 90}));
}
