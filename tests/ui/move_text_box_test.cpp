/*
 * Lets labels too long for their box run to the left and checks their speed, their restart, their
 * pairing and their cost. A box holds two labels, and the second follows the first at a distance,
 * so that starting over shows no jump. Make fixes the label widths through a layout element, while
 * the last two tests use the real kit template and depend on its measured text. The speed is set
 * in the shared configuration before a box is made.
 */
#include "ui/text/move_text_box.h"

#include "allocations.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace {

class RunningText : public testing::Test {
 protected:
  RunningText() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
    // A negative speed moves the text to the left, here by 100 units a second.
    ConfigManager::Instance()->configsFrb->defaultConfig.speedMoveText = -100;
  }
  static SceneObject& Rectangle(SceneObject& parent) {
    SceneObject& object = SceneObject::Make("Rectangle", &parent);
    object.Add<UiRect>().sizeDelta = {200, 30};
    return object;
  }
  MoveTextBox& Make(float width, Ref<MoveTextBox> partner = {}) {
    SceneObject& box = Rectangle(canvas);
    TextOrv* labels[2];
    for (TextOrv*& label : labels) {
      label = &Rectangle(box).Add<TextOrv>();
      // The preferred width stands in the place of the text's own, so the expected distances do
      // not depend on a font. The box is 200 wide: 300 has to run and 60 fits.
      label->object().Add<LayoutElement>().preferredWidth = width;
    }
    return box.Add<MoveTextBox>([&](MoveTextBox& own) {
      own.textA = labels[0];
      own.textB = labels[1];
      own.partner = partner;
      own.SetText("Nocturne");
    });
  }
  static float X(const Ref<TextOrv>& label) { return RectOf(label->object()).position.x; }

  TestApp app;
  SceneObject& canvas = SceneObject::Make("Canvas");
};

}  // namespace

TEST_F(RunningText, StartsOverWithoutAJumpAtAnyFrameRate) {
  for (const int rate : {30, 60, 144, 360}) {
    MoveTextBox& box = Make(300);
    app.step();
    EXPECT_NEAR(X(box.textB) - X(box.textA), 350, 0.2f);
    double run = 0, startsOver = 0;
    for (float before = X(box.textA); startsOver == 0; before = X(box.textA)) {
      // Brings the length of the next frame to 1 / rate, with a negative amount for rates above
      // 60.
      app.hitch(1.0 / rate - 1 / 60.0);  // a frame of the test's clock takes 1/60 s
      app.step();
      run += 1.0 / rate;
      if (X(box.textA) > before) startsOver = run;
      // The second label follows the first at 350.
      EXPECT_NEAR(std::fmod(before - X(box.textA) + 350, 350.0f), 100.0f / float(rate), 0.41f) << rate;
    }
    // 350 units at 100 a second take 3.5 s, give or take a frame or so.
    EXPECT_NEAR(startsOver, 3.5, 1.5 / rate);
    DestroyNow(box.object());
  }
}

TEST_F(RunningText, OneThatFitsStandsStill) {
  MoveTextBox& box = Make(60);
  app.run(1);
  EXPECT_EQ(X(box.textA), 0);
  EXPECT_FALSE(box.textB->object().IsActive());
}

TEST_F(RunningText, PartnersStartTogether) {
  MoveTextBox &title = Make(300), &artist = Make(400, title);
  // Make handed the title to the artist alone, so the link back was set by the box itself.
  EXPECT_TRUE(title.partner);
  // With a gap of 50 the title needs 350 units or 3.5 s and the artist 450 or 4.5 s. At 3.6 s one
  // has finished and the other has not; at 4.6 s both have, and the title has waited at its start.
  app.run(3.6);
  EXPECT_FALSE(title.isRun());
  EXPECT_TRUE(artist.isRun());
  app.run(1);
  EXPECT_FALSE(artist.isRun());
  EXPECT_EQ(X(title.textA), 0);
  app.run(1.8);
  EXPECT_FALSE(title.isRun() || artist.isRun());
  while (!title.isRun()) app.step();
  // The loop above stops in the very frame in which the title starts, so a partner one frame late
  // would be caught here.
  EXPECT_TRUE(artist.isRun());
  EXPECT_EQ(X(title.textA), X(artist.textA));
}

TEST_F(RunningText, ShowsANameAsItWasTyped) {
  MoveTextBox& box = Make(60);
  box.SetPlainText("<b>Clara</b>");
  // Both labels need the setting, since the second shows the same text while the box runs.
  EXPECT_FALSE(box.textA->style.markup || box.textB->style.markup);
  box.SetText("<b>Clara</b>");
  EXPECT_TRUE(box.textA->style.markup);
}

TEST_F(RunningText, ManyCostNothingWhileTheyRun) {
  for (int i = 0; i < 40; ++i) Make(300);
  // Running and painting beforehand gets the allocations of the first frames out of the way, so
  // the count covers one frame of texts already in motion.
  app.run(0.5);
  Frame::Paint();
  app.hitch(1 / 60.0);
  EXPECT_EQ(CountAllocations([] {
              App::Current()->Step();
              Frame::Paint();
            }),
            0);
}

TEST_F(RunningText, TakesTheSecondLineThenSmallerLettersBeforeItRuns) {
  SceneObject& box = Instantiate(*LoadResource<Template>("kit/RunningText"), &canvas);
  MoveTextBox& name = *box.Get<MoveTextBox>();
  const ClipArea& ends = *box.Get<ClipArea>();
  const struct {
    const char* text;
    int lines;
    float height, size;
    // Two lines of size 24 are 60 high, and at size 19 they are 60 * 19 / 24 = 47.5. A text too
    // long even for that goes back to one line at full size and runs.
    bool runs;
  } cases[] = {{"Winter", 2, 30, 24, false},
               {"Hall of the Mountain King", 2, 60, 24, false},
               {"Variations on Ah! vous dirai-je, maman, by Mozart", 2, 47.5f, 19, false},
               {"Ode", 2, 30, 24, false},
               {"Twelve variations on Ah! vous dirai-je, maman, for four hands", 2, 30, 24, true},
               {"Theme from Sonata K. 331", 1, 30, 19, false},
               {"Hall of the Mountain King, by Grieg", 1, 30, 24, true}};
  // One box serves all cases in turn, so "Ode" also shows that height and letters recover after a
  // longer name.
  for (const auto& c : cases) {
    name.lines = c.lines;
    name.SetPlainText(c.text);
    app.run(0.5);
    EXPECT_EQ(RectOf(box).Height(), c.height) << c.text;
    EXPECT_EQ(name.textA->Layout().FontSize(), c.size) << c.text;
    EXPECT_EQ(name.isRun(), c.runs) << c.text;
    EXPECT_EQ(ends.fadeRight > 0 && ends.fadeLeft > 0, c.runs) << c.text;
  }
}

TEST_F(RunningText, IsLaidOutWhenItIsFirstDrawn) {
  struct List : Component {
    Ref<SceneObject> row;
    // The row is made late in the frame, and one step has to be enough for it to be laid out, or
    // it would be drawn once with wrong widths.
    void OnLateFrame() override {
      if (row) return;
      row = Instantiate(*LoadResource<Template>("kit/RunningText"), &object());
      row->Get<MoveTextBox>()->SetText("Ode to Joy");
    }
  };
  const List& list = canvas.Add<List>();
  app.step();
  EXPECT_EQ(RectOf(*list.row->Find("A")).Width(), RectOf(*list.row).Width());
  EXPECT_FALSE(list.row->Find("B")->IsActive());
}
