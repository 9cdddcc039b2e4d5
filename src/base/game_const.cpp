/*
 * Answers the build's values and keys from the settings, holds the values that change during a
 * run, and maps constant names to template paths. The text getters look their setting up at each
 * call and keep no copy. Now hands out one shared object by reference, so a change made through it
 * is seen by all later callers in the same run.
 */
#include "base/game_const.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/files/settings.h"

using engine::PerRun;
using engine::Setting;

std::string GameConst::VERSION() {
  return Setting("VERSION");
}
std::string GameConst::BUILD_NUMBER() {
  return Setting("BUILD_NUMBER");
}
std::string GameConst::LINK_FACEBOOK_APP() {
  return Setting("LINK_FACEBOOK_APP");
}
std::string GameConst::APP_ICON_URL() {
  return Setting("APP_ICON_URL");
}

std::string GameConst::SecretKey() {
  return Setting("textCodecKey");
}
std::string GameConst::GetEncryptionKey() {
  // This setting bears the method's own name, while "ENCRYPTION_KEY" belongs to
  // GetOldEncryptionKey. Swapping the two would make each method answer the other's key.
  return Setting("GetEncryptionKey");
}
std::string GameConst::GetOldEncryptionKey() {
  return Setting("ENCRYPTION_KEY");
}

GameConst::Values& GameConst::Now() {
  return PerRun<Values>();
}

const char* GameConst::ResourcesPath::Find(std::string_view name) {
  static constexpr std::pair<std::string_view, const char*> kPaths[] = {
      {"ALBUM_LIST_PREFAB", "Prefabs/ScrollView_Album"},
      {"CHART_LIST_PREFAB", "Prefabs/ScrollView_Chart"},
      {"FAVORITE_LIST_PREFAB", "Prefabs/ScrollView_Favorite"},
      {"SOCIAL_TAB_PREFAB", "Prefabs/Social"},
      {"SPECIAL_SONG_LIST_PREFAB", "Prefabs/ScrollView_SpecialSongs"},
      {"GENRE_PREFAB", "Prefabs/ScrollView_Genre"},
      {"SONGS_CUSTOM_PREFAB", "Prefabs/ScrollView_Songs_Custom"},
      {"ARTIST_PREFAB", "Prefabs/ScrollView_DailyMix"},
      {"ONLINE_TAB_PREFAB", "Scene/UGUI/UGUI_ModeOnline"},
      {"SEARCH_TAB_PREFAB", "Scene/UGUI/UGUI_Search"},
      {"HOME_TAB_PREFAB", "Scene/UGUI/UGUI_Home"},
      {"DISCOVERY_TAB_PREFAB", "Scene/UGUI/UGUI_Discovery"},
      {"BATTLE_MODE_TAB_PREFAB", "Scene/UGUI/UGUI_Battle"},
      {"QUEST_TAB_PREFAB", "Scene/UGUI/UGUI_Quest"},
      {"SHOP_TAB_PREFAB", "Scene/UGUI/UGUI_Shop"},
      {"LEADERBOARD_TAB_PREFAB", "Scene/UGUI/UGUI_Leaderboard"},
      {"PROFILE_TAB_PREFAB", "Scene/UGUI/UGUI_Profile"},
      {"WEEKLY_CHALLENGE_PREFAB", "Prefabs/WeeklyChallenge"},
  };
  for (const auto& [known, path] : kPaths) {
    // The comparison is exact, including case. The answer points to a string literal, so it stays
    // valid and must not be freed.
    if (known == name) return path;
  }
  return nullptr;
}
