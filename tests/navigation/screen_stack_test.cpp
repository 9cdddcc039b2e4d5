/*
 * Tests the stack manager by itself: screens, added screens, a menu, popups with their shields,
 * and the loading overlay. A test asks for scenes by name, lets frames or seconds pass, and then
 * reads the active roots, the recorded words or the shields. The helpers give a request time to
 * finish; where a test calls the stack directly, it often checks what holds in between. Scene
 * files are rewritten where other behaviour is needed, before that scene is first opened.
 */
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "navigation/sample_scenes.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ScreenStack : public SampleScenes {
 protected:
  // The names set in the callable given to Add make Loading the overlay and Stage a scene that is
  // destroyed on leaving instead of kept.
  static SSSceneManager& Make() {
    return SceneObject::Make("Manager").Add<SSSceneManager>([](SSSceneManager& stack) {
      stack.m_LoadingSceneName = "Loading";
      stack.m_NotAdditiveSceneList = {"Stage"};
    });
  }
  // The scenes that are seen, by name.
  std::vector<std::string> Shown() const {
    std::vector<std::string> names;
    for (const SceneObject* root : stack_.SceneRoot()->children()) {
      if (root->IsActive()) names.push_back(root->name());
    }
    return names;
  }
  void Open(const std::string& name) {
    stack_.Screen(name);
    app_.step(2);
  }
  // Runs 0.4 seconds, not two frames, so the scale animation in the popup files can end.
  void PopUp(const std::string& name, Any data = {}) {
    stack_.PopUp(name, std::move(data));
    app_.run(0.4);
  }

  // Must stay above stack_: members are built in this order, and Make() needs the running app.
  TestApp app_{{.contentFolder = folder_}};
  SSSceneManager& stack_ = Make();
};

TEST_F(ScreenStack, TellsAScreenItsWholeLifeInOrder) {
  // Writes into the scenes' own list, so the order between the caller's callbacks and the scene's
  // methods shows.
  const auto say = [](const char* what) {
    return [what](SSController& c) { SampleScene::Words().push_back(c.object().name() + " " + what); };
  };
  stack_.onSceneFocus.Add([](const std::string& name) { SampleScene::Words().push_back("(" + name + ")"); });

  stack_.Screen("Hall", std::string("data"), say("onActive"), say("onDeactive"));
  app_.step(2);
  EXPECT_THAT(SampleScene::TakeWords(),
              ElementsAre("Hall created", "Hall enabled", "Hall onActive", "Hall set data", "Hall focus",
                          "Hall show", "(Hall)", "Hall enableFS"));
  PopUp("Gift");
  EXPECT_THAT(SampleScene::TakeWords(),
              ElementsAre("Gift created", "Gift enabled", "Gift set", "Gift enableFS", "Gift focus",
                          "Gift show", "(Gift)", "Hall blur"));
  stack_.Close();
  app_.run(0.4);
  EXPECT_THAT(SampleScene::TakeWords(),
              ElementsAre("Gift blur", "Gift hide", "Gift disabled", "Hall focus", "(Hall)"));
  Open("Garden");
  EXPECT_THAT(
      SampleScene::TakeWords(),
      ElementsAre("Garden created", "Garden enabled", "Garden set", "Garden focus", "Garden show", "(Garden)",
                  "Hall blur", "Hall hide", "Hall onDeactive", "Hall disabled", "Garden enableFS"));
  // Both are loaded now: the old screen leaves first, and Hall comes back without created, and
  // without set since no data is given.
  Open("Hall");
  EXPECT_THAT(SampleScene::TakeWords(),
              ElementsAre("Garden blur", "Garden hide", "Garden disabled", "Hall enabled", "Hall enableFS",
                          "Hall focus", "Hall show", "(Hall)"));
  Open("Garden");
  SampleScene::TakeWords();
  stack_.Screen("Hall", std::string("news"), say("onActive"));
  app_.step(2);
  EXPECT_THAT(SampleScene::TakeWords(),
              ElementsAre("Garden blur", "Garden hide", "Garden disabled", "Hall onActive", "Hall enabled",
                          "Hall enableFS", "Hall set news", "Hall focus", "Hall show", "(Hall)"));
  // A popup shown for the second time hears enableFS before set; at its first opening above it was
  // the other way round.
  PopUp("Gift", std::string("again"));
  EXPECT_THAT(SampleScene::TakeWords(), ElementsAre("Gift enabled", "Gift enableFS", "Gift set again",
                                                    "Gift focus", "Gift show", "(Gift)", "Hall blur"));
}

