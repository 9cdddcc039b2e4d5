#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "config/ads/ad_policy_config.h"
#include "config/remote/feature_record.h"
#include "config/remote/value_by_version.h"

enum class HapticType : int32_t;

// The larger blocks of GameConfigFirebase.

struct OrvGlobalConfig {
  OrvGlobalConfig();

  bool OnPermissionPopup = true;
  float waittingShowAds = 3;                // seconds
  float limit_time_show_ad_tutorial = 30;   // seconds
  float ContinueCloseBtnShowAfterTime = 2;  // seconds
  bool useSuperpowered_iOS = true;
  bool useFacebookLogin_iOS = true;
  bool turnOnGoogleFeature = false;
  int ab_unlock_endless_mode_win = -1;
  float beginDistanceBySecond_endless = 2500;
  float speed_ab_unlock_endless_mode_win = 1;
  bool turnOnPromotionSongList = false;
  bool enableMoreGameBtn = true;
  std::vector<int> ListAlbumIcon = {9, 10, 11, 12, 13, 14, 15, 16, 17};  // albums drawn as new
  bool enableFlowOpenGM = false;
  // Of the developer panel. Never set, it stays shut; set to nothing, it opens without one.
  std::optional<std::string> passwordGM;
  float timeoutLogin = 30;  // seconds
  std::string special_song_url;
  bool genre_4tabs = false;
  bool enable_genre_tab = false;
  int dailyquest_session = 0;
  std::vector<int> dailyquest_timeeachsession;
  bool enable_questsongs = false;
  // Events that the attribution service is told too.
  std::vector<std::string> lstEventSendToAF = {"ruby_from_video_rewarded_new_2", "ruby_receive_video_2_2",
                                               "EventBox_Claim", "Dailyreward_show"};
  std::vector<std::string> lstNewEventAFV2;
  FeatureRecord configSelectionThemeV2;

  // The set of lstEventSendToAF.
  const std::unordered_set<std::string>& hashAFEvent();
  void setDirty() { hashAFEvent_.clear(); }

 private:
  std::unordered_set<std::string> hashAFEvent_;
};

// The bonus tiles that come when a loop of a song ends.
struct EndLoopBonusConfig {
  bool enable = false;
  std::string bonus_type = "diamond";  // or "coin": what each tile that is hit brings
  int number = 0;                      // of tiles
};

struct DefaultConfig {
  DefaultConfig();

  std::string enable_haptic_tile = "None";
  HapticType hapticTileType;  // of that name
  EndLoopBonusConfig endLoopBonusConfig;
  ShowFullAdsUniqueSongConfig showFullAdsUniqueSongConfig;
  std::string online_pool_song_url;
  std::string new_online_song_url;
  BoolConfigByVersion useSuperpowered;
  BoolConfigByVersion useFacebookLogin;
  FeatureRecord promoteAlbumConfigList;  // a list
  AdsIntervalConfig adsIntervalConfig;
  FeatureRecord continue2ButtonConfig;
  FeatureRecord tileConfig;
  std::string APPSFLYER_DEV_KEY_ANDROID;
  std::string APPSFLYER_DEV_KEY_IOS;
  std::string APPSFLYER_APP_ID;
  std::string APPSFLYER_PACKAGE_NAME;
  float speedMoveText = -30;
  float timeDelayRunText = 2;
  bool ActiveMoreGame = true;
  FeatureRecord idfaConfig;
  FeatureRecord battleRankConfig;
  std::string access_key_ranking;
  float abDisplayOffsetAboveSongCard = 0;
  IntConfigByVersion analyticOptConfig;
  bool logFullAdsStuck = false;
  bool removeAllCurrency = false;
  int maxReportBR = 3;

  void ReadHapticType();  // an unknown name is logged, and gives none
};

// How bundles of the game's assets are fetched.
struct AssetBundleConfig {
  bool loadSongAndThemeInParallel = true;
  bool preloadDefaultTheme = true;
  bool preloadManifest = true;
  float manifestTimeout = 5;  // seconds
  bool delayLoadAlbumImage = true;
  bool lowerAlbumImagePriority = true;
};

struct ForceUpdateConfig {
  ForceUpdateConfig();

  bool isForceLogin = false;
  int64_t versionCodeForce = 0;
  bool canCloseLogin = true;
  bool canCloseForceUpdate = true;
  std::string exceptBundleId;  // an application that need not update
  int timesSongPlayedShowPopup = 3;

  // Where the newest version is to be had.
  static std::string linkUpdateGame();
};

struct LoadingIconConfig {
  std::string label, imageUrl;
};
struct LoadingScreenConfig {
  std::vector<LoadingIconConfig> icons;
};

// Players with that many diamonds get another offer to continue.
struct HighValueUserConfig {
  bool isActive = false;
  int minDiamond = 500;
};

struct RevivePackageConfig {
  std::string type;  // "song_fail", "song_ap"
  int song_fail_count = 2;
  int revive_count = 2;
  bool for_revive_user = false;
};
struct ReviveTutorialConfig {
  bool enable = true;
  int freeReviveAmount = 0;
};
struct RestartReviveConfig {
  bool enable = false;
  int revive_count_per_song_start = 0;
};

// When the player is asked to rate the game, in song starts.
struct RatingModel {
  int fist_show = 2;
  int re_open_after = 2;
};
