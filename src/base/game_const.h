#pragma once

#include <array>
#include <string>
#include <string_view>

// Names and limits that the whole game shares.
struct GameConst {
  // ---- The build

  static std::string VERSION();       // "1.0.3"; the services are told it too
  static std::string BUILD_NUMBER();  // a whole number as text
  static constexpr bool BUILD_LIVE = false;
  static std::string LINK_FACEBOOK_APP();
  static std::string APP_ICON_URL();

  // ---- Files and their keys

  // Whether stored texts are enciphered at all. Reading takes both kinds.
  static constexpr bool IsEncypt = true;
  static std::string SecretKey();            // of the text codec; empty when none is set
  static std::string GetEncryptionKey();     // of files
  static std::string GetOldEncryptionKey();  // the one before, which the configuration files still have

  // Preferences that tell which version of a configuration file is kept.
  static constexpr const char* LAST_GAME_VERSION = "LAST_GAME_VERSION";
  static constexpr const char* PREF_CONFIG_GAME_MODEL = "PREF_CONFIG_GAME_MODEL";
  static constexpr const char* PREF_CONFIG_LOCALIZATION_MODEL = "PREF_CONFIG_LOCALIZATION_MODEL";
  static constexpr const char* Pref_Level_Version = "Pref_Level_Version";
  static constexpr const char* Pref_Quest_Version = "Pref_Quest_Version";
  static constexpr const char* PREF_CONFIG_LEVEL_REWARD_VERSION = "PREF_CONFIG_LEVEL_REWARD_VERSION";
  static constexpr const char* PREF_CONFIG_DAILY_REWARD_VERSION = "PREF_CONFIG_DAILY_REWARD_VERSION";
  static constexpr const char* PREF_CONFIG_SONGDATA_VERSION = "PREF_CONFIG_SONGDATA_VERSION";
  static constexpr const char* PREF_CONFIG_SONGPACK_VERSION = "PREF_CONFIG_SONGPACK_VERSION";
  static constexpr const char* PREF_CONFIG_SONGPACK_KID_VERSION = "PREF_CONFIG_SONGPACK_KID_VERSION";
  static constexpr const char* PREF_CONFIG_SONGPACK_KVB_VERSION = "PREF_CONFIG_SONGPACK_KVB_VERSION";
  static constexpr const char* PREF_CONFIG_GACHA_VERSION = "PREF_CONFIG_GACH_VERSION";
  static constexpr const char* PREF_CONFIG_SURVERY_VERSION = "Pref_Survey_Version";
  static constexpr const char* PREF_ARTIST_DISCOVEY_VERSION = "PREF_ARTIST_DISCOVEY_VERSION";
  static constexpr const char* PREF_WORD_HUNT_VERSION = "PREF_WORD_HUNT_VERSION";
  static constexpr const char* PREF_KID_MODE_AVATAR_VERSION = "PREF_KID_MODE_AVATAR_VERSION";
  static constexpr const char* PREF_PERSISTENT_PLAYLIST_VERSION = "PREF_PERSISTENT_PLAYLIST_VERSION";
  static constexpr const char* PREF_PLAYLIST_ICON_VERSION = "PREF_PLAYLIST_ICON_VERSION";
  static constexpr const char* CACHE_LAST_SONG_CONFIG = "CACHE_LAST_SONG_CONFIG";
  static constexpr const char* CACHE_LAST_LEVEL_CONFIG = "CACHE_LAST_LEVEL_CONFIG";
  static constexpr const char* CACHE_SONGLIST_FILE_URL = "songlist_file_url";
  static constexpr const char* LOAD_FROM_RESOURCES = "LOAD_FROM_RESOURCES";
  static constexpr const char* CONFIG_TUTORIAL_SONG_RES_NAME = "Cantrel_SongData_Tutorial";

  // ---- Sound

  static constexpr const char* HEADSET_SYNC = "HEADSET_SYNC";  // preferences
  static constexpr const char* NORMAL_SYNC = "NORMAL_SYNC";
  static constexpr const char* HEADSET_LIMIT = "HEADSET_LIMIT";
  static constexpr const char* HEADSET_DAY = "HEADSET_DAY";
  static constexpr float NORMAL_SYNC_VAL = 0.03f;  // seconds

  // ---- Counted events: the clicks that are reported one by one

  static constexpr std::array LOG_ADS_CLICK_LIST = {1, 2};
  static constexpr std::array LOG_VIDEOADS_INAD_CLICK_LIST = {4, 2};
  static constexpr std::array LOG_VIDEOADS_CLICK_LIST = {12, 14, 18, 21, 27};
  static constexpr const char* COUNT_BUY_PREMIUMSONGS = "COUNT_BUY_PREMIUMSONGS";

  // What changes during a run, and is forgotten with it: GameConst::Now().isPlayAuto.
  static constexpr float kNoPosition = -100000;
  struct Values {
    bool isPlayAuto = false;                   // the song plays itself
    float HEADSET_SYNC_VAL = 0.5f;             // seconds
    int HINT_GAMEPLAY = 0;                     // hints shown so far
    float SONGLIST_SONGS_POS_Y = kNoPosition;  // where the song lists were left
    float SONGLIST_NORMAL_POS_Y = kNoPosition;
    float SONGLIST_PREMIUM_POS_Y = kNoPosition;
    float SONGLIST_FAVORITE_POS_Y = kNoPosition;
    float SONGLIST_EVENT_POS_Y = kNoPosition;
    float SONGLIST_ALBUM_POS_Y = kNoPosition;
    int SONGLIST_CHACHE_TAB = 3;       // a SongListTabType: NONE
    bool SONGLIST_FORCELEVEL = false;  // the list went to the player's level once
    int CACHE_INDEX_SONGS_TAB = 0, CACHE_INDEX_ALBUM_TAB = 0, CACHE_INDEX_CHART_TAB = 0;
    int CACHE_INDEX_FAVORITE_TAB = 0;
  };
  static Values& Now();

  // Templates of the home screen's parts and lists.
  struct ResourcesPath {
    // By the constant's name; none for a name that is unknown.
    static const char* Find(std::string_view name);
  };
};
