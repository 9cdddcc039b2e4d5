/*
 * Describes small settings blocks for reading from data, and holds the two functions that their
 * header leaves open: the shared default for the song of the day and the country test for banners.
 * The key texts follow the members' spelling, mixed styles included.
 */
#include "config/holder/small_records.h"

#include <algorithm>

#include "engine/data/describe.h"
#include "engine/data/text.h"

DESCRIBE(ABTestSongOfTheDay) {
  field("enabled", &ABTestSongOfTheDay::enabled);
  field("quantity", &ABTestSongOfTheDay::quantity);
  // Keyed by a number, the player's day, with a song as the value.
  field("promotedByDaydiff", &ABTestSongOfTheDay::promotedByDaydiff);
}

DESCRIBE(PromotePopularSong) {
  field("isActive", &PromotePopularSong::isActive);
  field("path", &PromotePopularSong::path);
  field("colorText", &PromotePopularSong::colorText);
  field("idSongPack", &PromotePopularSong::idSongPack);
}
DESCRIBE(PromoteAlbumResult) {
  field("songId", &PromoteAlbumResult::songId);
  field("albumId", &PromoteAlbumResult::albumId);
  field("position", &PromoteAlbumResult::position);
}

DESCRIBE(GameSpinoffConfig) {
  field("ISAdsInterval", &GameSpinoffConfig::ISAdsInterval);
  field("me_start15_ads", &GameSpinoffConfig::me_start15_ads);
  field("tutorialsongIds", &GameSpinoffConfig::tutorialsongIds);
  field("limitTimePush", &GameSpinoffConfig::limitTimePush);
  field("backToResultScreenWhenTimeOutEndlessMode",
        &GameSpinoffConfig::backToResultScreenWhenTimeOutEndlessMode);
  // Entries must be in lower case, as CheckCountryShowBannerDay0 lowers only the country it is
  // asked about.
  field("countryEnableBannerDay0", &GameSpinoffConfig::countryEnableBannerDay0);
}

DESCRIBE(ThemeShopConfig) {
  field("themeShopEnable", &ThemeShopConfig::themeShopEnable);
  field("useTapToStartTile", &ThemeShopConfig::useTapToStartTile);
}

DESCRIBE(SongBannerConfig) {
  field("enable", &SongBannerConfig::enable);
  field("tabName", &SongBannerConfig::tabName);
}

DESCRIBE(ReviveUIConfig) {
  field("color", &ReviveUIConfig::color);
  field("overlay", &ReviveUIConfig::overlay);
  field("tap_hint", &ReviveUIConfig::tap_hint);
  field("new_ui", &ReviveUIConfig::new_ui);
}

// Built on the first call and shared afterwards: enabled, a quantity of 40 and no promoted songs.
// Being const, it can't be changed by one caller for the others.
const ABTestSongOfTheDay& ABTestSongOfTheDay::Default() {
  static const ABTestSongOfTheDay settings;
  return settings;
}

bool GameSpinoffConfig::CheckCountryShowBannerDay0(std::string_view country) const {
  // "US" becomes "us" and matches an entry "us", but an entry "US" would never match. An empty
  // list answers false for any country.
  const std::string code = engine::ToLower(country);
  return std::find(countryEnableBannerDay0.begin(), countryEnableBannerDay0.end(), code) !=
         countryEnableBannerDay0.end();
}
