// Where home leads to gifts.

#include "actions/home_visit.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "missions/daily/achivement_in_home_item.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/notifications_manager.h"
#include "rewards/reward_songs.h"
#include "rewards/reward_tables.h"

namespace {

using PopupFlow = StackPopUpShowFlow;

// Once a day each.
bool WasShownToday(PopupFlow popup, bool notesIt) {
  const std::string key = "GIFT_SHOWN_" + std::string(EnumName(popup));
  // The number of the local day, so a popup may come again after midnight even if only minutes
  // have passed.
  const auto today = int(Time().LocalNow().ticks / kTicksPerDay);
  // Read before the note below, so the answer tells of earlier showings even when this call notes
  // today.
  const bool wasShown = preferences().GetInt(key) == today;
  if (notesIt) preferences().SetInt(key, today);
  return wasShown;
}

constexpr const char *kSpecialState = "SPECIAL_GIFT_START", *kSpecialLast = "SPECIAL_GIFT_CACHE";

// The second run with a visit after a song brings the first one; then a day passes between two.
bool IsSpecialGiftDue() {
  // The first call sets the flag, and while it stays set later calls end here, before they touch
  // the stored state.
  if (std::exchange(Cantrels::SceneManager::Instance()->checkedShowGift, true)) return false;
  Preferences& kept = preferences();
  const int64_t now = Time().LocalNow().ticks;
  const int state = kept.GetInt(kSpecialState, -1);
  const std::string last = kept.GetText(kSpecialLast);
  // The state was read before this write. A first call therefore stores 0 but still works with -1
  // and returns false; a later one that gets past the flag reads 0, and the gift is due.
  if (state < 0) kept.SetInt(kSpecialState, 0);
  // State 1 without a time starts the day now. The text read above is still empty, so this call
  // returns false.
  if (state == 1 && last.empty()) kept.SetText(kSpecialLast, std::to_string(now));
  return state == 0 ||
         (state == 1 && !last.empty() && IsDayOver(ParseInt(last).value_or(0), now, kTicksPerDay));
}
// Goes along with the popup as its note. State 1 ends the state 0 in which the gift is due at
// once, and the time stored with it starts the wait of a day.
void NoteSpecialGift() {
  preferences().SetInt(kSpecialState, 1);
  preferences().SetText(kSpecialLast, std::to_string(Time().LocalNow().ticks));
}

bool IsOfferedDoubleExperience() {
  const GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  return Profile().Level() >= config.levelShowDoubleExpMar1;
}
constexpr const char* kDoubleShown = "FIRST_ADS_REWARD_SHOWN";
bool IsDoubleExperienceNew() {
  return ConfigManager::Instance()->configsFrb->enableDoubleExpMar1 && IsOfferedDoubleExperience() &&
         preferences().GetInt(kDoubleShown) == 0;
}

bool IsDayWaiting() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // The reset comes first, for the claimed flag tested below is the one it leaves behind.
  // WasShownToday is only asked here; OpenDaysGift passes on the note that marks the day.
  player.ResetDailyRewardState();
  const auto days = ConfigManager::Instance()->config_daily_reward;
  return days && !days->isEmpty() && !player.GetUserDailyReward().claimed &&
         !WasShownToday(PopupFlow::DailyRewardPopUp, false);
}

// Whoever comes home for the first time, or from the very first song, sees it in peace.
bool HasJustBegun() {
  // The runs of all songs are added up. With a single run this is true on the way back from
  // ResultUI and false on a later visit from elsewhere; with none it is true either way.
  const bool isAfterSong = Cantrels::SceneManager::Instance()->BeforeScene() == Scenes::ResultUI;
  int runs = 0;
  for (const auto& [key, record] : Profile().PlayerSongs()) runs += record->playedCount;
  return runs < (isAfterSong ? 2 : 1);
}

bool OpenDaysGift() {
  // HasJustBegun is asked first, so the visit of a newcomer doesn't reach the daily reset in
  // IsDayWaiting.
  if (HasJustBegun() || !IsDayWaiting()) return false;
  // Who starts a song before it is there sees it later.
  const std::function<void()> note = [] { WasShownToday(PopupFlow::DailyRewardPopUp, true); };
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyRewardPopUp, note);
  return true;
}

// The other gifts come after a song. One of yesterday isn't offered any more.
void OfferDueGift() {
  Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
  constexpr PopupFlow kGifts[] = {PopupFlow::DailyQuestPopup, PopupFlow::FirstAdsReward,
                                  PopupFlow::DailyAdsOffer, PopupFlow::SpecialGift};
  // Done before the tests below, so even a visit that offers nothing drops waiting popups of these
  // four kinds. Others in the stack stay.
  std::erase_if(screens.listPopUpStack,
                [&kGifts](const auto& waiting) { return std::ranges::count(kGifts, waiting.flow) > 0; });
  if (HasJustBegun() || screens.BeforeScene() != Scenes::ResultUI) return;
  const auto offer = [&screens](PopupFlow popup, Scenes scene, Any data, std::function<void()> note) {
    screens.RegisterPopupFlowShow(scene, popup, std::move(data), std::move(note));
  };
  // The popup is captured by value, for the note may run after this function has returned.
  const auto onceToday = [](PopupFlow popup) { return [popup] { WasShownToday(popup, true); }; };
  // The first branch that holds wins, so one visit registers one gift at most. IsSpecialGiftDue
  // comes last because it changes the flag and the stored state as it answers: it must be asked
  // only when the others have nothing to offer.
  if (AchivementInHomeItem::IsThere() && !WasShownToday(PopupFlow::DailyQuestPopup, false)) {
    offer(PopupFlow::DailyQuestPopup, Scenes::DailyAchivement, {}, onceToday(PopupFlow::DailyQuestPopup));
  } else if (IsDoubleExperienceNew()) {
    // Noted by a lasting mark instead of a day, so once it is set this offer gives way to the
    // daily one below. That one opens the same scene, but passes true as its data.
    offer(PopupFlow::FirstAdsReward, Scenes::DoubleExpRewardPopUp, {},
          [] { preferences().SetInt(kDoubleShown, 1); });
  } else if (IsOfferedDoubleExperience() && !WasShownToday(PopupFlow::DailyAdsOffer, false)) {
    offer(PopupFlow::DailyAdsOffer, Scenes::DoubleExpRewardPopUp, true, onceToday(PopupFlow::DailyAdsOffer));
  } else if (IsSpecialGiftDue()) {
    offer(PopupFlow::SpecialGift, Scenes::GiftPopUp, {}, NoteSpecialGift);
  }
}

// The constant is there for its initializer, which adds the step as the program loads; the hooks
// themselves are set when the stage TypesDescribed is reached.
[[maybe_unused]] const bool offersGifts = AddStartStep(StartStage::TypesDescribed, [] {
  AtHome(Won::RewardSong, RewardSongPopup2::CheckShowRewardSongPopup);
  AtHome(Won::DaysGift, OpenDaysGift);
  BeforePopupFlow().Add(OfferDueGift);
});

}  // namespace

// Leads to the calendar of gifts and the level's gift.
class GiftButton : public Component {
 public:
  // No note is passed, unlike in OpenDaysGift, so this opening doesn't itself mark the popup as
  // shown today.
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
