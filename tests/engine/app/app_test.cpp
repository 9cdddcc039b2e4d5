#include "engine/app/app.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "game.h"

using testing::ElementsAre;

namespace {

// Tells what it hears of the app, also after the run.
class LifeListener : public Component {
 public:
  std::vector<std::string>* heard = nullptr;
  void OnFrame() override { Say("frame"); }
  void OnPaused(bool paused) override { Say(paused ? "paused" : "resumed"); }
  void OnFocused(bool focused) override { Say(focused ? "focused" : "unfocused"); }
  void OnQuit() override { Say("quit"); }
  void OnDisabled() override { Say("disabled"); }
  void OnDestroyed() override { Say("destroyed"); }

 private:
  void Say(const std::string& word) { heard->push_back(word + (IsPlaying() ? "" : " at the end")); }
};

struct Shared {
  int value = 0;
};

TEST(App, StandsStillWhilePausedAndTellsItsEnd) {
  std::vector<std::string> heard;
  {
    TestApp app;
    SceneObject::Make("Ear").Add<LifeListener>([&](LifeListener& l) { l.heard = &heard; });
    app.step();
    const double before = Time().GameTime();
    SetFocused(false);
    SetPaused(true);
    app.run(10);
    SetPaused(false);
    app.step();
    EXPECT_NEAR(Time().GameTime() - before, 1.0 / 60, 1e-6);
    EXPECT_GT(Time().RealTime(), 10);
  }
  EXPECT_THAT(heard, ElementsAre("frame", "unfocused", "paused", "resumed", "frame", "paused", "quit",
                                 "disabled at the end", "destroyed at the end"));
}

TEST(App, ANewRunHasOnlyWhatWasSaved) {
  TestApp app;
  preferences().SetInt("songs played", 3);
  PerRun<Shared>().value = 5;
  const Ref<SceneObject> object = SceneObject::Make("left over");
  app.restart();
  EXPECT_FALSE(object);
  EXPECT_EQ(FindObject("left over"), nullptr);
  EXPECT_EQ(PerRun<Shared>().value, 0);
  EXPECT_EQ(preferences().GetInt("songs played"), 3);
}

}  // namespace
