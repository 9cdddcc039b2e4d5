#include "actions/home_questions.h"
#include "analytics/word_hunt_events.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "missions/open_mission_gift_box.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"

// The gift for a word. It is the player's as the chest opens, or as the popup closes before.
class WordHuntRewardPopup : public OpenMissionGiftBox {
 public:
  void OnSet(const Any& data) override {
    gift_ = Profile().GiftName();
    isGiven_.reset();
    OpenMissionGiftBox::OnSet(data);
  }
  void OnKeyBack() override { OnClose(); }
  void OnClose() override {
    if (!IsShown()) return;
    Take();
    OpenMissionGiftBox::OnClose();
    GoOn();
  }
  void OnAfterHide() override { Take(); }

 private:
  // Another word may be open by then, with a gift of its own.
  bool Take() {
    if (!isGiven_)
      isGiven_ = gift_ == Profile().GiftName() && WordHuntManager::Instance()->ClaimReward(Given());
    return *isGiven_;
  }
  // Another device may have opened it while it stood here.
  bool OnOpened() override {
    if (Take()) return true;
    OpenMissionGiftBox::OnClose();
    if (Profile().givenOnce.Has(gift_))
      Cantrels::SceneManager::Instance()->OpenPopup(
          Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                               .title = Localization::Get("325"),
                                                               .content = Localization::Get("ChestOpened")});
    return false;
  }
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

  std::string gift_;
  std::optional<bool> isGiven_;  // once it was to be; it may come back from below another popup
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
