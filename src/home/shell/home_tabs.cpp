/*
 * Answers whether a tab, or the whole bar, is there for the player, from who is playing, the
 * tests, the settings and the questions that features answer. Nothing is kept here, so each call
 * asks anew. BattleTab puts to its two halves the same questions that IsTabThere puts for
 * BATTLE_MODE, so the tab isn't offered when both would be empty.
 */
#include "home/shell/home_tabs.h"

#include "actions/home_questions.h"
#include "config/abtest/ab_test_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "missions/quest_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

bool IsTabThere(MergeSceneType tab) {
  ABTestManager& tests = *ABTestManager::Instance();
  const HomeQuestions& asked = AskedByHome();
  // Stands before the test of who plays, so these two tabs stay when IsGrownUp is false; the
  // others need it to be true.
  if (tab == MergeSceneType::HOME || tab == MergeSceneType::DISCOVERY) return true;
  if (!whoPlays().IsGrownUp()) return false;
  switch (tab) {
    case MergeSceneType::PROFILE: return true;
    case MergeSceneType::LEADERBOARD: return asked.hasBoards();
    case MergeSceneType::BATTLE_MODE:
      return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->BattleMode.IsEnabled() &&
             (asked.hasChallengeCard() || asked.hasBattleMenu());
    case MergeSceneType::QUEST: return QuestManager::IsUsed() || tests.ABTestWordHunt().enabled;
    case MergeSceneType::COSMETIC_SHOP: return tests.EnableCosmeticShop();
    // Values without a case, such as ONLINE, count as not there.
    default: return false;
  }
}

bool IsTabBarThere() {
  return whoPlays().IsGrownUp() && !PlayerDataService::Instance()->IsHideBottomBar();
}

// The tab of all that is played against others.
class BattleTab : public Component {
 public:
  Ref<SceneObject> challenge, menu;  // each filled by its feature

  void OnEnabled() override {
    // Asked as the tab is enabled; an answer that changes later shows the next time.
    challenge->SetActive(AskedByHome().hasChallengeCard());
    menu->SetActive(AskedByHome().hasBattleMenu());
  }
};
DESCRIBE(BattleTab) {
  field("challenge", &BattleTab::challenge).Required();
  field("menu", &BattleTab::menu).Required();
}
