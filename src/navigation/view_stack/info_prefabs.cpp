/*
 * Builds the table that says which members of Scenes are templates of the view stack, and under
 * which name. The table is made on the first call and shared by reference from then on. Its names
 * come from GetName, so these and the template names have to agree. SV_Root doesn't look here when
 * it loads: it joins InfoPrefabs::path and the name it was given, so a name such as ShopPopup
 * leads to templates/StateView/Popups/ShopPopup.
 */
#include "navigation/view_stack/info_prefabs.h"

namespace quillet::sv2 {

// The reference stays valid until the program ends, and the map can't be changed through it. Since
// operator[] needs a map that can change, look a scene up with find or contains; a scene that
// isn't in the list has no entry, not an empty name.
const std::map<Scenes, std::string>& InfoPrefabs::ScenesMapper() {
  // A local static is set up once, even when several threads make the first call together, and
  // later calls skip the lambda.
  static const std::map<Scenes, std::string> templates = [] {
    using enum Scenes;
    std::map<Scenes, std::string> named;
    // A new popup needs its member of Scenes added here. The order of the list doesn't matter, as
    // the map sorts by the enumerators' values, and a scene listed twice would only be given the
    // same name again.
    for (const Scenes scene : {Loading,
                               FeedbackPopup,
                               MessageBoxPopup,
                               ChooseLanguagePopUp,
                               DailyLeaderBoard,
                               RateMessagePopup,
                               LoginMessagePopup,
                               DailyAchivement,
                               CrossPromotionPopup,
                               GiftPopUp,
                               MessageBoxPopupNew,
                               MessageOnlinePopup,
                               ProfileOnlinePopup,
                               BoxEventCollecting,
                               DailyRewardPopUp,
                               DoubleExpRewardPopUp,
                               ShopPopup,
                               ProfilePopup,
                               MessagePopup,
                               UnlockPopularPopup,
                               OnlineSelectSongPopup,
                               PasswordPopup,
                               SurveyPaymentPopup,
                               UserProfilerPopup,
                               SpecialThankPopup,
                               BattleRankingPromotePopup,
                               RankingLeaderboardScreen,
                               NewConflictDataPopup,
                               WaitingAdsPopup,
                               BattleRankingRewardPopup,
                               BattleRankingSeasonAvatarPopup,
                               BattleRankingSeasonEndedPopup,
                               BattleRankingSeasonRulePopup,
                               BattleRankingTutorial,
                               MergeSceneUI_2,
                               LeaderboardPopup,
                               InterstitialBreakPopup,
                               TournamentPopup,
                               TournamentRewardPopup,
                               TournamentInfoPopup,
                               QuestNoti,
                               QuestInfo,
                               OpenMissionGiftBox,
                               RewardTutorialSong,
                               NotificationsSettingPopup,
                               RewardSongPopup,
                               WordHuntInfoPopup,
                               WordHuntRewardPopup,
                               TutorialPopup,
                               RequireUpdatePopup,
                               SwitchModePopup,
                               KidModeProfilePopup,
                               RewardSongPopup2,
                               KidModeSettingPopup,
                               ATTConsentPromptPopup,
                               PerfectAreaSettingPopup,
                               PerfectAreaOnboardingPopup,
                               SyncMusicPopup,
                               ApprovalProcessPopup,
                               RewardCosmeticShop,
                               UserProfilePopUp,
                               EditUserProfilePopUp,
                               EditAvatarPopUp,
                               LeaderboardSortSelectionPopup,
                               RequestSongPopup,
                               LevelUpVFXPopup,
                               RewardAdUIPopup,
                               ChallengePromotePopup,
                               WeeklyChallengeRewardPopup})
      named[scene] = GetName(scene);
    return named;
  }();
  return templates;
}

}  // namespace quillet::sv2