TEST_F(ScreenStack, ScenesLieInTheirLayers) {
  Open("Hall");
  stack_.AddScreen("Notes");
  app_.run(0.4);
  stack_.LoadMenu("Garden");
  app_.step(2);
  PopUp("Gift");
  PopUp("Rating");
  stack_.ShowLoading();
  const auto depth = [](const char* name) {
    return FindObject(name, true)->GetInChildren<Camera>(true)->depth;
  };
  const auto order = [](const char* name) {
    return FindObject(name, true)->GetInChildren<Canvas>(true)->sortingOrder;
  };
  EXPECT_EQ(depth("Hall"), 1);
  EXPECT_EQ(depth("Notes"), 5);
  EXPECT_EQ(depth("Garden"), 9);
  // Shield n lies at 10 * (n + 1) and the popup on it one higher: Rating is the second popup, so
  // its shield is at 20 and it at 21. The three scenes checked before have no canvas in their
  // files, so just the camera is looked at.
  const std::tuple<const char*, int> cases[] = {{"Shield0", 10}, {"Gift", 11},    {"Shield1", 20},
                                                {"Rating", 21},  {"Shield7", 80}, {"Shield8", 90},
                                                {"Loading", 91}};
  for (const auto& [name, place] : cases) {
    EXPECT_EQ(depth(name), place) << name;
    EXPECT_EQ(order(name), place) << name;
  }
}

TEST_F(ScreenStack, OpensOneAfterTheOther) {
  stack_.Screen("Hall");
  stack_.Screen("Garden");
  app_.step(4);
  EXPECT_THAT(Shown(), ElementsAre("Garden"));
  // The field is made anew each time, and leaves nothing behind.
  Open("Stage");
  Open("Hall");
  app_.step();
  EXPECT_EQ(stack_.GetRoot("Stage"), nullptr);
  EXPECT_FALSE(FindObject("Stage", true));
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
}

TEST_F(ScreenStack, WhoeverWaitsGoesBeforeThoseWhoAskLater) {
  stack_.m_IsLoadAsync = true;
  // Moves the last request on by one frame a round, from 0 to 24. Wherever it falls, the waiting
  // Garden must have its turn first, or Notes would not be the one left.
  for (int frames = 0; frames < 25; ++frames) {
    Open("Hall");
    app_.step(5);
    if (SSRoot* known = stack_.GetRoot("Gift")) Destroy(known->object());  // it is loaded each time
    app_.step();
    stack_.PopUp("Gift");
    stack_.Screen("Garden");
    app_.step(frames);
    stack_.Screen("Notes");
    app_.run(1);
    EXPECT_THAT(Shown(), ElementsAre("Notes")) << frames;
  }
}

TEST_F(ScreenStack, WhatWasOpenBeforeOpensAtOnce) {
  Open("Hall");
  PopUp("Gift");
  stack_.Close();
  app_.run(0.4);
  Open("Garden");
  const size_t components = FindAllOfType<Component>(true).size();
  // No file is read for it, and nothing made.
  stack_.Screen("Hall");
  // Checked without a frame in between: a scene that is still loaded must be active when the call
  // returns.
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
  stack_.PopUp("Gift");
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift"));
  EXPECT_EQ(FindAllOfType<Component>(true).size(), components);
}

