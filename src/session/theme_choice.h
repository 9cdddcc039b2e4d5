#pragma once

#include <optional>
#include <string>
#include <string_view>

class ConfigSongDataItem;

// The theme in which a song is played, in upper case. `themes` is an id, or "DEFAULT" or "" for that of the
// game or the season; a developer's choice and one that belongs to the song come before it.
std::string ChooseTheme(const ConfigSongDataItem& song, std::string_view themes);

// What is told of the theme that was loaded last.
struct LoadedTheme {
  std::string themeForAnalytic;         // as it was asked for
  std::optional<bool> themeLoadStatus;  // whether that one came; unset while it loads
};
LoadedTheme& loadedTheme();

std::string& EventFromTheme();  // where a video was asked for to wear one, or ""

// The player's choice for a theme: 0 the usual tiles, 1 its own.
int TileStyle(const std::string& theme);
void SetTileStyle(const std::string& theme, int style);

// A plain green background, for tests of songs.
bool& isUseGreenBG();
