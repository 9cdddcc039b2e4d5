/*
 * Tests the popup stack of SV_Root with small popup files whose view writes down its callbacks.
 * The fixture makes the app and the root first, then writes the files, before a popup is asked
 * for. Load() and Close() run half a second so that showing and hiding can end; tests that call
 * root_ directly can look at the middle of a change. Covered popups come back when the one over
 * them closes, polite ones wait for their screen, and screens and overlays have layers of their
 * own.
 */
#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"

using quillet::sv2::SVState;
using quillet::sv2::TypeView;
using testing::ElementsAre;
using testing::IsEmpty;

// A popup that says what happens to it.
class SampleView : public SVView {
 public:
  static std::vector<std::string>& Words() {
    struct Said {
      std::vector<std::string> words;
    };
    return PerRun<Said>().words;
  }
  static std::vector<std::string> TakeWords() { return std::exchange(Words(), {}); }

  // The text steers the failure tests: torn throws, and nothing to show closes the popup from
  // inside its own OnSet. The word is said first, so it is kept in both cases.
  void OnSet(const Any& data) override {
    const std::string text = data.Or(std::string());
    Say("set " + text);
    if (text == "torn") throw std::runtime_error("torn data");
    if (text == "nothing to show") OnClose();
  }
  void OnEnableFS() override { Say("enableFS"); }
  Routine OnBeforeShow() override {
    Say("before show");
    return SVView::OnBeforeShow();
  }
  void OnAfterShow() override {
    SVView::OnAfterShow();
    Say("after show");
  }
  void OnBeforeHide() override {
    SVView::OnBeforeHide();
    Say("before hide");
  }
  void OnAfterHide() override {
    Say("after hide");
    // Takes the callback out before running it, so it runs once even if it opens the popup again
    // and that is hidden later.
    if (const auto hidden = std::exchange(onHidden, nullptr)) hidden();
  }
  // Not part of an ordinary close: the lists expected in TellsAPopupWhatHappensToIt have no such
  // word.
  void OnHide() override { Say("destroyed"); }

  std::function<void()> onHidden;

 private:
  void Say(const std::string& what) { Words().push_back(Name() + " " + what); }
};
DESCRIBE(SampleView) {
  base<SVView>();
}

namespace {

class ViewStack : public testing::Test {
 protected:
  ViewStack() {
    for (const char* name : {"A", "B", "C"}) Write(name, "<SampleView/>");
    Write("Brief", "<SampleView removeOnClose='true'/>");
    Write("Drawer", "<SampleView/><SVAnimation time='0.4' show='Bottom' hide='Bottom'/>");
    Write("Nobody", "");
    MessageBus::Instance()->Initialize();
  }
  ~ViewStack() override { DeleteFolder(folder_); }

  void Write(const std::string& name, const std::string& components) {
    WriteFile(folder_ + "/templates/StateView/Popups/" + name + ".xml",
              "<Object name='" + name + "' anchor='stretch' size='0x0'>" + components + "</Object>");
  }
  void Load(const std::string& name, const std::string& data = "", bool queueable = false) {
    root_->LoadPopup(name, data, queueable);
    app_.run(0.5);
  }
  void Close() {
    root_->Close();
    app_.run(0.5);
  }
  SVView* Popup(const char* name) { return root_->DictManager[TypeView::POPUP]->GetView(name); }
  // Seen where and as large as it was made.
  bool StandsWhole(const char* name) {
    const SVView* const view = Popup(name);
    // Catches a popup left halfway: one that is still moving, shrunk or under a hidden parent
    // fails here even if it is on top.
    if (!view || view->ViewState != SVState::Ready || !view->object().IsActiveInHierarchy()) return false;
    const UiRect& rect = RectOf(view->object());
    return rect.anchorMin == Vec2{0, 0} && rect.anchorMax == Vec2{1, 1} &&
           view->object().LocalScale() == Vec2{1, 1};
  }

  const std::string folder_ = testing::TempDir() + "brasswick-views-" + std::to_string(getpid());
  TestApp app_{{.contentFolder = folder_}};
  const Ref<SV_Root> root_ = SV_Root::Instance();
};

}  // namespace

TEST_F(ViewStack, TellsAPopupWhatHappensToIt) {
  Load("A", "one");
  EXPECT_THAT(SampleView::TakeWords(), ElementsAre("A set one", "A enableFS", "A after show"));
  // A is hidden, not destroyed, while B lies over it; on its return below it is shown again
  // without a new set.
  Load("B", "two");
  EXPECT_THAT(SampleView::TakeWords(),
              ElementsAre("B set two", "A before hide", "B enableFS", "A after hide", "B after show"));
  Close();
  EXPECT_THAT(SampleView::TakeWords(),
              ElementsAre("B before hide", "A enableFS", "A before show", "B after hide", "A after show"));
  Close();
  EXPECT_FALSE(root_->HavePopup());
  SampleView::TakeWords();

  // Again, without reading or making anything: it is on its way when the call returns.
  const SVView* const known = Popup("A");
  root_->LoadPopup("A", std::string("three"));
  EXPECT_EQ(root_->top(), known);
  EXPECT_TRUE(known->IsShown());
  EXPECT_THAT(SampleView::TakeWords(), ElementsAre("A set three", "A enableFS", "A before show"));
  app_.run(1);
  // A is on top and shown already, so it just gets the new data, with no hiding or showing.
  root_->LoadPopup("A", std::string("four"));
  app_.run(1);
  EXPECT_THAT(SampleView::TakeWords(), ElementsAre("A after show", "A set four"));
}

