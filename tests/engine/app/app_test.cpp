/*
 * Runs small apps inside the test and checks what their components are told, and what their clocks
 * show, around pauses, long gaps and restarts. A LifeListener writes each call it gets into a
 * vector that the test owns, so the words spoken while the app is being torn down can still be
 * read. HeldProgram runs the app's own loop for five frames and puts a gap after the second.
 */
#include "engine/app/app.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "engine/time/time_passed.h"
#include "game.h"

using testing::ElementsAre;

namespace {

// Tells what it hears of the app, also after the run.
class LifeListener : public Component {
 public:
  // Must be set in the callback of Add and must outlive the app, as OnDestroyed still writes
  // through it.
  std::vector<std::string>* heard = nullptr;
  void OnFrame() override { Say("frame"); }
  void OnPaused(bool paused) override { Say(paused ? "paused" : "resumed"); }
  void OnFocused(bool focused) override { Say(focused ? "focused" : "unfocused"); }
  void OnQuit() override { Say("quit"); }
  void OnDisabled() override { Say("disabled"); }
  void OnDestroyed() override { Say("destroyed"); }

 private:
  // The ending tells calls made while the app plays from those made when it is torn down.
  void Say(const std::string& word) { heard->push_back(word + (IsPlaying() ? "" : " at the end")); }
};

// The system lets no frame come for a while before the third one; the fifth is the last.
class HeldProgram : public Component {
 public:
  std::function<void()> hold;
  void OnFrame() override {
    // This runs inside the second frame, so the gap lies between that frame and the third.
    if (++frames_ == 2) hold();
    if (frames_ == 5) Quit();
  }

 private:
  int frames_ = 0;
};

struct Shared {
  int value = 0;
};

TEST(App, StandsStillWhilePausedAndTellsItsEnd) {
  std::vector<std::string> heard;
  {
    // The inner block destroys the app before the list is compared, so the last two words are in
    // it.
    TestApp app;
    SceneObject::Make("Ear").Add<LifeListener>([&](LifeListener& l) { l.heard = &heard; });
    app.step();
    const double before = Time().GameTime();
    SetFocused(false);
    SetPaused(true);
    app.run(10);
    SetPaused(false);
    app.step();
    // Ten seconds went by while paused, yet game time grew by the one step after them; real time
    // went on.
    EXPECT_NEAR(Time().GameTime() - before, 1.0 / 60, 1e-6);
    EXPECT_GT(Time().RealTime(), 10);
  }
  EXPECT_THAT(heard, ElementsAre("frame", "unfocused", "paused", "resumed", "frame", "paused", "quit",
                                 "disabled at the end", "destroyed at the end"));
}

TEST(App, TakesATimeWithoutFramesForOneAway) {
  const struct {
    double held, slept;  // seconds
    bool isAway;
  } cases[] = {{1.5, 0, false}, {10, 0, true}, {0, 3600, true}};
  for (const auto& each : cases) {
    // Declared before the app, so it is destroyed after it and the listener's last words still
    // have a place to go.
    std::vector<std::string> heard;
    TestApp app;
    SceneObject::Make("Ear").Add<LifeListener>([&](LifeListener& l) { l.heard = &heard; });
    SceneObject::Make("System").Add<HeldProgram>([&](HeldProgram& system) {
      system.hold = [&] {
        app.hitch(each.held);
        detail::LetDeviceSleep(each.slept);
      };
    });
    App::Current()->Run();
    // The first two entries are the frames up to the gap; the next two show whether it was taken
    // for a pause or just for a long frame.
    const std::vector<std::string> told(heard.begin() + 2, heard.begin() + 4);
    EXPECT_THAT(told, each.isAway ? ElementsAre("paused", "resumed") : ElementsAre("frame", "frame"));
    // A gap of 1.5 seconds counts as game time in full, one of 10 seconds not at all.
    EXPECT_NEAR(Time().GameTime(), each.isAway ? 0 : each.held, 1e-6);
    EXPECT_NEAR(TimeAway(), each.isAway ? each.held + each.slept : 0, 1e-6);
    heard.clear();
  }
}

TEST(App, ANewRunHasOnlyWhatWasSaved) {
  TestApp app;
  preferences().SetInt("songs played", 3);
  PerRun<Shared>().value = 5;
  const Ref<SceneObject> object = SceneObject::Make("left over");
  app.restart();
  // The Ref turns false when its object goes, so it may be kept over a restart.
  EXPECT_FALSE(object);
  EXPECT_EQ(FindObject("left over"), nullptr);
  EXPECT_EQ(PerRun<Shared>().value, 0);
  EXPECT_EQ(preferences().GetInt("songs played"), 3);
}

}  // namespace
