/*
 * A click opens the daily gift popup, and each time the button is enabled it has the notifications
 * manager check the daily and the level-up reward.
 */
#include "engine/data/describe.h"
#include "home/badges/notifications_manager.h"
#include "navigation/scene_manager.h"

// Leads to the calendar of gifts and the level's gift.
class GiftButton : public Component {
 public:
  void OnClick() { Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyRewardPopUp); }
  void OnEnabled() override {
    NotificationsManager& news = NotificationsManager::Instance();
    news.CheckNotifi(NotificationType::G2_dailyReward);
    news.CheckNotifi(NotificationType::G1_levelUpReward);
  }
};
DESCRIBE(GiftButton) {
  method("OnClick", &GiftButton::OnClick);
}
