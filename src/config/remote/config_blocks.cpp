/*
 * Ties the larger configuration blocks to their JSON documents and gives them their first values.
 * Each DESCRIBE lists which key belongs to which member, for reading as well as writing.
 * Constructors fill some members from the build's settings before a document is read, so a
 * document that names the same key has the last word. Two values are derived and not described:
 * the set behind hashAFEvent, rebuilt on demand, and hapticTileType, which ReadHapticType works
 * out after reading.
 */
#include "config/remote/config_blocks.h"

#include "engine/data/describe.h"
#include "engine/files/settings.h"

DESCRIBE(OrvGlobalConfig) {
  field("OnPermissionPopup", &OrvGlobalConfig::OnPermissionPopup);
  // The quoted text is the key in the document, the pointer only says where the value goes. A
  // member can be renamed freely, but a changed key no longer matches documents already stored or
  // sent.
  field("waittingShowAds", &OrvGlobalConfig::waittingShowAds);
  field("limit_time_show_ad_tutorial", &OrvGlobalConfig::limit_time_show_ad_tutorial);
  field("ContinueCloseBtnShowAfterTime", &OrvGlobalConfig::ContinueCloseBtnShowAfterTime);
  field("useSuperpowered_iOS", &OrvGlobalConfig::useSuperpowered_iOS);
  field("useFacebookLogin_iOS", &OrvGlobalConfig::useFacebookLogin_iOS);
  field("turnOnGoogleFeature", &OrvGlobalConfig::turnOnGoogleFeature);
  field("ab_unlock_endless_mode_win", &OrvGlobalConfig::ab_unlock_endless_mode_win);
  field("beginDistanceBySecond_endless", &OrvGlobalConfig::beginDistanceBySecond_endless);
  field("speed_ab_unlock_endless_mode_win", &OrvGlobalConfig::speed_ab_unlock_endless_mode_win);
  field("turnOnPromotionSongList", &OrvGlobalConfig::turnOnPromotionSongList);
  field("enableMoreGameBtn", &OrvGlobalConfig::enableMoreGameBtn);
  field("ListAlbumIcon", &OrvGlobalConfig::ListAlbumIcon);
  field("enableFlowOpenGM", &OrvGlobalConfig::enableFlowOpenGM);
  field("passwordGM", &OrvGlobalConfig::passwordGM);
  field("timeoutLogin", &OrvGlobalConfig::timeoutLogin);
  field("special_song_url", &OrvGlobalConfig::special_song_url);
  field("genre_4tabs", &OrvGlobalConfig::genre_4tabs);
  field("enable_genre_tab", &OrvGlobalConfig::enable_genre_tab);
  field("dailyquest_session", &OrvGlobalConfig::dailyquest_session);
  field("dailyquest_timeeachsession", &OrvGlobalConfig::dailyquest_timeeachsession);
  field("enable_questsongs", &OrvGlobalConfig::enable_questsongs);
  // Only the list is part of the document. The set that hashAFEvent makes of it is left out, so it
  // is neither read nor written.
  field("lstEventSendToAF", &OrvGlobalConfig::lstEventSendToAF);
  field("lstNewEventAFV2", &OrvGlobalConfig::lstNewEventAFV2);
  // As a FeatureRecord this is taken over as plain JSON. It gets a type only when a feature calls
  // As, so a wrong member inside doesn't show while this block is read.
  field("configSelectionThemeV2", &OrvGlobalConfig::configSelectionThemeV2);
}
DESCRIBE(EndLoopBonusConfig) {
  field("enable", &EndLoopBonusConfig::enable);
  field("bonus_type", &EndLoopBonusConfig::bonus_type);
  field("number", &EndLoopBonusConfig::number);
}
DESCRIBE(DefaultConfig) {
  // Only the name travels in the document. hapticTileType has no key of its own and keeps its old
  // value until ReadHapticType is called.
  field("enable_haptic_tile", &DefaultConfig::enable_haptic_tile);
  // A nested block: its members are looked up inside this key's object, by the description of
  // EndLoopBonusConfig above.
  field("endLoopBonusConfig", &DefaultConfig::endLoopBonusConfig);
  field("showFullAdsUniqueSongConfig", &DefaultConfig::showFullAdsUniqueSongConfig);
  field("online_pool_song_url", &DefaultConfig::online_pool_song_url);
  field("new_online_song_url", &DefaultConfig::new_online_song_url);
  field("useSuperpowered", &DefaultConfig::useSuperpowered);
  field("useFacebookLogin", &DefaultConfig::useFacebookLogin);
  field("promoteAlbumConfigList", &DefaultConfig::promoteAlbumConfigList);
  field("adsIntervalConfig", &DefaultConfig::adsIntervalConfig);
  field("continue2ButtonConfig", &DefaultConfig::continue2ButtonConfig);
  field("tileConfig", &DefaultConfig::tileConfig);
  field("APPSFLYER_DEV_KEY_ANDROID", &DefaultConfig::APPSFLYER_DEV_KEY_ANDROID);
  field("APPSFLYER_DEV_KEY_IOS", &DefaultConfig::APPSFLYER_DEV_KEY_IOS);
  field("APPSFLYER_APP_ID", &DefaultConfig::APPSFLYER_APP_ID);
  field("APPSFLYER_PACKAGE_NAME", &DefaultConfig::APPSFLYER_PACKAGE_NAME);
  field("speedMoveText", &DefaultConfig::speedMoveText);
  field("timeDelayRunText", &DefaultConfig::timeDelayRunText);
  field("ActiveMoreGame", &DefaultConfig::ActiveMoreGame);
  field("idfaConfig", &DefaultConfig::idfaConfig);
  field("battleRankConfig", &DefaultConfig::battleRankConfig);
  field("access_key_ranking", &DefaultConfig::access_key_ranking);
  field("abDisplayOffsetAboveSongCard", &DefaultConfig::abDisplayOffsetAboveSongCard);
  field("analyticOptConfig", &DefaultConfig::analyticOptConfig);
  field("logFullAdsStuck", &DefaultConfig::logFullAdsStuck);
  field("removeAllCurrency", &DefaultConfig::removeAllCurrency);
  field("maxReportBR", &DefaultConfig::maxReportBR);
}
DESCRIBE(AssetBundleConfig) {
  field("loadSongAndThemeInParallel", &AssetBundleConfig::loadSongAndThemeInParallel);
  field("preloadDefaultTheme", &AssetBundleConfig::preloadDefaultTheme);
  field("preloadManifest", &AssetBundleConfig::preloadManifest);
  field("manifestTimeout", &AssetBundleConfig::manifestTimeout);
  field("delayLoadAlbumImage", &AssetBundleConfig::delayLoadAlbumImage);
  field("lowerAlbumImagePriority", &AssetBundleConfig::lowerAlbumImagePriority);
}
DESCRIBE(ForceUpdateConfig) {
  field("isForceLogin", &ForceUpdateConfig::isForceLogin);
  // A 64-bit number, unlike the other counts in these blocks, so reading it into an int would
  // narrow it.
  field("versionCodeForce", &ForceUpdateConfig::versionCodeForce);
  field("canCloseLogin", &ForceUpdateConfig::canCloseLogin);
  field("canCloseForceUpdate", &ForceUpdateConfig::canCloseForceUpdate);
  field("exceptBundleId", &ForceUpdateConfig::exceptBundleId);
  field("timesSongPlayedShowPopup", &ForceUpdateConfig::timesSongPlayedShowPopup);
}
DESCRIBE(LoadingIconConfig) {
  field("label", &LoadingIconConfig::label);
  field("imageUrl", &LoadingIconConfig::imageUrl);
}
DESCRIBE(LoadingScreenConfig) {
  // A list of objects, each read by the description of LoadingIconConfig. Without the key it stays
  // empty.
  field("icons", &LoadingScreenConfig::icons);
}
DESCRIBE(HighValueUserConfig) {
  field("isActive", &HighValueUserConfig::isActive);
  field("minDiamond", &HighValueUserConfig::minDiamond);
}
DESCRIBE(RevivePackageConfig) {
  field("type", &RevivePackageConfig::type);
  field("song_fail_count", &RevivePackageConfig::song_fail_count);
  field("revive_count", &RevivePackageConfig::revive_count);
  field("for_revive_user", &RevivePackageConfig::for_revive_user);
}
DESCRIBE(ReviveTutorialConfig) {
  // Without a document this is on while freeReviveAmount is 0, so the two have to be looked at
  // together.
  field("enable", &ReviveTutorialConfig::enable);
  field("freeReviveAmount", &ReviveTutorialConfig::freeReviveAmount);
}
DESCRIBE(RestartReviveConfig) {
  field("enable", &RestartReviveConfig::enable);
  field("revive_count_per_song_start", &RestartReviveConfig::revive_count_per_song_start);
}
DESCRIBE(RatingModel) {
  // The key is matched letter for letter, so it has to stay spelled as the documents have it.
  field("fist_show", &RatingModel::fist_show);
  field("re_open_after", &RatingModel::re_open_after);
}

