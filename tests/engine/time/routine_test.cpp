/*
 * Starts coroutines on a component, steps a test app and looks at what they said and in which
 * frame. They wait for frames, seconds, conditions, background work or each other. Those of Player
 * each keep a Held in their coroutine frame, so the released count tells how many frames were let
 * go, whether they ended or were stopped. The last test runs no routine but searches source text
 * for a pattern that must not occur.
 */
#include "engine/time/routine.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/object/object.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Counts how often it is let go.
struct Held {
  int* released;
  explicit Held(int& released) : released(&released) {}
  Held(const Held&) = delete;
  ~Held() { ++*released; }
};

class Player : public Component {
 public:
  std::vector<std::string> said;
  int released = 0;
  void Say(std::string word) { said.push_back(std::move(word)); }

  Routine WaitFor(Wait wait) {
    const Held held(released);
    co_await std::move(wait);
    Say("woke in frame " + std::to_string(Time().FrameCount()));
  }
  // The text is taken by value because it is read after the first wait, when the caller's string
  // may be gone. A coroutine keeps its value parameters in its own frame.
  Routine Fail(std::string text) {
    const Held held(released);
    co_await NextFrame();
    throw std::runtime_error(text);
  }
  // Takes the inner routine by value and so owns it: when this one is stopped, the inner one goes
  // with it. What the inner one throws comes out of the co_await here.
  Routine Outer(Routine inner) {
    const Held held(released);
    try {
      co_await std::move(inner);
      Say("inner ended");
    } catch (const std::exception& error) {
      Say(std::string("caught ") + error.what());
    }
  }
  Routine StopItself() {
    const Held held(released);
    co_await NextFrame();
    // Stopping takes hold at the next co_await, not here. The WaitFor awaited there never begins,
    // or its Held would raise the count to 2.
    StopAllRoutines();
    Say("still here");
    co_await WaitFor(Until([] { return true; }));
    Say("never");
  }
  Routine DestroyItself() {
    const Held held(released);
    co_await NextFrame();
    int& kept = released;
    // The lines below still use the component, so its memory has to last until the routine reaches
    // its next wait.
    DestroyNow(object());
    Say("last words");
    ++kept;
    co_await EndOfFrame();
    Say("never");
  }
};

Player& MakePlayer() {
  return SceneObject::Make("player").Add<Player>();
}

}  // namespace

TEST(Routine, WaitsAsLongAsItSays) {
  const struct {
    const char* name;
    std::function<Wait()> wait;
    int frames;  // until it wakes; 0: at once
  } cases[] = {
      {"next frame", NextFrame, 1},
      {"no frames", [] { return Frames(0); }, 1},
      {"frames", [] { return Frames(3); }, 3},
      {"end of frame", EndOfFrame, 1},
      {"no seconds", [] { return Seconds(0); }, 1},
      {"half a second", [] { return Seconds(0.5); }, 30},
      {"half a real second", [] { return RealSeconds(0.5); }, 30},
      {"what holds", [] { return Until([] { return true; }); }, 0},
      {"what will hold", [] { return Until([] { return Time().FrameCount() == 15; }); }, 5},
      {"a routine that never was", [] { return Until(RoutineHandle()); }, 0},
  };
  for (const auto& c : cases) {
    TestApp app;
    app.step(10);
    Player& player = MakePlayer();
    player.StartRoutine(player.WaitFor(c.wait()));
    // The routine starts in frame 10. One step short of its goal it must still be silent, and the
    // next step must wake it: Frames(3) says nothing up to frame 12 and wakes in 13. A wait of 0
    // frames has spoken before any step.
    app.step(std::max(c.frames - 1, 0));
    EXPECT_EQ(player.said.size(), c.frames == 0 ? 1u : 0u) << c.name;
    app.step();
    EXPECT_THAT(player.said, ElementsAre("woke in frame " + std::to_string(10 + c.frames))) << c.name;
    EXPECT_EQ(player.released, 1) << c.name;
  }
}

TEST(Routine, GameSecondsStandStillWithTheGame) {
  TestApp app;
  Player& player = MakePlayer();
  Time().SetScale(0);
  const RoutineHandle game = player.StartRoutine(player.WaitFor(Seconds(0.5)));
  const RoutineHandle real = player.StartRoutine(player.WaitFor(RealSeconds(0.5)));
  app.run(60);
  EXPECT_TRUE(game.IsRunning());
  EXPECT_FALSE(real.IsRunning());
  // Half a second is 30 frames, as a test frame lasts 1/60 s.
  EXPECT_THAT(player.said, ElementsAre("woke in frame 30"));
}

