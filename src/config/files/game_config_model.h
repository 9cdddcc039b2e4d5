#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/ads/native_ad_config.h"
#include "config/files/link_config.h"
#include "engine/data/json.h"
#include "engine/files/settings.h"

// A row of `dataCoinAbtest`.
struct ConfigCoinData {
  std::string linkSongData, linkLevelConfig, linkQuestConfig, eventName;
  int videoAdsRewardLife = 0;
};

// The values that the build ships with: what the game does when its configuration file says nothing. A new
// one is a line here and a line in the description.
struct GameConfigModel {
  GameConfigModel();

  static std::string DEFAULT_SONG_URL() { return CdnFile("ConfigGenenal/Cantrel_SongData_2019_Jan2.txt"); }
  static std::string DEFAULT_KID_SONG_URL() { return CdnFile("ConfigGenenal/kid_songdata.txt"); }
  static std::string DEFAULT_LEVEL_URL() { return CdnFile("ConfigGenenal/Cantrel_level_2018_Mar1.txt"); }
  static std::string DEFAULT_SONG_PACK_URL() {
    return CdnFile("ConfigGenenal/Cantrel_Songpack_2019_Apr1.csv");
  }
  static std::string DEFAULT_SONG_PACK_KID_URL() { return CdnFile("ConfigGenenal/kid_songpack.txt"); }
  static std::string DEFAULT_ARTIST_DICOVERY_URL() {
    return CdnFile("ConfigGenenal/Discovery_mapping_artist.txt");
  }
  static std::string DEFAULT_TUTORIAL_SONG_URL() {
    return CdnFile("ConfigGenenal/Cantrel_SongData_Tutorial.txt");
  }
  static std::string DEFAULT_PLAYLIST_ICON_URL() {
    return CdnFile("ConfigGenenal/Cantrel_Playlist_Icon.txt");
  }
  // The service that tells the player's country.
  static std::string CHECK_GEO_IP_URL() { return engine::Setting("CHECK_GEO_IP_URL"); }
  // The languages to choose from: each a name, "#" and the address of its flag.
  static std::vector<std::string> AllLanguages();

