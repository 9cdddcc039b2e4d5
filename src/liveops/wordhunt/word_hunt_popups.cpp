#include "actions/home_questions.h"
#include "analytics/word_hunt_events.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "missions/open_mission_gift_box.h"

// The gift for a word. It is the player's as the chest opens, or as the popup closes before.
class WordHuntRewardPopup : public OpenMissionGiftBox {
 public:
  void OnKeyBack() override { OnClose(); }
  void OnClose() override {
    if (!IsShown()) return;
    OnOpened();
    OpenMissionGiftBox::OnClose();
    GoOn();
  }
  void OnAfterHide() override { OnOpened(); }

 private:
  void OnOpened() override { WordHuntManager::Instance()->ClaimReward(Given()); }
  // The songs of the gift; else, once, the question whether the player wants to hear of words.
  static void GoOn() {
    constexpr const char* kAsked = "SETTING_WORDHUNT";
    if (WordHuntManager::Instance()->AreSongsWaiting()) {
      WordHuntManager::Instance()->OpenGift(WordHuntManager::RewardPopupLocation::trigger);
    } else if (preferences().GetInt(kAsked) == 0) {
      preferences().SetInt(kAsked, 1);
      NotificationsSettingHandler::Instance()->CheckShowNotificationsSettingPopup();
    }
  }
};
DESCRIBE(WordHuntRewardPopup) {
  base<OpenMissionGiftBox>();
}

// Says what the hunt is.
class WordHuntInfoPopup : public SVView {
 public:
  void OnAfterShow() override {
    SVView::OnAfterShow();
    WordHuntEventTracking::LogWordHuntInfoShown();
  }
};
DESCRIBE(WordHuntInfoPopup) {
  base<SVView>();
}