TEST(Routine, StoppedInTheMiddleReleasesAllItHolds) {
  TestApp app;
  Player& player = MakePlayer();
  const auto nest = [&] { return player.Outer(player.Outer(player.WaitFor(Seconds(10)))); };
  // Destroying has to come last, since all cases share one player.
  const struct {
    const char* name;
    std::function<void(const RoutineHandle&)> stop;
  } cases[] = {
      {"by handle", [&](const RoutineHandle& handle) { player.StopRoutine(handle); }},
      {"by name", [&](const RoutineHandle&) { player.StopRoutine("nest"); }},
      {"all", [&](const RoutineHandle&) { player.StopAllRoutines(); }},
      {"deactivated", [&](const RoutineHandle&) { player.object().SetActive(false); }},
      {"destroyed", [&](const RoutineHandle&) { Destroy(player.object()); }},
  };
  for (const auto& c : cases) {
    player.released = 0;
    const RoutineHandle handle = player.StartRoutine(nest(), "nest");
    app.step(2);
    // Disabling the component alone leaves its routines running, unlike deactivating its object.
    player.SetEnabled(false);
    player.SetEnabled(true);
    EXPECT_TRUE(handle.IsRunning()) << c.name;
    c.stop(handle);
    EXPECT_FALSE(handle.IsRunning()) << c.name;
    // Two Outer and one WaitFor, let go at once and without another step.
    EXPECT_EQ(player.released, 3) << c.name;
    if (!player.object().IsActive()) {
      // An inactive object starts no routine, so it is woken again for the next case.
      EXPECT_FALSE(player.StartRoutine(nest()).IsRunning());
      player.object().SetActive(true);
    }
  }
  // Stopping is no exception: no Outer got to its catch or to the line after its wait.
  EXPECT_THAT(player.said, ElementsAre());
}

TEST(Routine, AnExceptionGoesToWhoAwaitsAndElseEndsItAlone) {
  TestApp app;
  Player& player = MakePlayer();
  player.StartRoutine(player.Outer(player.Fail("flat")));
  player.StartRoutine(player.Fail("sharp"));
  // The condition is first asked at once, in frame 0, and throws in frame 2. The exception goes to
  // the WaitFor that is waiting and from there on to its Outer.
  player.StartRoutine(player.Outer(player.WaitFor(Until([]() -> bool {
    if (Time().FrameCount() > 1) throw std::runtime_error("mute");
    return false;
  }))));
  player.StartRoutine(player.WaitFor(Frames(3)));
  app.step(4);
  EXPECT_THAT(player.said, ElementsAre("caught flat", "caught mute", "woke in frame 3"));
  EXPECT_EQ(app.logged("sharp"), 1);
  EXPECT_EQ(app.logged("flat"), 0);
  // Two for each nested pair and one for each of the others: 2 + 1 + 2 + 1.
  EXPECT_EQ(player.released, 6);
}

TEST(Routine, MayEndItselfOrItsObjectAndRunsOnToItsNextWait) {
  TestApp app;
  Player& player = MakePlayer();
  player.StartRoutine(player.StopItself());
  app.step(3);
  EXPECT_THAT(player.said, ElementsAre("still here"));
  EXPECT_EQ(player.released, 1);

  player.StartRoutine(player.DestroyItself());
  app.step(3);
  EXPECT_EQ(FindObject("player"), nullptr);
}

TEST(Routine, BringsHomeWhatWasDoneInTheBackground) {
  TestApp app;
  class Loader : public Component {
   public:
    std::string answer;
    Routine Load() {
      answer = co_await InBackground([] { return std::string("notes"); });
      try {
        co_await InBackground([] { throw std::runtime_error("no paper"); });
      } catch (const std::exception& error) {
        answer += std::string(", ") + error.what();
      }
    }
  };
  Loader& loader = SceneObject::Make("loader").Add<Loader>();
  loader.StartRoutine(loader.Load());
  // A result comes home in a step and not before, so the two waits below take one step each.
  EXPECT_EQ(loader.answer, "");
  app.step();
  EXPECT_EQ(loader.answer, "notes");
  app.step();
  EXPECT_EQ(loader.answer, "notes, no paper");
}

// The compiler destroys a value in braces twice where it stands inside a co_await expression, and says
// nothing.
TEST(Routine, NoSourceAwaitsAValueInBraces) {
  for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceAssetsFolder() + "/../src")) {
    const std::string text = ReadFile(entry.path()).value_or("");
    for (size_t at = 0; (at = text.find("co_await ", at)) != text.npos; ++at) {
      // A semicolon or slash before the first brace ends the search, as the brace then lies
      // outside the awaited expression.
      const size_t brace = text.find_first_of(";{/", at);
      if (brace == text.npos || text[brace] != '{') continue;
      const char before = text[text.find_last_not_of(" \n", brace - 1)];
      // After a name, a template's closing bracket, an opening parenthesis or a comma the brace
      // starts a value. After ] or ) it starts the body of a lambda, which is allowed.
      const bool isValue = before == '(' || before == ',' || before == '>' || std::isalnum(before);
      EXPECT_FALSE(isValue) << entry.path() << ": give it a name first: " << text.substr(at, brace - at + 1);
    }
  }
}
