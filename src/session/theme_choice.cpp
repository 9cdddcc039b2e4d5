/*
 * Settles the theme for a song and keeps what is known of themes during a run. ChooseTheme lets
 * each later source override the earlier: the id asked for, the preference for a forced theme,
 * then the theme bound to the song. Tile styles are kept in the preferences, the rest in memory.
 */
#include "session/theme_choice.h"

#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

using Norq::GameConfig::GameConfigManager;

namespace {

constexpr const char* kTileStyle = "tilesStyles";  // behind the theme's id
// PerRun finds its object by type alone, so a bare bool would be shared with whoever else asks for
// one.
struct PlainBackground {
  bool isGreen = false;
};
struct ThemeVideo {
  std::string placement;
};

// The theme that is meant by "DEFAULT".
std::string DefaultTheme() {
  const GameConfigManager& game = GameConfigManager::Shared();
  const auto& seasonal = game.FeatureConfig->SeasonalUIConfig;
  // The season's theme waits until the tutorial is done; before that the game's own default holds.
  if (seasonal.IsEnabled() && seasonal.Config()->EnableDefaultTheme &&
      PlayerDataService::Instance()->isTutorialDone())
    return seasonal.Config()->SeasonalThemeID;
  return game.GameInfo->DefaultTheme();
}

}  // namespace

std::string ChooseTheme(const ConfigSongDataItem& song, std::string_view themes) {
  const bool isDefault = Trim(themes).empty() || EqualsIgnoreCase(themes, "DEFAULT");
  std::string theme = isDefault ? DefaultTheme() : std::string(themes);
  const std::string forced = preferences().GetText(PreferenceKey::kForcedTheme);
  if (!Trim(forced).empty()) theme = forced;
  theme = ToUpper(Trim(theme));
  if (PlayerDataService::IsUseTestSongList()) {
    // "GREEN" is no theme to load but a switch, so it is replaced here. Without the test list the
    // flag is left as it was.
    isUseGreenBG() = theme == "GREEN";
    if (isUseGreenBG()) theme = "DEFAULT";
  }
  const auto& ofSongs = GameConfigManager::Shared().FeatureConfig->ForcedTheme;
  return ofSongs.IsEnabled() ? ofSongs.Config()->TryGetForcedTheme(song.IdToString(), theme) : theme;
}

LoadedTheme& loadedTheme() {
  return PerRun<LoadedTheme>();
}

std::string& EventFromTheme() {
  return PerRun<ThemeVideo>().placement;
}

int TileStyle(const std::string& theme) {
  // The id is part of the key, as in "CATtilesStyles", so both functions need it spelled alike.
  // Without a choice the theme wears its own tiles.
  return preferences().GetInt(theme + kTileStyle, 1);
}
void SetTileStyle(const std::string& theme, int style) {
  preferences().SetInt(theme + kTileStyle, style);
}

bool& isUseGreenBG() {
  return PerRun<PlainBackground>().isGreen;
}
