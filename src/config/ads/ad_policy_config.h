#pragma once

#include <cstdint>
#include <string>
#include <vector>

// When an ad may come, as the configuration and the experiments have it.

// Only after so many different songs were started.
struct ShowFullAdsUniqueSongConfig {
  bool enable = false;
  int number = 0;
};

struct AdsIntervalConfig {
  std::string type = "is";
  float adsInterval = 1;
};

enum class AdSongFailType : int32_t { FS = 0, MREC = 1 };

// The ad after a song that was lost.
struct AdSongFail {
  bool enable = false;
  std::string type = "fs";       // one that fills the screen; any other is a small one
  int interval_start = 0;        // comes after more than so many seconds of play
  int interval_end = 15;         // and so many seconds after the last one
  bool first_fail_only = false;  // once for each play

  AdSongFailType GetAdSongFailType() const {
    return type == "fs" ? AdSongFailType::FS : AdSongFailType::MREC;
  }
  bool isFSAdType() const { return enable && GetAdSongFailType() == AdSongFailType::FS; }
};

// Chests on the way: after how many ads each is reached, and how many songs it holds.
struct FSProgressionModel {
  std::vector<int> fs, songAmount;
};

// Ads as the game opens, and as the player comes back to it.
enum class OpenAppAdType : int32_t { app_open_ad = 0, interstitial = 1 };
struct OpenAppAdModel {
  std::string type = "interstitial";  // which kind is tried first
  bool bIsEnableAdOpenApp = false;
  int numDayAdOpenShow = 0;      // so many days after they were switched on for this install
  int numMeStartAdOpenShow = 0;  // after so many plays of some length
  int fromAppOpen = 0;           // after so many starts of the game
  bool showWhenLaunch = true;
  bool bIsShowAdsLaunchExclude1stOpen = true;  // at a launch: not for new players
  bool bIsShowOpenAdsAll = true;               // coming back: whatever was left
  bool bIsShowOpenAdsWithRule = true;          // coming back: unless there was an ad, or a lost song
  bool bIsShowOpenAdsWhenLaunch = true;

  OpenAppAdType GetOpenAppAdType() const {
    return type == "interstitial" ? OpenAppAdType::interstitial : OpenAppAdType::app_open_ad;
  }
};

// The break that announces an ad, in seconds.
struct ISBreakConfig {
  float delayTime = 2;  // until the ad is asked for
  float adBreakLifeSpan = 3;

  void Sanitise();  // the ad comes while the break lasts
};

// How often the networks are asked, in seconds, for who is in that experiment.
struct ABAdsConfig {
  float checkAdsInterval = 1, retryDelay = 1, requestInterval = 1;
};

struct ConfigAdsPhase1 {
  float ironsrcRetryDelay = 1, oguryRetryDelay = 30;  // seconds
};

// What the popup of an ad of our own shows.
struct AdsPopUpModel {
  std::string message, imageUrl, linkUrl;
};
