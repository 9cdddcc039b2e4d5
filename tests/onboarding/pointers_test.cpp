// What points at something, in the scene "Pointers": with its switch on.

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/bottom_tab_steps.h"
#include "onboarding/pointers/highlight_panel.h"
#include "onboarding/pointers/tutorial_boxes.h"
#include "onboarding/pointers/tutorial_popup.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "startup/started_game.h"
#include "ui/cut_out.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Opens the scene "Pointers" alone and tries what draws the eye to an element: the queue of
// highlights, the steps for the bottom tabs and the popups that explain something. Most tests
// append a hint, let the app run and look at both the manager's state and the panel on the screen.
// Whether input is blocked is found by tapping an element and watching for its popup. Each test
// begins with a fresh app, since the switch, the queue and the preferences would otherwise carry
// over.
struct Pointing {
  explicit Pointing(Vec2 screen = {720, 1280}) : app({.firstScene = "Pointers", .screen = screen}) {
    app.run(0.5);
  }
  static OnboardingManager& Hints() { return *OnboardingManager::Instance(); }
  static SceneObject& Element(const char* name) { return *FindObject(name); }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  // Expects a panel to exist; tests in which there may be none look for it themselves.
  static HighlightPanel& Panel() { return *FindOfType<HighlightPanel>(true); }
  static OnboardingManager::Highlight At(const char* name, float delay = 0) {
    return {.rect = Element(name), .text = "Look", .delay = delay};
  }
  // Whether a finger still reaches an element; it lifts that.
  bool Reaches(const char* name) {
    const bool isPressed = app.tap(name);
    app.run(0.5);
    // The tap has to land and the element's own popup has to open. Popups are closed in either
    // case, so the next question meets a quiet screen, and the call takes about 1 of the app's
    // time.
    const bool isLifted = isPressed && Popup() == "TutorialPopup";
    SV_Root::Instance()->CloseAllPopup();
    app.run(0.5);
    return isLifted;
  }
  TestApp app;
};

// The corners of a rectangle on the screen.
std::vector<Vec2> SeenCorners(const UiRect& rect) {
  std::vector<Vec2> corners;
  // Each corner goes through the camera of the rectangle's own canvas, so that rectangles from
  // different canvases can be compared as points on the screen.
  for (const Vec3& corner : rect.WorldCorners())
    corners.push_back(rect.object().GetInParents<Canvas>()->ShownBy()->ToScreen(corner).XY());
  return corners;
}

void ExpectInside(const UiRect& rect) {
  for (const Vec2 corner : SeenCorners(rect))
    EXPECT_TRUE(Rect(0, 0, ScreenSize().x, ScreenSize().y).Contains(corner)) << corner.x << " " << corner.y;
}

}  // namespace

TEST(Highlights, DoNothingWhileTheyAreSwitchedOff) {
  Pointing run;
  run.Hints().CanShowOnboarding = false;
  int calls = 0;
  const auto count = [&calls] { ++calls; };
  OnboardingManager::Highlight hint = run.At("Large");
  // One counter serves both callbacks and the plain task below, so a single call from any of them
  // shows.
  hint.onAppend = hint.onShow = count;
  run.Hints().Append(hint);
  run.Hints().Append(count, 0);
  OnboardingDiscoverBottom().Execute(run.Element("Discover"));
  EXPECT_FALSE(run.Hints().IsTaskRunning());
  run.app.run(1);
  EXPECT_EQ(calls, 0);
  EXPECT_FALSE(preferences().Has("PREF_ONBOARDING_HOME"));
  // No panel may even have been made, shown or not.
  EXPECT_FALSE(FindOfType<HighlightPanel>(true));
  EXPECT_TRUE(run.Reaches("Large"));
}

