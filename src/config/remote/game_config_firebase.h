#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/abtest/ab_test_model.h"
#include "config/abtest/kvb_config.h"
#include "config/ads/ad_policy_config.h"
#include "config/ads/mediation_config.h"
#include "config/holder/small_records.h"
#include "config/remote/config_blocks.h"
#include "config/remote/feature_record.h"
#include "config/remote/new_gameplay_config.h"
#include "config/remote/tutorial_flow_config.h"
#include "engine/data/json.h"
#include "engine/files/settings.h"

// The full-screen advertisement between two songs: as it always was, or with an announcement.
enum class FSCommercialBreakType : int32_t { OLD = 0, NEW = 1 };

// What can be changed from afar: ConfigManager::Instance()->configsFrb->maxContinuePerGame. A member is a key
// of the document, what stands here holds where no document says otherwise. A new key is a line here and a
// line in the description. What belongs to one feature is a FeatureRecord; what nobody reads is kept as JSON.
struct GameConfigFirebase {
  GameConfigFirebase();

  // The record of a document. Numbers and truth values may come as text.
  static std::shared_ptr<GameConfigFirebase> Read(engine::Json document);

  FeatureRecord decadeTutorial;  // may be absent
  int artistLimit = 500;
  std::vector<std::string> songLabelConfig;  // label:colour
  std::string qrd_playlist_map;              // JSON
  std::string genre_kvb;                     // JSON
  std::string demographic_data;              // JSON
  std::shared_ptr<KVBConfig> KvbConfig;      // may be absent
  std::string sotd_config;                   // JSON
  FeatureRecord ObserveConfig;               // may be absent
  engine::Json eventBlacklist2;
  engine::Json sqliteDBCleanConfig;
  std::vector<std::string> INGAME_POPUP;
  std::vector<std::string> INGAME_POPUP_Test;
  std::vector<std::string> LOCAL_NOTI;
  std::vector<std::string> LOCAL_NOTI_Test;
  bool showXmasSnow2 = false;
  bool showXmasHat2 = false;
  bool showXmasIntro = false;
  std::string surveyConditions;  // JSON
  std::vector<std::string> remoteLogviewerWhiteList;
  std::string missionTemplate1;  // JSON
  std::string missionTemplate2;  // JSON
  std::string rewardTemplate;    // JSON
  bool IconPlayAdsWithoutAdsLabel = false;
  FeatureRecord TutorialFlow;
  std::string tutorialSongList;  // JSON; see TutSongList
  bool isStartSongCard = false;
  bool useEventGateway = false;
  bool showSongRewardInBattleResult = false;
  std::vector<std::string> introSongIds;
  std::string tournamentUrl = engine::Setting("tournamentUrl");
  int maxMultiplier = 0;
  std::string newGameplayConfig;  // JSON; see MusicalizationConfig
  engine::Json kidmode_survey;
  std::string longNoteHaptic;  // JSON; see GetLongNoteHapticSetting
  engine::Json volumeSfx;
  engine::Json analyticOption;
  engine::Json ignoreQRDSongList;
  std::string checkversion_config;  // the name of the document
  bool onlineChallenge = true;
  std::vector<std::string> adsVideoQueue = {"ironsrc"};
  std::vector<int> coins_exchange_prices = {10, 100, 500};
  engine::Json lives_exchange_prices_coin;
  float TotalWaitingAds = 15;  // seconds
  std::string newParseUrl = engine::Setting("newParseUrl");
  std::string newBattleUrl = engine::Setting("newBattleUrl");
  std::string newShareUrl = engine::Setting("newShareUrl");
  std::string newRankingUrl = engine::Setting("newRankingUrl");
  engine::Json AmazonDropStop;
  std::string AmazonSongTag = "Amazon";
  bool isActiveCpro = false;
  std::optional<bool> ENABLE_APPFLYER;  // never set: that of GameConfigModel
  engine::Json ENABLE_CLEVERTAP;
  std::string CLEVERTAP_ID = engine::Setting("CLEVERTAP_ID");
  std::string CLEVERTAP_TOKEN = engine::Setting("CLEVERTAP_TOKEN");
  std::string CLEVERTAP_REGION = engine::Setting("CLEVERTAP_REGION");
  engine::Json CLEVERTAP_DEBUG_LEVEL;
  std::string linkUpdateGame = engine::Setting("linkUpdateGame");
  engine::Json secondsPerLife;
  std::vector<std::string> adsFullQueue = {"ogury", "ironsrc"};
  int numNotesStartAnalytic = 50;
  float noteBadPercent = 0.3f;
  engine::Json idxLeaderBoard;
  engine::Json IS_SHOW_ADS;
  engine::Json ENABLE_LOG_ANALYTICS;
  engine::Json isShowGMSetting;
  engine::Json expOverMax;
  int versionCodeForceUpdate = 0;  // older builds must update
  int rubyForOnline = 1;
  std::vector<std::string> crossPromotionStore;
  int videoAdsRewardRuby = 5;
  int videoAdsSpecialGiftRuby = 5;
  std::string FAN_PAGE_URL = engine::Setting("FAN_PAGE_URL");
  float coinPerTile = 0.5259289f;
  engine::Json IS_HEAT_MAP;
  int adsInterval = 0;
  std::vector<std::string> listRegionOgury;
  engine::Json rubyForLikePage;
  std::string PARSE_DOT_NET_KEY = engine::Setting("PARSE_DOT_NET_KEY");
  engine::Json scoreToDropDiamond;
  engine::Json rubyOpenGame;
  engine::Json OPEN_GM;
  engine::Json valueExpPerScore;
  int startingPriceToContinue = 5;  // diamonds, times the number of the continue
  engine::Json maxDiamondPerGame;
  int maxContinuePerGame = 6;
  std::vector<int> coinForOnlie = {200, 100, 0, 0};         // by place
  std::vector<int> pointForRankBattle = {100, 50, 30, 10};  // by place
  std::string onesignal_app_id = engine::Setting("onesignal_app_id");
  engine::Json offerWallPlacement;
  bool useOfferWall = true;
  int limitWatchVideoReward = 5;  // a day
  bool enableDoubleExpMar1 = true;
  int levelShowDoubleExpMar1 = 9;
  int timeForDoubleEXPMar1 = 2;
  bool improveContinue = true;
  std::vector<float> valueContinue = {0.8f, 0.8f, 0.8f, 0.8f};
  bool isActiveBoxEvent = true;
  bool isActivePopupEvent = false;
  std::vector<std::string> timeStartEvent = {"2018/3/27", "2018/3/27", "2018/3/27"};  // year/month/day
  std::vector<std::string> timeEndEvent = {"2018/4/7", "2018/4/7", "2018/4/7"};       // the same
  std::vector<int> DailyAdOfferReward = {5, 500, 30};
  std::string ironSourceAppKey = engine::Setting("ironSourceAppKey");
  std::string ironSourceAppKeyIOS = engine::Setting("ironSourceAppKeyIOS");
  engine::Json adsFullQueueIOS;
  engine::Json adsVideoQueueIOS;
  engine::Json listRegionOguryIOS;
  engine::Json abtestexpValueok;
  engine::Json abtestexp;
  engine::Json abtestexpValue;
  engine::Json firebaseName;
  std::string APPSFLYER_DEV_KEY = engine::Setting("APPSFLYER_DEV_KEY");
  std::string APPSFLYER_DEV_KEY_IOS = engine::Setting("APPSFLYER_DEV_KEY_IOS");
  std::string APPSFLYER_APP_ID = engine::Setting("APPSFLYER_APP_ID");
  float countdownTimeContinue = 5;  // seconds
  float reduceTimeContinue = 1;
  float TIME_WAIT_LOAD_MENU = 1;  // seconds
  bool isContinueByContinueItem = false;
  engine::Json cacheItemClaimedRewardLevel;
  int cacheLevelItemRewardShow = 0;
  int coinRewardWhenOffContinueItemInDailyBonus = 100;
  bool isActiveDailyBonus = false;
  bool activeBestScore = false;
  engine::Json numRewardAdsForCheckPoint;
  ConfigAdsPhase1 adsConfigP1;
  FeatureRecord layout2020;
  FeatureRecord layout_kvb;
  std::vector<AbtestVersionModel> listAllAbtest;
  std::vector<AbtestVersionModel> listAllAbtest_2019Jan2;
  std::vector<AbtestVersionModel> listAllAbtest_Jun2_hotUpdate;
  LoadingScreenConfig loadingScreenConfig;
  bool isStaticPerfectLine = false;
  std::string appleMusicLink = engine::Setting("appleMusicLink");
  bool showAppleMusicButton = false;
  std::string oguryApiKey = engine::Setting("oguryApiKey");
  engine::Json configPopUpSurvay;
  bool saleSongInChart = true;
  std::vector<float> listSaleInChart = {0.1f, 0.15f, 0.2f, 0.25f, 0.3f};
  engine::Json OffPopularSongs3;
  engine::Json levelShowOnboardingAlbum;
  engine::Json activeRollbackData;
  orv::OrvAdsV2Config adsConfig;
  ForceUpdateConfig forceUpdateConfig;
  AssetBundleConfig assetBundleConfig;
  OrvGlobalConfig globalConfig;
  std::string logV2Config;         // log tags, separated by commas
  float timeNextSongPopular = 12;  // hours
  engine::Json onCrossInFirstSession;
  engine::Json maxTileHit;
  engine::Json isActiveConditionIOS;
  std::string termsOfUserLinkIOS = engine::Setting("termsOfUserLinkIOS");
  std::string privatePolicesIOS = engine::Setting("privatePolicesIOS");
  bool enableStarCrownBar = false;
  bool enable_chorus_moodchange = false;
  FeatureRecord promotionConfig;
  HighValueUserConfig highValueUserContinueConfig;
  FeatureRecord surveySuggestionConfig;
  PromotePopularSong promotePopularSong;
  engine::Json AmazonDropVersion;
  FeatureRecord configDataABTest;
  std::vector<int> retentionLogDay = {0, 1, 2, 3, 4, 5, 6, 7, 30, 60};  // days after the install
  DefaultConfig defaultConfig;
  FeatureRecord genreConfig;
  engine::Json genreConfigStaging;
  engine::Json serverParseConfig;
  FeatureRecord sr_config_;
  engine::Json signInWithAppleConfig;
  FeatureRecord requireUpdateConfig;  // may be absent
  std::shared_ptr<GameSpinoffConfig> spinoffConfig = std::make_shared<GameSpinoffConfig>();
  engine::Json songlist_main;
  std::optional<std::string> songlist_ota_url;  // set to nothing is not the same as never set
  std::optional<std::string> album_ota_url;     // the same
  std::string songlist_tutorial = engine::Setting("songlist_tutorial");
  engine::Json Countrycode;
  engine::Json safe_mode;
  bool show_banner = true;
  ThemeShopConfig themeShopConfig;
  SongBannerConfig songBannerConfig;
  bool showCMPPopup = false;
  int levelShowBottomBar = 3;  // hidden below that level
  std::optional<RevivePackageConfig> revive_package;
  ReviveTutorialConfig revive_tutorial;
  std::optional<ReviveUIConfig> revive_ui;
  OpenAppAdModel open_app_ad;
  AdSongFail ad_song_fail;
  bool fs_commercial_break_new_ui = false;
  FSProgressionModel fs_progression;
  RestartReviveConfig restart_revive;
  RatingModel rating_pop_up;
  int revive_package_variant = 0;
  int first_free_revive_count = 1;
  int first_reward_revive_count = 2;
  int revive_package_reward_revive_count = 2;
  bool enableIAP = false;
  FeatureRecord EventPack;
  FeatureRecord EventPack_Christmas;