TEST_F(ScreenStack, WorksOnAfterEveryFailure) {
  std::vector<std::string> failed;
  stack_.onScreenFailed.Add([&](const std::string& name) { failed.push_back("screen " + name); });
  stack_.onPopupFailed.Add([&](const std::string& name) { failed.push_back("popup " + name); });
  // With Nowhere, which has no file, these make four kinds of failure: a root without its scene
  // component, XML that breaks off, and an object not named like its file.
  Write("Bare", "", "");
  WriteFile(folder_ + "/scenes/Broken.xml", "<Scene><Object name='Bro");
  WriteFile(folder_ + "/scenes/Misnamed.xml",
            "<Scene><Object name='Other'><SSRoot/><SampleScene/></Object></Scene>");
  stack_.AddScreen("Notes");
  app_.step(2);
  EXPECT_THAT(Shown(), IsEmpty());
  Open("Hall");
  app_.step();
  for (const char* name : {"Nowhere", "Broken", "Bare", "Misnamed"}) {
    const size_t lines = app_.problems().size();
    Open(name);
    // A failed screen logs exactly one problem and leaves Hall at the bottom of the stack. The
    // failed popup after it must leave no shield behind and not keep the stack busy.
    EXPECT_EQ(app_.problems().size(), lines + 1) << name;
    EXPECT_EQ(stack_.StackScreenBottom(), "Hall") << name;
    PopUp(name);
    EXPECT_FALSE(stack_.M_IsBusy()) << name;
    EXPECT_FALSE(stack_.IsShieldActive(0)) << name;
    EXPECT_THAT(Shown(), ElementsAre("Hall"));
    EXPECT_THAT(failed, ElementsAre("screen " + std::string(name), "popup " + std::string(name)));
    failed.clear();
  }
  // A popup asked for during its own preload isn't stacked, and closing one that isn't open
  // changes nothing; afterwards Gift must still open normally.
  stack_.PreLoadScene("Gift");
  stack_.PopUp("Gift");  // still on its way
  stack_.ClosePopupWithName("Rating");
  app_.step(2);
  EXPECT_EQ(stack_.M_StackPopUp(), 0);
  PopUp("Gift");
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift"));
}

TEST_F(ScreenStack, APopupThatIsAskedForAgainOpensOnceMore) {
  Open("Hall");
  PopUp("Gift", std::string("first"));
  // Gift is open, so this request waits, and so does the screen. Words are dropped before the
  // close, so the second set must come from a new opening.
  stack_.PopUp("Gift", std::string("second"));
  stack_.Screen("Garden");
  app_.run(0.4);
  SampleScene::TakeWords();
  stack_.Close();  // goes ahead of the screen that waits
  app_.run(1);
  EXPECT_THAT(SampleScene::TakeWords(), testing::Contains("Gift set second"));
}

TEST_F(ScreenStack, APopupInTheMiddleLeavesTheOthersInOrder) {
  Open("Hall");
  for (const char* name : {"Gift", "Rating", "Letter"}) PopUp(name);
  // Rating is open but not on top, so it is refused with a log line.
  PopUp("Rating");
  EXPECT_EQ(app_.logged("Can't open popup: Rating"), 1);
  stack_.ClosePopupWithName("Rating");
  app_.run(0.4);
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift", "Letter"));
  EXPECT_TRUE(stack_.IsShieldActive(1));
  EXPECT_FALSE(stack_.IsShieldActive(2));
  stack_.Close();
  app_.run(0.4);
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift"));
}

TEST_F(ScreenStack, BearsWhatScreensDo) {
  Open("Hall");
  // The field takes the home down before the stack could hide it.
  Write("Stage", "", "<SampleScene destroys='Hall'/>");
  Open("Stage");
  EXPECT_FALSE(FindObject("Hall", true));
  Open("Hall");
  EXPECT_THAT(Shown(), ElementsAre("Hall"));

  Write("Torn", "", "<SampleScene throws='true'/>");
  // The exception from OnSet is logged once, and the popup stays on the stack so that Close() can
  // still take it away.
  PopUp("Torn");
  EXPECT_EQ(app_.logged("torn data"), 1);
  EXPECT_TRUE(stack_.IsSceneActive("Torn"));
  stack_.Close();
  app_.run(0.4);
  EXPECT_THAT(Shown(), ElementsAre("Hall"));

  // One that goes by itself can come again.
  Destroy(stack_.GetRoot("Hall")->object());
  app_.step();
  Open("Hall");
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
}

