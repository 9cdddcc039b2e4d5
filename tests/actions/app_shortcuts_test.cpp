/*
 * Checks when a chosen app shortcut is reported, under which name, and whether an ad follows. The
 * fixture answers the questions that actions ask from progress_ and counts the ads instead of
 * showing them. Reach thus moves the start forward by hand, and ComeBackThrough plays a return
 * from the background.
 */
#include "actions/app_shortcuts_receiver.h"

#include "actions/action_questions.h"
#include "config/config_analytics.h"
#include "config/framework/game_config_manager.h"
#include "engine/app/test_app.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "services/app_shortcuts.h"

namespace {

class Shortcuts : public testing::Test {
 protected:
  Shortcuts() {
    Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->AppShortcuts.Read(
        Json::Object({{"_defaultIsEnabledValue", true}}));
    AskedByActions().startProgress.Anew() = [this] { return progress_; };
    AskedByActions().isGameLoaded.Anew() = [this] { return progress_ == 1; };
    AskedByActions().showShortcutAd.Anew() = [this] { ++ads_; };
    configAnalytics().SendEvent = [this](const std::string& event, const auto& parameters) {
      if (event == "click_quick_action") told_.push_back(parameters[0].second);
    };
  }
  void Start() { SceneObject::Make("Shortcuts").Add<AppShortcutsReceiver>(); }
  void Reach(float progress) {
    progress_ = progress;
    app_.step(3);
  }
  void ComeBackThrough(const std::string& id) {
    // The choice is made while the app is out of focus, so that gaining focus is what brings it to
    // light.
    SetFocused(false);
    appShortcuts().Choose(id);
    SetFocused(true);
  }

  TestApp app_;
  float progress_ = 0;
  int ads_ = 0;
  std::vector<std::string> told_;
};

using Told = std::vector<std::string>;

TEST_F(Shortcuts, AreToldDuringTheStartAndThankedForAfterIt) {
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  appShortcuts().Choose("daily_rewards");
  Start();
  // Nothing is told at 0.3, the report is out at 0.5, and the ad waits for 1, when the game counts
  // as loaded.
  Reach(0.3f);
  EXPECT_EQ(told_, Told());
  Reach(0.5f);
  EXPECT_EQ(told_, Told{"daily_rewards"});
  EXPECT_EQ(ads_, 0);
  Reach(1);
  EXPECT_EQ(ads_, 1);
  EXPECT_EQ(Cantrels::SceneManager::Instance()->SceneLocation(), SceneLocationForAnalytics::app_shortcuts);

  SetFocused(false);
  SetFocused(true);  // without one
  EXPECT_EQ(ads_, 1);
  ComeBackThrough("fake_uninstall");
  // The list grows over the whole test, and the reported name can differ from the shortcut's id.
  EXPECT_EQ(told_, (Told{"daily_rewards", "uninstall"}));
  EXPECT_EQ(ads_, 2);
}

TEST_F(Shortcuts, BringNoAdToANewPlayer) {
  Start();
  // The tutorial hasn't been marked as done here, unlike in the test above.
  Reach(1);
  ComeBackThrough("get_free_songs");
  EXPECT_EQ(told_, Told{"claim_free_songs"});
  EXPECT_EQ(ads_, 0);
  ComeBackThrough("juggle");
  EXPECT_EQ(app_.logged("Unknown shortcuts: juggle"), 1);
}

}  // namespace