TEST_F(ViewStack, BringsTheCoveredPopupBackHoweverSoonTheOtherCloses) {
  for (const char* const covered : {"A", "Brief"}) {
    // Time between asking for C and closing it. Brief is destroyed once it is hidden: at 0.05 and
    // 0.1 seconds it is still there and gets no new set, while at 0.19 and 1.0 it is made again
    // and told its old data. A is kept, so it gets none. Times() takes the condition as 1 or 0.
    for (const double seconds : {0.05, 0.1, 0.19, 1.0}) {
      SCOPED_TRACE(covered + std::string(" after ") + std::to_string(seconds));
      Load(covered, "old");
      root_->LoadPopup("C");
      app_.run(seconds);
      EXPECT_EQ(root_->CurrentPopup(), "C");
      SampleView::TakeWords();
      Close();
      EXPECT_EQ(root_->CurrentPopup(), covered);
      EXPECT_TRUE(StandsWhole(covered));
      EXPECT_FALSE(Popup("C")->object().IsActive());
      // Only one that was destroyed has to be told its data again.
      EXPECT_THAT(
          SampleView::TakeWords(),
          testing::Contains(covered + std::string(" set old")).Times(covered[0] == 'B' && seconds > 0.15));
      root_->OnKeyBack();
      app_.run(0.5);
      EXPECT_FALSE(root_->HavePopup());
    }
  }
  EXPECT_THAT(app_.problems(), IsEmpty());
}

TEST_F(ViewStack, ShowsAPopupThatIsOpenedAgainWhileItLeaves) {
  Load("A", "one");
  // Asks for A again from inside its own OnAfterHide. The second half of the test asks 0.1 seconds
  // into the hiding instead.
  static_cast<SampleView*>(Popup("A"))->onHidden = [this] { root_->LoadPopup("A", std::string("two")); };
  Close();
  EXPECT_TRUE(StandsWhole("A"));
  root_->Close();
  app_.run(0.1);
  root_->LoadPopup("A");
  app_.run(0.5);
  EXPECT_TRUE(StandsWhole("A"));
  EXPECT_EQ(root_->CurrentPopup(), "A");
}

TEST_F(ViewStack, LetsPolitePopupsWaitInTheirScreen) {
  const auto scenes = Cantrels::SceneManager::Instance();
  const auto goTo = [&](Scenes scene) { scenes->OpenScene(scene, {}, false, true); };
  goTo(Scenes::MergeSceneUI_3);
  Load("A");
  Load("B", "first", true);
  Load("B", "second", true);
  Load("A", "", true);
  // Three polite requests, one waiting: the second B is a repeat, and A is open already.
  EXPECT_EQ(root_->DictManager[TypeView::POPUP]->GetViewQueueCount(), 1);
  // What waits belongs to the screen it was asked on: C and Brief come while the result is open,
  // and B not before the game is back at MergeSceneUI_3.
  goTo(Scenes::ResultUI);
  Load("C", "", true);
  Load("Gone", "", true);
  Load("Brief", "", true);

  // One that can't be loaded lets the next one through.
  Close();
  EXPECT_EQ(root_->CurrentPopup(), "C");
  Close();
  EXPECT_EQ(root_->CurrentPopup(), "Brief");
  EXPECT_EQ(app_.logged("Get view error Gone"), 1);
  goTo(Scenes::MergeSceneUI_3);
  Close();
  EXPECT_EQ(root_->CurrentPopup(), "B");
  Close();
  EXPECT_EQ(root_->CurrentPopup(), "");
}

TEST_F(ViewStack, LeavesNothingOverASong) {
  Load("A");
  Load("B", "", true);
  // Now A is open, B waits and C has just been asked for. The announcement has to end the three of
  // them, and C must not appear afterwards.
  root_->LoadPopup("C");
  MessageBus::Announce(Message(MessageBusType::OnMergeSceneShowLoading));
  app_.run(2);
  EXPECT_FALSE(root_->HavePopup());
  for (const char* const name : {"A", "B", "C"})
    EXPECT_FALSE(Popup(name) && Popup(name)->object().IsActive());
  const SceneObject* const fader = root_->object().FindBelow("Fader");
  EXPECT_FALSE(fader->IsActive());
  Load("B", "", true);
  EXPECT_TRUE(StandsWhole("B"));
  EXPECT_TRUE(fader->IsActive());
}