// Two days of a player: a song, then all tabs.
TEST(Highlights, AreNeverMetInTheGame) {
  StartedGame game;
  const UtcTime first = UtcTime::Of(2026, 1, 15, 12);
  for (const bool isSecondDay : {false, true}) {
    SCOPED_TRACE(isSecondDay);
    if (isSecondDay) game.app.restart();
    // The flag counts as 0 or 1, so the second day is 86400 later, at the same hour.
    game.app.setDate(first.AddSeconds(isSecondDay * 86400));
    if (!isSecondDay) {
      ASSERT_TRUE(game.app.runUntil(game.CanBegin, 15));
      game.app.tap(GamePlayCore::Instance()
                       ->cam->ToScreen(game.Play()->StartTile()->object().Position() + Vec3(0, 2))
                       .XY());
      game.app.run(5);
      // Set by hand before the song is left, so that the result and the home scene meet a player
      // who is past the lesson.
      PlayerDataService::Instance()->SetIsTutorialDone(true);
      Profile().levelNew = 4;
      game.Play()->EndGame("user_quit");
      ASSERT_TRUE(game.Shows("ResultUI"));
      game.app.run(8);
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    }
    ASSERT_TRUE(game.Shows("MergeSceneUI_3", 20));
    game.app.run(3);
    // An open popup would lie over the tabs that are tapped next.
    SV_Root::Instance()->CloseAllPopup();
    game.app.run(1);
    for (const char* tab : {"Me", "Songs"}) {
      EXPECT_TRUE(game.app.tap(tab)) << tab;
      game.app.run(2);
    }
    EXPECT_FALSE(FindOfType<HighlightPanel>(true));
    // The keys must be absent, so one that was written with a value of 0 would fail too.
    for (const char* key :
         {"PREF_TUTORIAL_FAVORITE", "PREF_TUTORIAL_CROWN", "PREF_ONBOARDING_HOME", "PREF_ONBOARDING_BATTLE",
          "PREF_ONBOARDING_DISCOVERY", "PREF_ONBOARDING_ORVMIX", "PREF_ONBOARDING_KIDMODETOGGLE",
          "PREF_PASS_TUTORIAL_DAILYMIX_MAINMENU", "PREF_PASS_TUTORIAL_DAILYMIX_RESULTSCREEN", "tutorial2"})
      EXPECT_FALSE(preferences().Has(key)) << key;
    // Checked by the form of the name, so that other events of this kind are caught as well, such
    // as "favorite_tutorial_show".
    for (const SinkRecord& event : localSink().records({.kind = "event"}))
      EXPECT_FALSE(event.name.starts_with("event_tutorial") || event.name.ends_with("_tutorial_show"))
          << event.name;
  }
}

TEST(Highlights, LieOnTheirElementsWithTheirWordsOnTheScreen) {
  // Three shapes, 9:16, 9:20 and 3:4, as the words have to fit on narrow and on wide screens.
  for (const Vec2 screen : {Vec2(720, 1280), Vec2(720, 1600), Vec2(768, 1024)}) {
    Pointing run(screen);
    for (const char* name : {"Round", "Turned", "Large", "Row2", "Shop", "Discover"}) {
      for (const int pos : {1, 2, 4, 8}) {
        SCOPED_TRACE(std::string(name) + " " + std::to_string(pos) + " " + std::to_string(int(screen.y)));
        OnboardingManager::Highlight hint = run.At(name);
        hint.pos = pos;
        run.Hints().FocusAt(hint);
        run.app.run(0.3);
        const auto hole = SeenCorners(RectOf(run.Panel().unmask->object()));
        const auto element = SeenCorners(RectOf(run.Element(name)));
        // Corner is compared with corner, to half a pixel. A hole that only enclosed a turned
        // element would fail here.
        for (size_t i = 0; i < 4; ++i) EXPECT_LT((hole[i] - element[i]).Length(), 0.5f);
        ExpectInside(RectOf(run.Panel().tooltip->object()));
        run.Panel().Close();
      }
    }
  }
}

