// The menu over the screens: its bars, its light under the finger, and the way from a song to the next
// screen.

#include "config/remote/game_config_firebase.h"
#include "engine/time/clock.h"
#include "home/home_run.h"
#include "home/menu/menu_scene_ugui.h"
#include "home/menu/menu_tap_controller.h"

namespace {

// Null until the menu exists, which lets the function itself serve as the condition for runUntil.
// The tests that use the result unchecked rely on the menu being there.
MenuSceneUGUI* MenuLayer() {
  const auto found = FindAllOfType<MenuSceneUGUI>();
  return found.empty() ? nullptr : found.front();
}

struct MenuRun : PlayedRun {
  MenuRun() {
    Cantrels::SceneManager::Instance()->LoadMenuFirst({});
    app.runUntil(MenuLayer);
    app.run(0.2);
  }
  // How far the bars are out of view.
  static float Top() { return RectOf(MenuLayer()->menuAnimator->top->object()).position.y; }
  // The sign is turned so that both numbers grow as a bar leaves: the bottom bar at y = -250 gives
  // 250, and a bar in its place gives 0.
  static float Bottom() { return -RectOf(MenuLayer()->menuAnimator->bot->object()).position.y; }
};

}  // namespace

TEST(MenuLayer, SlidesItsBarsWhereEachScreenWantsThem) {
  MenuRun run;
  MenuSceneUGUI& menu = *MenuLayer();
  EXPECT_GT(run.Top(), 200);
  EXPECT_GT(run.Bottom(), 200);

  menu.SetMenuState(MainMenuState::ShowTopBar);
  const float out = run.Top();
  // The bar waits a little before it moves: still in its old place after 0.08 seconds, on its way
  // after 0.28.
  run.app.run(0.08);
  EXPECT_EQ(run.Top(), out);
  run.app.run(0.2);
  EXPECT_LT(run.Top(), out);
  EXPECT_GT(run.Top(), 1);
  menu.SetMenuState(MainMenuState::ShowTopBar);  // doesn't begin anew
  // Now 0.63 seconds have passed since the first call, and the bar must be in place in spite of
  // the second one.
  run.app.run(0.35);
  EXPECT_NEAR(run.Top(), 0, 0.01);
  EXPECT_GT(run.Bottom(), 200);

  menu.SetMenuState(MainMenuState::ShowAll);
  run.app.run(0.7);
  EXPECT_NEAR(run.Bottom(), 0, 0.01);
  menu.SetMenuState(MainMenuState::HideTopBar);
  run.app.run(0.7);
  EXPECT_GT(run.Top(), 200);
  EXPECT_NEAR(run.Bottom(), 0, 0.01);
  menu.SetMenuState(MainMenuState::HideAll);
  run.app.run(0.7);
  EXPECT_GT(run.Bottom(), 200);
}

TEST(MenuLayer, ShowsWhatThePlayerHasNow) {
  MenuRun run;
  PlayerDataService::Instance()->AddRuby(3);
  PlayerDataService::Instance()->AddCoin(40);
  // The two labels are read as one text, "3" and "40" giving "340", which holds only for a player
  // who began with nothing.
  EXPECT_EQ(MenuLayer()->lbDiamond->Text() + MenuLayer()->lbCoin->Text(), "340");
}

TEST(MenuLayer, OpensTheNextScreenAfterItsFirstFrame) {
  HomeRun run(5);
  ConfigManager::Instance()->configsFrb->TIME_WAIT_LOAD_MENU = 0;
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  int opened = 0, ready = 0;
  ASSERT_TRUE(run.app.runUntil([&] {
    if (!run.IsShown("MergeSceneUI_3")) return false;
    ++opened;
    // The condition ends the wait the first time it holds, so opened becomes 1 and ready becomes 1
    // only if the menu was ready in that very frame.
    ready += MenuLayer() && MenuLayer()->readyStart;
    return true;
  }));
  EXPECT_EQ(opened, ready);
  run.app.run(1);
  EXPECT_GT(MenuRun::Top(), 200);  // home has a bar of its own
}

TEST(MenuLayer, AnswersTouchesWithLightsThatComeBack) {
  MenuRun run;
  const Orvane::MenuTapController& taps = *MenuLayer()->object().GetInChildren<Orvane::MenuTapController>();
  const auto tapFor = [&](int times) {
    for (int i = 0; i < times; ++i) {
      run.app.tap(Vec2{300, 600});
      run.app.run(0.05);
    }
    return taps.object().children().size();
  };
  // The lights are children of the tap controller. The first 25 taps make more than ten, and 60
  // further taps must add none, so lights that have faded are used again.
  const size_t made = tapFor(25);
  EXPECT_GT(made, 10u);
  EXPECT_EQ(tapFor(60), made);
}

TEST(MenuLayer, LetsOneOfTwoHurriedTapsThrough) {
  MenuRun run;
  TimerSwichBtnMenu& timer = *MenuLayer()->btnSocialConl->myTimer;
  // StartTimer both asks and starts: true lets the tap through, and false means an earlier tap is
  // still too recent. Two frames are too short a pause, another 0.3 seconds is enough.
  EXPECT_TRUE(timer.StartTimer());
  run.app.step(2);
  EXPECT_FALSE(timer.StartTimer());
  run.app.run(0.3);
  EXPECT_TRUE(timer.StartTimer());
}