TEST_F(ViewStack, GoesOnWhenSomethingFails) {
  Load("Gone");
  Load("Nobody");
  EXPECT_EQ(app_.logged("Get view error"), 2);
  EXPECT_FALSE(root_->LoadingPopup());
  Load("A", "torn");
  EXPECT_EQ(app_.logged("OnSet: A, error: torn data"), 1);
  EXPECT_TRUE(StandsWhole("A"));
  Load("B", "nothing to show");
  EXPECT_FALSE(Popup("B")->object().IsActive());
  EXPECT_TRUE(StandsWhole("A"));

  // One that is covered closes alone, and a second press closes nothing more.
  Load("C");
  Popup("A")->OnClose();
  EXPECT_EQ(root_->CurrentPopup(), "C");
  Load("A");
  Popup("A")->OnClose();
  // A second press while A leaves. If it counted as a close of the top popup, C would go too.
  Popup("A")->OnClose();
  app_.run(0.5);
  EXPECT_TRUE(StandsWhole("C"));
}

TEST_F(ViewStack, SlidesInGameTimeAndComesToRestWhereItWas) {
  root_->LoadPopup("Drawer");
  app_.step(3);
  const UiRect& rect = RectOf(Popup("Drawer")->object());
  // The slide moves both anchors by the same amount, so the height stays 1 while the popup comes
  // from below.
  EXPECT_LT(rect.anchorMin.y, -0.5f);
  EXPECT_EQ(rect.anchorMax.y - rect.anchorMin.y, 1);
  Time().SetScale(0);
  app_.run(0.1);
  const float stood = rect.anchorMin.y;
  app_.run(1);
  EXPECT_EQ(rect.anchorMin.y, stood);
  Time().SetScale(1);
  app_.run(1);
  EXPECT_TRUE(StandsWhole("Drawer"));

  // It turns round on its way out.
  root_->Close();
  app_.run(0.2);
  const float turned = rect.anchorMin.y;
  EXPECT_LT(turned, -0.1f);
  root_->LoadPopup("Drawer");
  app_.step(2);
  // It goes on from where it was; a slide begun anew from below would be lower than turned.
  EXPECT_GT(rect.anchorMin.y, turned);
  app_.run(1);
  EXPECT_TRUE(StandsWhole("Drawer"));
}

TEST_F(ViewStack, KeepsALayerForScreensAndOneForOverlays) {
  std::string news;
  root_->OnPopupLoaded.Add([&](const std::string& name) { news += "popup " + name; });
  root_->OnSceneLoaded.Add([&](const std::string& name) { news += "screen " + name + " "; });
  root_->LoadScreen("A", std::string("1"));
  root_->LoadOverlay("B");
  app_.run(0.5);
  root_->LoadScreen("C");
  app_.run(0.5);
  EXPECT_EQ(root_->CurrentScreen(), "C");
  EXPECT_EQ(news, "screen A screen C ");
  EXPECT_FALSE(root_->HavePopup());
  root_->currentScreenView()->OnKeyBack();
  app_.run(0.5);
  EXPECT_EQ(root_->currentScreenView()->Name(), "A");
  root_->CloseAllView(TypeView::SCREEN);
  app_.run(0.5);
  EXPECT_FALSE(root_->HavePopupOrScreen());
  EXPECT_TRUE(root_->DictManager[TypeView::OVERLAY]->GetView("B")->IsShown());
}

TEST_F(ViewStack, LetsGoOfUnusedAssetsButNotInTheMiddleOfASong) {
  struct Picture : Asset {
    // The parameter hides the member, but both refer to the caller's counter, which so holds the
    // number of living pictures.
    explicit Picture(int& count) : count(count) { ++count; }
    ~Picture() override { --count; }
    int& count;
  };
  const auto scenes = Cantrels::SceneManager::Instance();
  int pictures = 0;
  const auto leftAfterWarning = [&] {
    KeepAsset(std::make_unique<Picture>(pictures));
    LowMemory().Raise();
    return pictures;
  };
  scenes->OpenScene(Scenes::GamePlay, {}, false, true);
  // In the field a warning frees nothing. After leaving it, the next warning frees both the old
  // picture and the new one, so the count is 0.
  EXPECT_EQ(leftAfterWarning(), 1);
  scenes->OpenScene(Scenes::ResultUI, {}, false, true);
  EXPECT_EQ(leftAfterWarning(), 0);
  // The last release was 14 seconds ago, too soon for another. At 15.1 seconds it works, so the
  // refused warning in between did not start the wait afresh.
  app_.run(14);
  EXPECT_EQ(leftAfterWarning(), 1);
  app_.run(1.1);
  EXPECT_EQ(leftAfterWarning(), 0);
}
