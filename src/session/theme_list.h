#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which themes there are, and which of them are open.
class ThemeList {
 public:
  static const std::vector<std::string>& themesToUnlock();
  static bool HasTheme(std::string_view themeId);  // knows it; whether it can be had is another question
  static bool CanBeHad(std::string_view themeId);
  static bool IsNotLoadMoodChangeDefault(std::string_view themeId);
  static std::string& themeSelected();  // that the field wears

  // The song's own one is open as long as that song is played, a free one for good.
  static bool IsThemeUnlocked(const std::string& themeId);
  static void SaveThemeLocally(const std::string& themeId);
  static void UnlockAllThemesLocally();

  // As the strip offers them: the one that is worn, the other countries for a song of one of them, those that
  // are open, the rest.
  static std::vector<std::string> InOrder(std::vector<std::string> themeIds);
};
