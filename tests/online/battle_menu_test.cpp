// The battles' part of home's tab.

#include "actions/actions.h"
#include "config/remote/game_config_firebase.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "online/menu/mode_menu_controller.h"

namespace {

// Starts the game at home and makes the battles' tab available: both ranking experiments are on,
// and the addresses stay on this machine.
struct BattleMenu : testing::Test {
  // Members come before this body, so the settings change under a game that already runs. Home is
  // then set anew and gets half a second to follow.
  BattleMenu() {
    const auto& remote = ConfigManager::Instance()->configsFrb;
    remote->newBattleUrl = "ws://127.0.0.1:1";
    remote->newRankingUrl = "http://127.0.0.1:1/";
    remote->defaultConfig.battleRankConfig =
        FeatureRecord(Json::Parse(R"({"enable": {"configs": [{"version": 1, "value": true}]}})").value);
    PlayedRun::Enter("AB_BATTLE_RANKING_NEWUI");
    PlayedRun::Enter("AB_BATTLE_RANKING_PROMOTE", R"({"enableTutorial": true})");
    run.Home().OnSet({});  // as after a song
    run.app.run(0.5);
  }
  HomeRun run{4};
  void OpenTab() {
    ASSERT_TRUE(run.app.tap("Battle"));
    run.app.run(1);
  }
  static std::string Screen() {
    return std::string(GetName(Cantrels::SceneManager::Instance()->CurrentScene()));
  }
};

// The string only grows, so "noyes" also shows that each link reported once. An unknown path
// fails, yet the battles' tab is open afterwards.
TEST_F(BattleMenu, TakesALinkToTheRooms) {
  std::string went;
  const auto go = [&](const char* path) {
    run.Home().Navigate({.mergeScene = MergeSceneType::ONLINE,
                         .paths = {path},
                         .onSuccess = [&] { went += "yes"; },
                         .onFail = [&] { went += "no"; }});
    run.app.run(1.5);
  };
  go("NOWHERE");
  EXPECT_EQ(went, "no");
  EXPECT_EQ(run.OpenTab(), MergeSceneType::BATTLE_MODE);
  go("CUSTOM_MATCH");
  EXPECT_EQ(went, "noyes");
  EXPECT_EQ(Screen(), "RoomPlayer");
}

TEST_F(BattleMenu, LeavesHomesTabsAliveWhenItsTutorialIsLeft) {
  OpenTab();
  FindOfType<ModeMenuController>()->CheckShowMusicNoteGuideline();
  // Short enough that the tutorial is still on its way when "Songs" is tapped. The tap itself
  // succeeds, but the tab must not change under the tutorial.
  run.app.run(0.2);
  ASSERT_TRUE(run.app.tap("Songs"));
  run.app.run(0.5);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::BATTLE_MODE) << "the tutorial is opening";
  Orvane::ActionSystem::CloseTemplates();  // as every link does
  run.Home().Navigate({.mergeScene = MergeSceneType::ONLINE, .paths = {"CUSTOM_MATCH"}});
  run.app.run(1.5);
  EXPECT_EQ(Screen(), "RoomPlayer");
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  run.app.run(1.5);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());

  // The same tap as before now has to change the tab. It would fail if the abandoned tutorial
  // still held the tabs.
  ASSERT_TRUE(run.app.tap("Songs"));
  run.app.run(0.7);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
}

TEST_F(BattleMenu, TutorialLetsThroughWhatItShows) {
  OpenTab();
  FindOfType<ModeMenuController>()->CheckShowMusicNoteGuideline();
  run.app.run(5.5);  // its buttons are there, too
  ASSERT_EQ(SV_Root::Instance()->CurrentPopup(), "BattleRankingTutorial");
  // The popup lies over the tab, so a button it doesn't show can't be reached, while "Open" leads
  // on to the ranking.
  EXPECT_FALSE(run.app.tap("Friends"));
  ASSERT_TRUE(run.app.tap("Open"));
  run.app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  EXPECT_EQ(SV_Root::Instance()->CurrentScreen(), "RankingLeaderboardScreen");
  SV_Root::Instance()->OnKeyBack();
  run.app.run(0.5);
  FindOfType<ModeMenuController>()->CheckShowMusicNoteGuideline();
  run.app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup()) << "once in a life";
}

}  // namespace
