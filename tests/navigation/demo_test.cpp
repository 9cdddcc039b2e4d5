// The scene "Demo" as a player goes through it: with a finger and the back key.

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/input/touch.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"

namespace {

// Starts the app in the scene "Demo" and leaves time after every input for the screens to move.
// The app is a member, so it exists before the constructor's body uses the bus.
class Demo : public testing::Test {
 protected:
  Demo() {
    MessageBus::Instance()->Initialize();
    app_.run(1);
  }
  bool Tap(std::string_view name) {
    const bool isTapped = app_.tap(name);
    // Time passes after a missed tap as well, so the next check finds the screens at rest either
    // way.
    app_.run(0.8);
    return isTapped;
  }
  void Back() {
    KeyDown("Escape");
    app_.run(0.8);
  }
  static bool IsShown(const char* scene) { return SSSceneManager::Instance()->IsSceneActive(scene); }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }

  TestApp app_{{.firstScene = "Demo"}};
};

}  // namespace

TEST_F(Demo, IsPlayedThroughByButtonAndByEscape) {
  EXPECT_TRUE(Tap("Stage"));
  EXPECT_TRUE(Tap("Garden"));
  // Stage and Garden replace what was shown before, while Gift and Letter further down lie on top
  // of each other.
  EXPECT_TRUE(IsShown("DemoGarden") && !IsShown("DemoStage") && !IsShown("DemoHall"));
  EXPECT_TRUE(Tap("Notes"));
  EXPECT_TRUE(IsShown("DemoNotes"));

  EXPECT_TRUE(Tap("Gift"));
  EXPECT_TRUE(Tap("More"));
  EXPECT_TRUE(IsShown("DemoGift") && IsShown("DemoLetter"));
  EXPECT_FALSE(Tap("Hall"));  // lies under a shield
  Back();
  EXPECT_FALSE(IsShown("DemoLetter"));
  EXPECT_TRUE(Tap("Close"));
  EXPECT_FALSE(IsShown("DemoGift"));
  Back();
  EXPECT_FALSE(IsShown("DemoNotes"));

  // Two that are templates.
  EXPECT_TRUE(Tap("Question"));
  EXPECT_FALSE(Tap("Hall"));
  EXPECT_TRUE(Tap("Yes"));
  // The answer Yes opens a second box over the first. Escape takes away only the upper one, and
  // the first can then still be answered.
  EXPECT_EQ(Popup(), "MessageBoxPopupNew");
  Back();
  EXPECT_EQ(Popup(), "MessagePopup");
  EXPECT_TRUE(Tap("No"));
  EXPECT_EQ(Popup(), "");
  app_.run(0.8);
  EXPECT_TRUE(Tap("Hall"));
  EXPECT_TRUE(IsShown("DemoHall"));
  EXPECT_THAT(app_.problems(), testing::IsEmpty());
}