TEST(Highlights, ComeOneAfterTheOtherWhenTheScreenIsQuiet) {
  Pointing run;
  // Opened before the hints are appended, so that the queue finds the screen taken.
  SV_Root::Instance()->LoadPopup("MessagePopup");
  run.app.run(0.5);
  OnboardingManager::Highlight closing = run.At("Large", 0.2f), pressing = run.At("Round", 0.2f);
  // Two different flags, one for each hint: the first is to close without pressing its element,
  // the second to ignore touches beside it.
  closing.dontNotifyHighlightCallback = pressing.lockBackgroundTouch = true;
  run.Hints().Append(closing);
  run.Hints().Append(pressing);
  // Far longer than the delay of 0.2, so it is the popup that holds the hint back.
  run.app.run(1);
  EXPECT_FALSE(run.Hints().IsShowing()) << "a popup is open";
  SV_Root::Instance()->Close();
  const auto isShowing = [&] { return run.Hints().IsShowing(); };
  ASSERT_TRUE(run.app.runUntil(isShowing, 2));
  run.app.run(1);
  EXPECT_TRUE(run.Hints().IsTaskRunning()) << "the second waits";
  // The tap ends the highlight, but the button beneath isn't told, so no popup opens.
  run.app.tap(run.Element("Large"));
  EXPECT_EQ(run.Popup(), "");
  EXPECT_FALSE(isShowing());
  ASSERT_TRUE(run.app.runUntil(isShowing, 1));
  run.app.tap(Vec2(360, 500));  // beside it
  // Neither a touch beside the element nor the back key gets past a locked highlight.
  KeyDown("Escape");
  run.app.step(2);
  EXPECT_TRUE(isShowing());
  // This hint lets the press through, and the element opens its popup.
  run.app.tap(run.Element("Round"));
  run.app.run(0.5);
  EXPECT_FALSE(isShowing());
  EXPECT_EQ(run.Popup(), "TutorialPopup");
}

TEST(Highlights, ComeOverTheSongThatIsGiven) {
  Pointing run;
  // Unlike the message popup above, this one doesn't hold the queue back.
  SV_Root::Instance()->LoadPopup("RewardTutorialSong");
  run.app.run(0.5);
  ASSERT_EQ(run.Popup(), "RewardTutorialSong");
  run.Hints().Append(run.At("Large"));
  run.app.run(0.2);
  EXPECT_TRUE(run.Hints().IsShowing());
}

TEST(Highlights, AreSwitchedOffWithTheirScene) {
  Pointing run;
  // Still waiting out its delay when the app restarts, so a task is cut off in the middle.
  run.Hints().Append(run.At("Large", 1));
  run.app.restart();
  EXPECT_THAT(run.app.problems(), IsEmpty());
  run.app.run(0.5);
  run.Hints().Append(run.At("Large", 1));
  Destroy(run.Element("Pointers"));
  run.app.step(2);
  // Both have to be false: the switch is off and nothing is left running.
  EXPECT_FALSE(run.Hints().CanShowOnboarding || run.Hints().IsTaskRunning());
}

TEST(Highlights, LeaveTheInputFreeWhenTheQueueIsCleared) {
  Pointing run;
  // The delay is longer than the 0.5 below and the time Reaches takes, about 1.5 together, so the
  // hint is still on its way when the queue is cleared.
  run.Hints().Append(run.At("Large", 2));
  run.app.run(0.5);
  EXPECT_FALSE(run.Reaches("Round")) << "one is on its way";
  run.Hints().ClearAll();
  EXPECT_TRUE(run.Reaches("Round"));

  // The queue is cleared from inside one of its own tasks. It has to bear that, and the highlight
  // appended after it must not come.
  run.Hints().Append([&] { run.Hints().ClearAll(); }, 0.1f);
  run.Hints().Append(run.At("Large", 0.1f));
  run.app.run(1);
  EXPECT_FALSE(run.Hints().IsTaskRunning() || run.Hints().IsShowing());
  EXPECT_TRUE(run.Reaches("Round"));

  // Shown at once, without the queue, so ClearAll leaves it standing. It isn't locked, and the
  // touch beside it closes it.
  run.Hints().FocusAt(run.At("Large"));
  run.Hints().ClearAll();
  EXPECT_TRUE(run.Hints().IsShowing());
  run.app.tap(Vec2(360, 500));
  EXPECT_TRUE(run.Reaches("Round"));
}