OrvGlobalConfig::OrvGlobalConfig() : special_song_url(Setting("special_song_url")) {
  // An empty setting leaves the optional without a value. Assigning it anyway would make a
  // password that is present but empty, which means something else.
  if (std::string password = Setting("passwordGM"); !password.empty()) passwordGM = std::move(password);
}

const std::unordered_set<std::string>& OrvGlobalConfig::hashAFEvent() {
  // Sizes stand in for a comparison of contents. With 4 distinct names the set has 4 and is
  // reused; after setDirty it has 0 and is rebuilt. A list swapped for another of the same length
  // goes unnoticed, so whoever does that must call setDirty. An empty list matches the empty set
  // at once.
  if (hashAFEvent_.size() != lstEventSendToAF.size()) {
    hashAFEvent_ = {lstEventSendToAF.begin(), lstEventSendToAF.end()};
  }
  return hashAFEvent_;
}

namespace {
// The header declares the enum without its enumerators, so the value is given by number. The
// braces accept one because the underlying type is fixed.
constexpr HapticType kNoHaptic{9};
}

// hapticTileType has no initializer in the header and would be indeterminate if left out here. It
// starts as the counterpart of the default name "None".
DefaultConfig::DefaultConfig()
    : hapticTileType(kNoHaptic),
      online_pool_song_url(Setting("online_pool_song_url")),
      new_online_song_url(Setting("new_online_song_url")),
      APPSFLYER_DEV_KEY_ANDROID(Setting("APPSFLYER_DEV_KEY_ANDROID")),
      APPSFLYER_DEV_KEY_IOS(Setting("APPSFLYER_DEV_KEY_IOS")),
      APPSFLYER_APP_ID(Setting("APPSFLYER_APP_ID")),
      APPSFLYER_PACKAGE_NAME(Setting("APPSFLYER_PACKAGE_NAME")),
      access_key_ranking(Setting("access_key_ranking")) {}

void DefaultConfig::ReadHapticType() {
  // Starting from none keeps the type of an earlier reading from surviving a name that is now
  // empty or unknown. Both "" and "None" end quietly on the next line; a name that the enum lacks
  // is logged and leaves none as well.
  hapticTileType = kNoHaptic;
  if (enable_haptic_tile.empty() || enable_haptic_tile == "None") return;
  if (const auto type = EnumValue<HapticType>(enable_haptic_tile)) {
    hapticTileType = *type;
  } else {
    LogInfo(enable_haptic_tile + " undefined");
  }
}

ForceUpdateConfig::ForceUpdateConfig() : exceptBundleId(Setting("exceptBundleId")) {}

std::string ForceUpdateConfig::linkUpdateGame() {
  // The store page wins where it is set, and linkUpdateGame is the fallback. With neither set the
  // result is empty, which the caller has to expect.
  const std::string page = Setting("appStoreUrl");
  return page.empty() ? Setting("linkUpdateGame") : page;
}
