/*
 * Gives the members of the game info, of its base and of its ad unit block the names they have in
 * data. The base is described separately, and the description of the full record pulls it in, so
 * one read fills both. The names are plain text, apart from the C++ names: a member can be renamed
 * freely, but changing a text here loses the value in data already written with it.
 */
#include "config/framework/game_info.h"

#include "engine/data/describe.h"
#include "engine/draw/sprite.h"
#include "engine/sound/clip.h"

using Norq::GameConfig::GameInfo;
using Norq::GameConfig::MaxAdInfo;
using BaseInfo = Norq::SpinOff::Runtime::GameInfo;

DESCRIBE(MaxAdInfo) {
  field("InterstitialAdUnitId", &MaxAdInfo::InterstitialAdUnitId);
  field("RewardedAdUnitId", &MaxAdInfo::RewardedAdUnitId);
  field("BannerAdUnitId", &MaxAdInfo::BannerAdUnitId);
  field("AppOpenAdUnitId", &MaxAdInfo::AppOpenAdUnitId);
}

// The alias is needed because plain GameInfo means the derived record here, through the using line
// above.
DESCRIBE(BaseInfo) {
  field("_bundleId", &BaseInfo::BundleId);
  field("_productName", &BaseInfo::ProductName);
  field("_version", &BaseInfo::Version);
  field("_buildNumber", &BaseInfo::BuildNumber);
}

// The fields of the base lie beside the record's own, not in a block of their own.
DESCRIBE(GameInfo) {
  base<BaseInfo>();
  // Fills the raw text. Readers should call DefaultTheme(), which turns an empty one into
  // "DEFAULT".
  field("_defaultTheme", &GameInfo::defaultTheme);
  field("_appStoreUrl", &GameInfo::AppStoreUrl);
  field("_privacyUrl", &GameInfo::PrivacyUrl);
  field("_termOfServiceUrl", &GameInfo::TermOfServiceUrl);
  field("_profileLeaderboardId", &GameInfo::ProfileLeaderboardId);
  field("_ironSourceAppKey", &GameInfo::IronSourceAppKey);
  field("_ironSourceInterstitialAdUnitId", &GameInfo::IronSourceInterstitialAdUnitId);
  field("_appsFlyerAppId", &GameInfo::AppsFlyerAppId);
  field("_appsFlyerDevKey", &GameInfo::AppsFlyerDevKey);
  field("_isAdMobTestModeEnabled", &GameInfo::IsAdMobTestModeEnabled);
  field("_appOpenAdKey", &GameInfo::AppOpenAdKey);
  field("_interstitialAdKey", &GameInfo::InterstitialAdKey);
  // A nested block, whose keys carry no leading underscore, unlike the ones around it.
  field("_maxAdInfo", &GameInfo::MaxAdInfo);
  // Starts as true, while the two other flags of this record start as false.
  field("_forceRemoteConfig", &GameInfo::ForceRemoteConfig);
  field("_defaultSongCover", &GameInfo::DefaultSongCover);
  field("_logo", &GameInfo::LogoSprite);
  field("_splashLogo", &GameInfo::SplashLogoSprite);
  field("_splashBackground", &GameInfo::SplashBackgroundSprite);
  field("_mainSongListName", &GameInfo::MainSongListName);
  field("_mainSongListUrl", &GameInfo::MainSongListUrl);
  field("_albumName", &GameInfo::AlbumName);
  field("_albumUrl", &GameInfo::AlbumUrl);
  field("_idleBGM", &GameInfo::IdleBGM);
  field("_facebookAppName", &GameInfo::FacebookAppName);
  field("_facebookAppID", &GameInfo::FacebookAppID);
  field("_facebookClientToken", &GameInfo::FacebookClientToken);
  field("_facebookAutoLogAppEvents", &GameInfo::FacebookAutoLogAppEvents);
}
