#pragma once

#include <functional>
#include <string>

// Points this device at other content: bundles, a theme for every song, a table of songs.
struct TestAssetBundle {
  using Tell = std::function<void(const std::string&)>;

  static std::string GetAppliedAssetBundleURL();
  static std::string GetOverrideTheme();
  static std::string GetTestSonglistUrl();  // the last one that was loaded

  // A blank one takes out what was there. Each answers what it did. Bundles count from the next start on, a
  // theme from the next song, and songs until the game ends.
  static std::string ApplyBundles(const std::string& url);
  static std::string ApplyTheme(const std::string& theme);
  static void ApplySongList(const std::string& url, Tell tell);
};