TEST(Highlights, OutliveTasksThatFailAndElementsThatGo) {
  Pointing run;
  run.Hints().Append([] { throw std::runtime_error("a torn task"); }, 0);
  run.Hints().Append(run.At("Row3"));
  run.Hints().Append(run.At("Large"));
  // The element goes after its hint was queued but before its turn. The queue has to notice that
  // then and pass on to the next.
  Destroy(run.Element("Row3"));
  const auto isShowing = [&] { return run.Hints().IsShowing(); };
  ASSERT_TRUE(run.app.runUntil(isShowing, 1));
  EXPECT_EQ(run.app.logged("a torn task"), 1);
  EXPECT_EQ(run.app.logged("has gone"), 1);
  // A highlight that is already shown goes with its element.
  Destroy(run.Element("Large"));
  run.app.step(2);
  EXPECT_FALSE(isShowing());
}

TEST(BottomTabSteps, PointAtButtonsThatAreThere) {
  const OnboardingCosmeticShopBottom shop;
  const OnboardingMissionBottom missions;
  const OnboardingBattleBottom battle;
  const OnboardingDiscoverBottom discovery;
  struct Case {
    // A reference, not a copy: the steps above outlive the table, and the last check tells them
    // apart by address.
    const OnboardingAction& step;
    const char *tab, *event;
    bool waitsForHidden;
    double delay;
  };
  for (const Case& one : {Case{shop, "Shop", "event_tutorial_shop_button_shown", false, 0.25},
                          Case{missions, "Missions", "event_tutorial_mission_button_shown", false, 0.25},
                          Case{battle, "Battle", "event_tutorial_battle_button_shown", true, 0},
                          Case{discovery, "Discover", "event_tutorial_discover_button_shown", true, 0}}) {
    SCOPED_TRACE(one.tab);
    Pointing run;
    SceneObject& tab = run.Element(one.tab);
    tab.SetActive(false);
    one.step.Execute(tab);
    // For a hidden tab two of the steps queue a task all the same, and the other two queue none.
    // None of them may show or record anything.
    EXPECT_EQ(run.Hints().IsTaskRunning(), one.waitsForHidden);
    // A tab that doesn't exist at all has to be borne too.
    one.step.Execute(nullptr);
    run.app.run(1);
    EXPECT_THAT(localSink().records({.name = one.event}), IsEmpty());
    EXPECT_FALSE(preferences().Has("PREF_ONBOARDING_HOME"));

    tab.SetActive(true);
    one.step.Execute(tab);
    // Checks both sides of the delay: with 0.25 nothing shows at 0.2, and the highlight is there
    // at 0.3.
    run.app.run(one.delay - 0.05);
    EXPECT_FALSE(run.Hints().IsShowing());
    run.app.run(0.1);
    EXPECT_TRUE(run.Hints().IsShowing());
    EXPECT_EQ(localSink().records({.name = one.event}).size(), 1u);
    // Only the step for discovery leaves this mark.
    EXPECT_EQ(preferences().Has("PREF_ONBOARDING_HOME"), &one.step == &discovery);
  }
}