  bool usingFirebaseConfig = false;
  bool usesnowingame = false;
  std::vector<std::string> localizeConfigSong;
  std::vector<int> listPercenABTestBtnPlayHome = {50, 50};
  bool cacheimgcross = true;
  int rubyLessThanToshowOffser = 50;
  bool USING_CODE_ONOFF_MULTI_TOUCH = true;
  bool IS_SERVER_TIME = true;
  bool IS_QUEST_LOGIN = false;
  bool AlwayshowFullAds = false;
  std::string unityAndroidID = engine::Setting("unityAndroidID");
  std::string unityIOSID = engine::Setting("unityIOSID");
  std::vector<std::string> nativead_android = std::vector<std::string>(3, "YOUR_PLACEMENT_ID");
  int videoAdsRewardRuby = 5;
  int videoAdsRewardRubyLimitTime = 50;
  int videoAdsRewardLife = 5;
  std::vector<ConfigCoinData> dataCoinAbtest;
  std::vector<int> listlimitTouchFalseUp = {5, 3, 1, 0};
  std::vector<int> listlimitTouchFalseDown = {6, 3, 2, 0};
  std::vector<int> listDistanSyncConfig = {100, 150, 220, 300};
  std::vector<int> listlimitTouchFalseUp1 = {6, 4, 3, 2};
  std::vector<int> listlimitTouchFalseDown1 = {6, 4, 3, 2};
  std::vector<int> listDistanSyncConfig1 = {150, 220, 300, 400};
  std::vector<int> listlimitTouchFalseUp2 = {6, 5, 4, 3};
  std::vector<int> listlimitTouchFalseDown2 = {6, 5, 4, 3};
  std::vector<int> listDistanSyncConfig2 = {150, 220, 300, 400};
  int levelShowOnboarding = 4;
  bool enableSwichPlayBtnHome = true;
  std::vector<int> listPercenABTestOnBoardingSonglist = {50, 50};
  std::vector<int> listPercenABTestConfigSong2;
  std::vector<float> listPercenABTestVideoOnboarding = {0, 50, 50};
  std::vector<std::string> listConfigSong2;
  bool useBackupGamePlay = false;
  std::vector<float> listVolumeOP2 = {0.75f, 1, 1, 0.75f, 0.625f, 0.5f, 0.25f, 0};
  std::vector<int> listABSmooth = {82, 6, 6, 6};
  std::vector<int> abTestPercent_Aug2Themes = {80, 5, 5, 5, 5};
  int defaultThemes = -1;
  int percentDiscount = 50;
  bool enableTapStream = true;
  std::string tapStreamAccountName = engine::Setting("tapStreamAccountName");
  std::string tapStreamSDKSecret = engine::Setting("tapStreamSDKSecret");
  int freeStorageForContinue = 500;
  int MAXFPS = 60;
  float REFRESH_SYNC_SAVE_DATA_TIME = 30;
  float COFF_UPDATE_TIME_SERVER = 60;
  int64_t TIME_DISCONNECT_ALLOW = 1800;
  float TIME_SYNC_LIMIT = 0.1f;
  std::string FILE_LOCAL_CONFIG_SONGDATA = "SongData";
  std::string FILE_LOCAL_CONFIG_LEVEL = "configlevel";
  std::string FILE_LOCAL_CONFIG_QUEST = "configQuest";
  std::string FILE_LOCAL_CONFIG_LEVEL_REWARD = "configLevelReward";
  std::string FILE_LOCAL_CONFIG_DAILY_REWARD = "configDailyReward";
  std::string ConfigSongData_Link;
  std::string ConfigSongData_Link2;
  std::string ConfigSurvey_Link;
  std::string ConfigUserLevel_Link;
  std::string ConfigQuest_Link;
  std::string ConfigLevelReward_Link = CdnFile("ConfigGenenal/Cantrel_level_reward_mar3.txt");
  std::string ConfigDailyReward_Link = CdnFile("ConfigGenenal/Cantrel_DailyReward.txt");
  std::string configSongPack_url = CdnFile("ConfigGenenal/Cantrel_Songpack_2018_May2.csv");
  std::string localizationURL;
  NativeAdConfig crosspromotion;
  std::vector<std::string> localizeConfig = AllLanguages();
  float TIME_SMOOTH_BEGIN = 0.15f;
  float TIME_SMOOTH_END = 0.15f;
  float AUDIO_DELAY_MIDI = 0.1f;
  float AUDIO_DELAY_PLAY = 0.1f;
  float TIME_DELAY_INTERRUPT = 0.5f;
  float DELAY_TIME_FOR_SYNC = 0.1f;
  float ANDROID_ADD_DISTANCE = 0;
  bool PERPECT_MODE = true;
  bool PERPECT_LINE = true;
  float PERPECT_LOCATION = -600;
  float PERPECT_LOCATION_Y_SPRITE = 120;
  float TIME_MAXIMUM_SKIP_NOTE = 0.01f;
  float DISTANCE_PERFECT = 250;
  float DISTANCE_GOOD = 450;
  float DISTANCE_WITH_NOTE = 400;
  int SCORE_PERFECT = 5;
  int SCORE_GREAT = 3;
  int SCORE_GOOD = 2;
  int SCORE_BAD = 1;
  float NOTE_CENTER = 240;
  std::string KEY_AUDIO_LATENCY = "Audio_Latencyv3.90";
  float DEFAULT_AUDIO_LATENCY = 0;
  float FACTOR_PERFECT = 0.3f;
  float FACTOR_GREAT = 0.5f;
  float FACTOR_GOOD = 0.75f;
  std::string ConfigArtistDiscoveryURL = CdnFile("ConfigGenenal/Discovery_mapping_artist.txt");
  std::string kidModeAvatarConfigs = CdnFile("ConfigGenenal/Avt_Kid%20Mode_map.txt");
  bool ENABLE_LOG_ANALYTICS = true;
  bool ENABLE_APPFLYER = true;
  bool ENABLE_FACEBOOK = false;
  bool ENABLE_CHARTBOOST = true;
  bool ENABLE_OFFERWALL = true;
  bool ENABLE_LOCALPUSH = true;
  bool ENABLE_ORVANALYTIC = false;
  bool ENABLE_REMOVE_OLDSONGS = false;
  int lastNoteTutorial = 8;
  int step2NoteTutorial = 4;
  bool IS_USE_GM = true;
  int sessionTime = 30;
  int REWARD_FIRST_TIME_LOGIN = 10;
  std::vector<int> lives_exchange_values;
  std::vector<int> lives_exchange_prices;
  std::vector<int> lives_exchange_values_coin;
  std::vector<int> coins_exchange_values = {100, 1100, 15000};
  int startingPriceToContinue = 5;
  bool enableTips = false;
  std::vector<std::string> tipsKey;
  std::vector<float> valueContinue = {0.8f, 0.8f, 0.8f, 0.8f};
  float overlapValue = 0.2f;
  int abTestChangePitchGameplay = -1;
  int abTestChangePitchGameplayPercent = 100;
  int limmitReportQuestInOneSession = 1;
  bool IS_CHECK_HARDDISK = true;
  int scoreRangeForShowFriend = 10;
  int tilesRangeForShowNextFriend = 5;
  int defaultAbFriendInGame = -1;
  int minScoreForShow = 100;
  int percentShop = -1;
  float timeOutLoading = 30;
  float throwTimeOnline = 40;
  std::vector<int> gachaKeyQuality = {1, 3, 8, 15};
  std::vector<float> cacheBoundDifficulty;
  int fanpageClick = 1;
  bool isShowProgressScoreInGame = true;
  bool isEnableMakingOnline = true;
  bool onAutoModeOnline = true;
  bool isShowElo = true;
  int levelShowOnboardingOnline = 9;
  float timeoutFirebaseConfig = 3;
  bool getFrebase = true;
  LinkConfig songDataConfigs = LinkConfig(DEFAULT_SONG_URL());
  LinkConfig songKidDataConfigs = LinkConfig(DEFAULT_KID_SONG_URL());
  LinkConfig levelDataConfigs = LinkConfig(DEFAULT_LEVEL_URL());
  LinkConfig songPackDataConfigs = LinkConfig(DEFAULT_SONG_PACK_URL());
  LinkConfig songPackKidConfigs = LinkConfig(DEFAULT_SONG_PACK_KID_URL());
  LinkConfig artistDiscoveryConfigs = LinkConfig(DEFAULT_ARTIST_DICOVERY_URL());
  LinkConfig tutorialConfigs = LinkConfig(DEFAULT_TUTORIAL_SONG_URL());
};
