// Where home leads to gifts.

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "missions/daily/achivement_in_home_item.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/notifications_manager.h"
#include "rewards/reward_songs.h"
#include "rewards/reward_tables.h"

namespace {

constexpr double kAfterComingHome = 1;  // seconds

using PopupFlow = StackPopUpShowFlow;

// Once a day each.
bool WasShownToday(PopupFlow popup, bool notesIt) {
  const std::string key = "GIFT_SHOWN_" + std::string(EnumName(popup));
  const auto today = int(Time().LocalNow().ticks / kTicksPerDay);
  const bool wasShown = preferences().GetInt(key) == today;
  if (notesIt) preferences().SetInt(key, today);
  return wasShown;
}

// The second visit after a song brings the first one; then a day passes between two.
bool IsSpecialGiftDue() {
  constexpr const char *kState = "SPECIAL_GIFT_START", *kLast = "SPECIAL_GIFT_CACHE";
  if (std::exchange(Cantrels::SceneManager::Instance()->checkedShowGift, true)) return false;
  Preferences& kept = preferences();
  const int64_t now = Time().LocalNow().ticks;
  const int state = kept.GetInt(kState, -1);
  const std::string last = kept.GetText(kLast);
  const bool isDue = state == 0 || (state == 1 && !last.empty() && IsDayOver(ParseInt(last).value_or(0), now, kTicksPerDay));
  kept.SetInt(kState, state < 0 ? 0 : 1);
  if (isDue || (state == 1 && last.empty())) kept.SetText(kLast, std::to_string(now));
  return isDue;
}

bool IsOfferedDoubleExperience() {
  const GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  return PlayerDataService::Instance()->GetPlayerData().Level() >= config.levelShowDoubleExpMar1;
}
bool IsDoubleExperienceNew() {
  constexpr const char* kShown = "FIRST_ADS_REWARD_SHOWN";
  if (!ConfigManager::Instance()->configsFrb->enableDoubleExpMar1 || !IsOfferedDoubleExperience() ||
      preferences().GetInt(kShown) != 0)
    return false;
  preferences().SetInt(kShown, 1);
  return true;
}

bool IsDayWaiting() {
  PlayerDataService& player = *PlayerDataService::Instance();
  player.ResetDailyRewardState();
  const auto days = ConfigManager::Instance()->config_daily_reward;
  return days && !days->isEmpty() && !player.GetUserDailyReward().claimed &&
         !WasShownToday(PopupFlow::DailyRewardPopUp, false);
}

// Today's quests greet the player on the first visit.
bool AreQuestsNew() {
  return AchivementInHomeItem::IsThere() && !WasShownToday(PopupFlow::DailyQuestPopup, false);
}

// Whoever comes home for the first time, or from the very first song, sees it in peace.
bool HasJustBegun(bool isAfterSong) {
  int runs = 0;
  for (const auto& [key, record] : PlayerDataService::Instance()->GetPlayerData().PlayerSongs())
    runs += record->playedCount;
  return runs < (isAfterSong ? 2 : 1);
}

// At most one, and none over another or over a hint that is on its way.
void OfferOneGift() {
  Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
  if (ABTestManager::Instance()->IsInKidMode() || screens.HasPopup() || SV_Root::Instance()->LoadingPopup() ||
      OnboardingManager::Instance()->IsTaskRunning() || RewardSongPopup2::CheckShowRewardSongPopup())
    return;
  const auto offer = [&](PopupFlow popup, Scenes scene, Any data = {}) {
    WasShownToday(popup, true);
    screens.RegisterPopupFlowShow(scene, popup, std::move(data));
  };
  if (screens.listPopUpStack.empty()) {
    if (AreQuestsNew()) {
      offer(PopupFlow::DailyQuestPopup, Scenes::DailyAchivement);
    } else if (IsDayWaiting()) {
      offer(PopupFlow::DailyRewardPopUp, Scenes::DailyRewardPopUp, true);
    } else if (IsDoubleExperienceNew()) {
      offer(PopupFlow::FirstAdsReward, Scenes::DoubleExpRewardPopUp);
    } else if (IsOfferedDoubleExperience() && !WasShownToday(PopupFlow::DailyAdsOffer, false)) {
      offer(PopupFlow::DailyAdsOffer, Scenes::DoubleExpRewardPopUp, true);
    } else if (IsSpecialGiftDue()) {
      offer(PopupFlow::SpecialGift, Scenes::GiftPopUp);
    }
  }
  screens.ShowPopUpWithFlow();
}

}  // namespace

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

// Lets one popup come by itself after a song, and on the first visit of a day that of the quests or the day's gift.
class GiftOffers : public Component {
 public:
  void OnEnabled() override {
    StartRoutine(Visit(Cantrels::SceneManager::Instance()->BeforeScene() == Scenes::ResultUI));
  }

 private:
  Routine Visit(bool isAfterSong) {
    co_await Seconds(kAfterComingHome);
    if (Cantrels::SceneManager::Instance()->CurrentScene() != Scenes::MergeSceneUI_3) co_return;
    if (AreQuestsNew() || (!HasJustBegun(isAfterSong) && (isAfterSong || IsDayWaiting()))) OfferOneGift();
  }
};
DESCRIBE(GiftOffers) {}
