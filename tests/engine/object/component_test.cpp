/*
 * Pins down when the hooks of components come. Diary notes each hook with its object's name in one
 * list for all diaries, and Take hands the list over and empties it, so each check covers just the
 * steps since the one before.
 */
#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/object/object.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Writes down the hooks of all its kind, in the order in which they come.
class Diary : public Component {
 public:
  // A type of its own, so PerRun keeps this list apart from any other vector of strings.
  struct Words : std::vector<std::string> {};
  static std::vector<std::string> Take() {
    return std::exchange(static_cast<std::vector<std::string>&>(PerRun<Words>()), {});
  }

  void OnCreated() override { Write("created"); }
  void OnEnabled() override { Write("enabled"); }
  void OnDisabled() override { Write("disabled"); }
  void OnFirstFrame() override { Write("first"); }
  void OnFrame() override { Write("frame"); }
  void OnLateFrame() override { Write("late"); }
  void OnDestroyed() override { Write("destroyed"); }
  void OnPaused(bool paused) override { Write(paused ? "paused" : "resumed"); }
  void OnQuit() override { Write("quit"); }

 protected:
  void Write(const char* what) { PerRun<Words>().push_back(object().name() + " " + what); }
};

class Parent : public Diary {
  void OnCreated() override {
    Diary::OnCreated();
    // The child wakes in the middle of its parent's waking, so it is enabled before the parent is.
    SceneObject::Make("born", &object()).Add<Diary>();
  }
};

class Brief : public Diary {
  void OnFirstFrame() override {
    Diary::OnFirstFrame();
    // Disabled at once, so neither OnFrame nor OnLateFrame follows; destroyed comes at the end of
    // the same frame.
    Destroy(object());
  }
};

class Thrower : public Component {
 public:
  int calls = 0;
  void OnFrame() override {
    ++calls;
    throw std::runtime_error("no strings");
  }
};

TEST(Component, HooksComeInTheirOrder) {
  TestApp app;
  SceneObject& scene = SceneObject::Make("scene");
  // Switched off while the tree is built, which holds back all hooks until it is switched on as a
  // whole.
  scene.SetActive(false);
  SceneObject::Make("maker", &scene).Add<Parent>();
  SceneObject& asleep = SceneObject::Make("asleep", &scene);
  asleep.SetActive(false);
  asleep.Add<Diary>();
  SceneObject::Make("brief", &scene).Add<Brief>();

  scene.SetActive(true);
  EXPECT_THAT(Diary::Take(), ElementsAre("maker created", "born created", "born enabled", "brief created",
                                         "maker enabled", "brief enabled"));
  app.step();
  EXPECT_THAT(Diary::Take(),
              ElementsAre("maker first", "born first", "brief first", "brief disabled", "maker frame",
                          "born frame", "maker late", "born late", "brief destroyed"));
  // Its hooks start only now, and its frames take their place after those of born, in the order of
  // the tree.
  asleep.SetActive(true);
  app.step();
  EXPECT_THAT(Diary::Take(),
              ElementsAre("asleep created", "asleep enabled", "asleep first", "maker frame", "born frame",
                          "asleep frame", "maker late", "born late", "asleep late"));
}

TEST(Component, OneThatThrowsIsLoggedOnceASecondAndTheFrameGoesOn) {
  TestApp app;
  SceneObject& stage = SceneObject::Make("Stage");
  Thrower& thrower = SceneObject::Make("Harp", &stage).Add<Thrower>();
  stage.Add<Diary>();
  app.run(2.5);
  // 2.5 seconds at 60 frames each. The throw is logged at about 0, 1 and 2 seconds.
  EXPECT_EQ(thrower.calls, 150);
  EXPECT_EQ(app.logged("Stage/Harp:Thrower.OnFrame: no strings"), 3);
  EXPECT_TRUE(app.log().back().exception);
  // Created and enabled, one first frame, then a frame and a late frame in each of the 150: the
  // throwing child stops none of them.
  EXPECT_EQ(Diary::Take().size(), 2 + 1 + 150 * 2u);
}

}  // namespace