  // ---- Worked out from the above

  // Whether battles have a server. Without one nobody is shown a way to them.
  bool IsBattleThere() const { return !newBattleUrl.empty(); }

  // The parts of the play that are on: those of the player's experiment, else of the document.
  NewGameplayConfig& MusicalizationConfig();
  // The experiments in force.
  const std::shared_ptr<AbTestList>& GetListAllAbtest();
  bool ShowSongRewardInBattleResult() const;
  // The rows of the discovery screen, as its own type reads them.
  const FeatureRecord& DiscoveryLayout() const;
  int RevivePackageVariant() const;  // 0 none, 1 after failed songs, 2 by the songs played
  int FreeReviveCount() const { return revive_package ? revive_package->revive_count : 2; }
  int SongFailCount() const { return revive_package ? revive_package->song_fail_count : 2; }
  bool ForReviveUser() const { return revive_package && revive_package->for_revive_user; }
  ReviveUI abReviveUI() const;
  TutorialFlowConfig tutorialFlow() const;
  // What the video of the day brings: diamonds, coins, and twice the experience for so many minutes.
  struct DailyAdOffer {
    int diamonds = 5, coins = 500, minutes = 30;
  };
  DailyAdOffer dailyAdOffer() const;
  FSCommercialBreakType GetFSCommercialBreakType() const {
    return fs_commercial_break_new_ui ? FSCommercialBreakType::NEW : FSCommercialBreakType::OLD;
  }
  struct LongNoteHaptic {
    float intensity = 0, sharpness = 0, interval = 0;
  };
  LongNoteHaptic GetLongNoteHapticSetting();
  // A list of the tutorial's own type, read once.
  template <class T>
  std::vector<T>& TutSongList() {
    return TutorialSongs().As<std::vector<T>>();
  }
  static int AnalyticOption() { return 1; }
  static bool useSuperpowered() { return true; }
  static bool useFacebookLogin();  // off for everybody
  const std::vector<std::string>& GetadsFullQueue() const { return adsFullQueue; }
  const std::vector<std::string>& GetadsVideoQueue() const { return adsVideoQueue; }
  const std::vector<std::string>& GetlistRegionOgury() const { return listRegionOgury; }
  std::vector<std::string> GetLogV2Config() const;  // the log tags to show

  // Only asks the remote source, and tells whether it answered.
  static void Fetchdata(std::function<void(bool)> completed);

 private:
  const FeatureRecord& TutorialSongs();

  std::shared_ptr<NewGameplayConfig> musicalization_;
  int musicalizationRun_ = 0;  // of the experiments
  std::shared_ptr<AbTestList> abTests_;
  std::shared_ptr<FeatureRecord> tutorialSongs_;
};
