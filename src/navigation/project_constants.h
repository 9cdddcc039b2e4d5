/*
 * Numbers the screens and popups and turns each number into the name by which the navigation finds
 * it. The names matter as much as the numbers: SceneManager hands GetName's text to its popup
 * stacks and uses it as the key for menu states, so renaming a value changes what is looked up.
 * The using lines at the end make Scenes and HoldsField global, while GetName(scene) is found
 * through the namespace of its argument.
 */
#pragma once

#include <cstdint>
#include <string>

namespace ProjectConstants {

// Every screen and popup of the game. The name of a value is that of its scene file or template.
enum class Scenes : int32_t {
  // Zero doubles as "no known screen": SceneManager answers with it while its trail is empty, and
  // a value-initialised Scenes is this one.
  IntroScene = 0,
  ScenesManager = 1,
  SSEmpty = 2,
  Loading = 3,
  ResultUI = 4,
  SplashScreen = 5,
  FeedbackPopup = 6,
  MessageBoxPopup = 7,
  ChooseLanguagePopUp = 8,
  LevelRanking = 9,
  MessageInviteFriends = 10,
  DailyLeaderBoard = 11,
  RateMessagePopup = 12,
  OnBoarding = 13,
  LoginMessagePopup = 14,
  DailyAchivement = 15,
  ConfirmPermission = 16,
  GotoPermissionSetting = 17,
  CrossPromotionPopup = 18,
  DefeatFriendPopup = 19,
  MessageBuyNewSongPopup = 20,
  SongPurchasedPopup = 21,
  MainMenu_OP3 = 22,
  OverloadHardDisk = 23,
  GiftPopUp = 24,
  MergeSceneUI_1 = 25,
  MergeSceneUI_3 = 26,
  MessageBoxPopupNew = 27,
  ThanksPopUp = 28,
  ShowImageShare = 29,
  JoinAndCreateRoomPopUp = 30,
  MessageOnlinePopup = 31,
  ModeMenu = 32,
  ProfileOnlinePopup = 33,
  RoomPlayer = 34,
  BoxEventCollecting = 35,
  OnboardingOnline = 36,
  ConflictDataPopUp = 37,
  DoubleExpRewardPopUp = 38,
  DailyRewardPopUp = 39,
  ContinuePopupABApr1 = 40,
  SurvayPopUp = 42,
  PopularPopup = 43,
  UnlockPopularPopup = 44,
  GamePlay = 45,
  GamePlayOnline = 46,
  PopularSongPopup = 47,
  AB_Intro4 = 49,
  Empty = 50,
  ShopPopup = 51,
  ProfilePopup = 52,
  MessagePopup = 53,
  OnlineSelectSongPopup = 54,
  PasswordPopup = 55,
  SurveyPaymentPopup = 58,
  UserProfilerPopup = 59,
  SpecialThankPopup = 60,
  Lobby = 61,
  BattleRankingPromotePopup = 62,
  RankingLeaderboardScreen = 63,
  NewConflictDataPopup = 64,
  WaitingAdsPopup = 65,
  BattleRankingRewardPopup = 67,
  BattleRankingSeasonAvatarPopup = 68,
  BattleRankingSeasonEndedPopup = 69,
  BattleRankingSeasonRulePopup = 70,
  BattleRankingTutorial = 71,
  MergeSceneUI_2 = 72,
  LeaderboardPopup = 74,
  InterstitialBreakPopup = 75,
  TournamentPopup = 76,
  TournamentRewardPopup = 77,
  TournamentInfoPopup = 78,
  QuestNoti = 79,
  QuestInfo = 80,
  OpenMissionGiftBox = 81,
  RewardTutorialSong = 82,
  NotificationsSettingPopup = 83,
  RewardSongPopup = 84,
  WordHuntInfoPopup = 85,
  WordHuntRewardPopup = 86,
  TutorialPopup = 87,
  RequireUpdatePopup = 88,
  SwitchModePopup = 89,
  KidModeProfilePopup = 90,
  RewardSongPopup2 = 91,
  KidModeSettingPopup = 92,
  ATTConsentPromptPopup = 93,
  PerfectAreaSettingPopup = 95,
  PerfectAreaOnboardingPopup = 96,
  SyncMusicPopup = 97,
  ApprovalProcessPopup = 98,
  RewardCosmeticShop = 99,
  UserProfilePopUp = 102,
  EditUserProfilePopUp = 103,
  EditAvatarPopUp = 104,
  LeaderboardSortSelectionPopup = 105,
  RewardSongPackPopup = 106,
  RequestSongPopup = 107,
  LevelUpVFXPopup = 108,
  RewardAdUIPopup = 109,
  ChallengePromotePopup = 110,
  WeeklyChallengeRewardPopup = 111,
  // The numbers have gaps, for example from 40 to 42, so this is the end of the range and not a
  // count. A loop up to it also meets numbers without a name.
  END = 112,
};

// The screens on which songs are played.
constexpr bool HoldsField(Scenes scene) {
  // SceneManager decides by this when to stop the music, clear popups and leave by way of the
  // menu, so another playing screen has to be added here.
  return scene == Scenes::GamePlay || scene == Scenes::GamePlayOnline;
}

// The value's own name; its digits for a value without one.
struct SceneNames {
  static std::string GetSceneName(Scenes scene);
};
inline std::string GetName(Scenes scene) {
  return SceneNames::GetSceneName(scene);
}

}  // namespace ProjectConstants

using ProjectConstants::HoldsField;
using ProjectConstants::Scenes;