TEST(TutorialPopups, LiftAPictureThatCanAlwaysBeClosed) {
  Pointing run;
  TutorialPopup* popup = nullptr;
  for (const char* name : {"Round", "Turned", "Large", "Row2", "Shop", "Discover"}) {
    SCOPED_TRACE(name);
    ASSERT_TRUE(run.app.tap(name));
    run.app.run(1);
    // Gives null for another kind of popup, which the next line catches.
    popup = dynamic_cast<TutorialPopup*>(SV_Root::Instance()->top());
    ASSERT_TRUE(popup);
    const UiRect &element = RectOf(run.Element(name)), &bubble = RectOf(popup->tooltip->object());
    const std::vector<Vec2> picture = SeenCorners(RectOf(*popup->rectObj)), seen = SeenCorners(element);
    for (const size_t corner : {0, 2}) EXPECT_LT((picture[corner] - seen[corner]).Length(), 0.5f);
    ExpectInside(bubble);
    EXPECT_FLOAT_EQ(bubble.Height(), 100);  // one short line
    // Below an element of the upper half; the arrow is on the element's side.
    const bool isUpper = ScreenCentreOf(element).y > ScreenSize().y / 2;
    // On a screen 1280 high, an element centred at 900 is above the middle at 640, so its bubble
    // has to be centred below 900.
    EXPECT_EQ(ScreenCentreOf(bubble).y < ScreenCentreOf(element).y, isUpper);
    const UiRect& arrow = RectOf(*popup->tooltip->arrow);
    EXPECT_EQ(arrow.position.y > 0, isUpper);
    // The arrow has to stay within the element's width, also where the bubble is kept away from it
    // by the edge of the screen.
    EXPECT_LT(std::abs(ScreenCentreOf(arrow).x - ScreenCentreOf(element).x), element.Width() / 2);
    run.app.tap(*popup->rectObj);  // the picture's button only closes
    run.app.run(1);
    EXPECT_EQ(run.Popup(), "");
  }
  int closed = 0;
  // Too many wide letters for one line, so the bubble has to grow beyond the 100 of a short text.
  SV_Root::Instance()->LoadPopup("TutorialPopup", TutorialPopupData{.rect = run.Element("List"),
                                                                    .content = std::string(120, 'm'),
                                                                    .OnClose = [&] { ++closed; }});
  run.app.run(1);
  EXPECT_GT(RectOf(popup->tooltip->object()).Height(), 100);
  KeyDown("Escape");
  run.app.run(1);
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(run.Popup(), "");
}

TEST(TutorialBoxes, FrameATabOnce) {
  // The full layout gives three tabs, frames the second and shifts the frame by 8. The others lack
  // a part, ask for no tabs, point past the last one or hold a word for a number, and they fall
  // back to a single tab.
  for (const auto& [layout, tabs] : std::vector<std::pair<const char*, size_t>>{
           {"3|1|120|8", 3}, {"3|1|120", 1}, {"0|0|120|8", 1}, {"3|7|120|8", 1}, {"3|one|120|8", 1}}) {
    SCOPED_TRACE(layout);
    Pointing run;
    // The layout is captured by a name of its own, since a structured binding can't be captured as
    // it is in each standard of C++.
    const auto open = [&run, layout = layout] {
      SV_Root::Instance()->LoadPopup("PopupTutorialMainMenu", MsgTransformPos{.ValueString = layout});
      run.app.run(1);
      return run.Popup() == "PopupTutorialMainMenu";
    };
    ASSERT_TRUE(open());
    // The cast isn't checked, so it relies on open() having found this very popup on top.
    const auto& box = *static_cast<PopupTutorialMainMenu*>(SV_Root::Instance()->top());
    EXPECT_EQ(box.ListPos.size(), tabs);
    // In a full layout the frame hangs under the chosen tab; in the fallback it stays beside the
    // one tab, under the same parent.
    EXPECT_EQ(box.PosTab->parent(), tabs == 3 ? box.ListPos[1].Get() : box.ListPos[0]->parent());
    EXPECT_EQ(box.PosTab->LocalPosition().x, tabs == 3 ? 8 : 0);
    ASSERT_TRUE(run.app.tap("Ok"));
    run.app.run(1);
    EXPECT_EQ(preferences().GetInt("PREF_CLICK_TUTORIAL_DAILYMIX_MAINMENU"), 1);
    // The click was stored, so the same request now opens nothing.
    EXPECT_FALSE(open());
  }
}

TEST(TutorialBoxes, TellOfFavouritesAndCloseFirst) {
  Pointing run;
  std::vector<std::string> calls;
  MessageBoxDataModel data(
      "", "", [&] { calls.emplace_back("yes"); }, "", [&] { calls.emplace_back("no"); });
  SV_Root::Instance()->LoadPopup("PopupTutorialResultScreen", data);
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("Ok"));
  // One press on Ok calls both, the closing one before the confirming one.
  EXPECT_THAT(calls, ElementsAre("no", "yes"));
  EXPECT_EQ(localSink().records({.name = "favorite_tutorial_show"}).size(), 2u);
  EXPECT_EQ(preferences().GetInt("PREF_PASS_TUTORIAL_DAILYMIX_RESULTSCREEN"), 1);
}