TEST_F(ScreenStack, AnAddedScreenSlidesInWhileTheGameStandsStill) {
  const char* const kSlides =
      "<Object name='Canvas'><Canvas/><Object name='Page' "
      "size='9x9'><SSuGUIHorizontalSlideAnimation/></Object></Object>";
  Write("Hall", kSlides);
  Write("Notes", kSlides);
  Open("Hall");
  // The slide must not depend on game time: with the scale at 0 it still has to end soon after
  // 0.25 seconds.
  Time().SetScale(0);
  stack_.AddScreen("Notes");
  app_.step(4);
  const UiRect &hall = RectOf(*FindObject("Hall/Canvas/Page")),
               &notes = RectOf(*FindObject("Notes/Canvas/Page"));
  EXPECT_GT(notes.position.x, 400);
  EXPECT_LT(hall.position.x, 0);
  app_.run(0.25);
  EXPECT_EQ(notes.position.x, 0);
  EXPECT_EQ(hall.position.x, -294);
  app_.step(3);
  EXPECT_THAT(Shown(), ElementsAre("Notes"));

  stack_.Screen("Hall");  // closes what lies over it, and loads nothing
  app_.run(0.4);
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
  EXPECT_EQ(hall.position.x, 0);
}

TEST_F(ScreenStack, ClosingAllPopupsLeavesNothingBehind) {
  stack_.m_IsLoadAsync = true;
  Open("Hall");
  app_.step(5);
  stack_.PopUp("Gift");  // still on its way
  stack_.CloseAllPopupok();
  app_.run(1);
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
  EXPECT_FALSE(stack_.M_IsBusy());
  for (const char* name : {"Gift", "Rating"}) PopUp(name);
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift", "Rating"));
  stack_.Close();
  // Just a few frames, so that closing the rest can meet a popup that is still leaving.
  app_.step(6);
  stack_.CloseAllPopupok();
  app_.run(1);
  EXPECT_THAT(Shown(), ElementsAre("Hall"));
  for (const int shield : {0, 1, 7}) EXPECT_FALSE(stack_.IsShieldActive(shield)) << shield;
  PopUp("Gift");
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Hall", "Gift"));
}

TEST_F(ScreenStack, EachWaitHasATimeOutOfItsOwn) {
  Open("Hall");
  std::string ended;
  stack_.ShowLoading(0.5f, 2, [&] { ended += "long "; });
  // Asked for second, but with a time-out of 1 second against 2. At 1.5 seconds the overlay still
  // stands for the longer wait; by 2.5 both have ended, the shorter first.
  stack_.ShowLoading(0.5f, 1, [&] { ended += "short "; });
  app_.run(1.5);
  EXPECT_TRUE(FindObject("Loading", true)->IsActive());
  app_.run(1);
  EXPECT_EQ(ended, "short long ");
  EXPECT_FALSE(FindObject("Loading", true)->IsActive());
}

TEST_F(ScreenStack, TheLoadingOverlayStaysWhileSomebodyWaits) {
  Open("Hall");
  const SceneObject& overlay = *FindObject("Loading", true);
  int called = 0;
  stack_.ShowLoading(0.5f, 1, [&] { ++called; });
  stack_.ShowLoading();
  // One hide ends one wait. The overlay stays for the other, and the timed callback must not come
  // in the next 2 seconds though its time-out was 1.
  stack_.HideLoading();
  EXPECT_TRUE(overlay.IsActive());
  app_.run(2);
  EXPECT_EQ(called, 0);
  stack_.HideLoading();
  EXPECT_FALSE(overlay.IsActive());

  stack_.ShowLoading(0.5f, 1, [&] { ++called; });
  app_.run(1.1);
  EXPECT_EQ(called, 1);
  EXPECT_FALSE(overlay.IsActive());
}

}  // namespace
