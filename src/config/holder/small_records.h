#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Small groups of settings, each a block of the remote configuration or of a file beside it.

struct ABTestSongOfTheDay {
  bool enabled = true;
  int quantity = 40;
  std::map<int, std::string> promotedByDaydiff;  // a song for a player's day

  static const ABTestSongOfTheDay& Default();
};

// A popup that praises an album, and a row of the result that does.
struct PromotePopularSong {
  bool isActive = false;
  std::string path;  // of its picture
  std::string colorText = "#39FF92FF";
  int idSongPack = 10;
};
struct PromoteAlbumResult {
  int songId = 0, albumId = 0, position = 1;
};

struct SongSuggestionOption {
  enum class SuggestionOption : int32_t { Ab_levelpopup, Ab_removelevel, Ab_removecomplete };

  bool isInAbtest = false;
  int numberSongSuggest = 0;
  SuggestionOption optionSuggest = SuggestionOption::Ab_levelpopup;
  std::string urlSongList;

  bool isRemovePopup() const { return isInAbtest && optionSuggest == SuggestionOption::Ab_levelpopup; }
  bool isRemoveLevel() const { return isInAbtest && optionSuggest == SuggestionOption::Ab_removelevel; }
  bool isRemoveComplete() const { return isInAbtest && optionSuggest == SuggestionOption::Ab_removecomplete; }
};

struct GameSpinoffConfig {
  int ISAdsInterval = 15;  // seconds
  bool me_start15_ads = true;
  std::vector<int> tutorialsongIds;
  float limitTimePush = 0.15f;  // seconds between two notes that a chart is made of
  bool backToResultScreenWhenTimeOutEndlessMode = true;
  std::vector<std::string> countryEnableBannerDay0;  // in lower case

  bool CheckCountryShowBannerDay0(std::string_view country) const;
};

struct ThemeShopConfig {
  bool themeShopEnable = true;
  bool useTapToStartTile = false;
};

struct SongBannerConfig {
  bool enable = false;
  std::string tabName;
};

struct ReviveUIConfig {
  std::string color;
  bool overlay = false, tap_hint = false, new_ui = false;
};

struct ReviveUI {
  bool IsGreenColor = false, IsOverlay = false, IsShowTapHint = false, IsNewUI = false;
};
