/*
 * Checks delayed and repeated calls, work posted to the main thread, and the debouncer, by moving
 * the test app's time and noting what ran and when. The timers follow real time, so they go on at
 * a time scale of 0.
 */
#include "base/bus/async.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"

using testing::ElementsAre;

TEST(Async, CallsInRealTimeUntilTheAppCloses) {
  TestApp app;
  Time().SetScale(0);
  std::vector<int> moments;
  const auto note = [&] { moments.push_back(int(Round(Time().RealTime() * 10))); };
  gc::Async::AsyncCallback call = gc::Async::Call(note, 1).Repeat(2, 0.5);
  EXPECT_TRUE(call.isAlive());
  app.hitch(0.3);
  gc::Async::Call(note, 2, "late", true);
  gc::Async::Wait([] { return Time().RealTime() > 3; }, note, 1);
  app.run(3);
  // In tenths of a second: 10, 15 and 20 are the first call and its two repeats, 23 is the 2 s
  // delay asked for at 0.3 s, and 30 is the wait ending just past 3 s.
  EXPECT_THAT(moments, ElementsAre(10, 15, 20, 23, 30));
  EXPECT_FALSE(call.isAlive());

  gc::Async::Kill("");
  EXPECT_FALSE(gc::Async::GetById("").isAlive());
  EXPECT_EQ(app.logged("Kill Error - id should not be null or empty"), 1);
  EXPECT_EQ(app.logged("GetById Error - id should not be null or empty"), 1);

  struct Last : Component {
    void OnDestroyed() override {
      gc::Async::Call([] {}).SetId("a").SetGroup("b").Repeat(3).Delay(1).AllowSpeedUp().Stop();
    }
  };
  SceneObject::Make("last").Add<Last>();
  // Destroys the component, whose OnDestroyed then asks for a call while the app is closing.
  app.restart();
  EXPECT_EQ(app.logged("last"), 0);
}

TEST(Async, AFailedPostIsAWarning) {
  TestApp app;
  int done = 0;
  gc::MainThread::Do([] { throw std::runtime_error("lost"); });
  gc::MainThread::Do([&] { ++done; });
  app.step();
  EXPECT_EQ(app.logged("MainThread.Process() - Execute error: lost"), 1);
  EXPECT_EQ(done, 1);
}

TEST(Async, ItsObjectOutlastsTheScenes) {
  TestApp app;
  const Ref<gc::Async> api = gc::Async::Api();
  SceneObject::Make("second").Add<gc::Async>();
  UnloadScene(*ActiveScene());
  app.step(2);
  EXPECT_TRUE(api);
  EXPECT_EQ(gc::Async::Api(), api);
  EXPECT_EQ(FindAllOfType<gc::Async>().size(), 1u);
}

TEST(Debouncer, RunsTheLastActionOnceThingsAreQuiet) {
  TestApp app;
  std::vector<std::string> ran;
  Debouncer debouncer;
  for (int i = 1; i <= 5; ++i) {
    app.run(0.2);
    // Calls come at 0.2 s to 1.0 s, each restarting the 1000 ms wait, so only the fifth runs, at
    // 2.0 s.
    debouncer.Debounce(
        [&ran, i] { ran.push_back(std::to_string(i) + " at " + ToText(Time().RealTime(), 1)); }, 1000);
  }
  app.run(3);
  EXPECT_THAT(ran, ElementsAre("5 at 2.0"));
  // The temporary debouncer is gone at the end of this statement, and its pending action must go
  // with it.
  Debouncer().Debounce([&] { ran.clear(); }, 10);
  app.run(1);
  EXPECT_EQ(ran.size(), 1u);
}
