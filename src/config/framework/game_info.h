#pragma once

#include <cstdint>
#include <string>

#include "engine/object/ref.h"

namespace engine {
class AudioClip;
class Sprite;
}  // namespace engine

namespace Norq::SpinOff::Runtime {

struct GameInfo {
  std::string BundleId, ProductName, Version;
  int32_t BuildNumber = 0;
};

}  // namespace Norq::SpinOff::Runtime

namespace Norq::GameConfig {

struct MaxAdInfo {
  std::string InterstitialAdUnitId, RewardedAdUnitId, BannerAdUnitId, AppOpenAdUnitId;
};

// What this game is: its name and version, its pages and pictures, its accounts at the services it uses.
struct GameInfo : SpinOff::Runtime::GameInfo {
  // The theme that a song without one is played with.
  std::string DefaultTheme() const { return defaultTheme.empty() ? "DEFAULT" : defaultTheme; }
  std::string defaultTheme;

  std::string AppStoreUrl;
  std::string PrivacyUrl;
  std::string TermOfServiceUrl;
  std::string ProfileLeaderboardId;

  // Of the services that show ads, count installs and sign players in; a secret one is hidden from the log.
  std::string IronSourceAppKey;
  std::string IronSourceInterstitialAdUnitId;
  std::string AppsFlyerAppId;
  std::string AppsFlyerDevKey;
  bool IsAdMobTestModeEnabled = false;
  std::string AppOpenAdKey;
  std::string InterstitialAdKey;
  GameConfig::MaxAdInfo MaxAdInfo;

  // Whether the start waits until the feature flags have come.
  bool ForceRemoteConfig = true;

  engine::Ref<engine::Sprite> DefaultSongCover;
  engine::Ref<engine::Sprite> LogoSprite;
  engine::Ref<engine::Sprite> SplashLogoSprite;
  engine::Ref<engine::Sprite> SplashBackgroundSprite;

  // The built-in lists by name, and where newer ones are.
  std::string MainSongListName;
  std::string MainSongListUrl;
  std::string AlbumName;
  std::string AlbumUrl;
  engine::Ref<engine::AudioClip> IdleBGM;
  std::string FacebookAppName;
  std::string FacebookAppID;
  std::string FacebookClientToken;
  bool FacebookAutoLogAppEvents = false;
};

}  // namespace Norq::GameConfig
