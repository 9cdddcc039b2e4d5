#pragma once

// Preferences that several floors of the game read. All others stand with the one who keeps them.
struct PreferenceKey {
  static constexpr const char* kIsNewUser =
      "IS_NEW_USER";  // below 1 while the player is new; then the tutorial's
  static constexpr const char* kFirstSongWaits = "FIRST_SONG_WAITS";  // it hasn't been played to its end
  static constexpr const char* kSongStarts = "song_start_total";
  static constexpr const char* kSessions = "session_id";
  static constexpr const char* kStarts = "GAME_OPEN_SESSION_COUNT";
  static constexpr const char* kIsSurveyDone = "HAS_COMPLETED_SURVEY";
  static constexpr const char* kInstallDay = "CACHE_DAY_INSTALL_0H";  // whole days since the first start
  static constexpr const char* kHasPractised = "tutorial2";
  static constexpr const char* kIsLanguageChosen = "CHECK_LANGUAGE";
  static constexpr const char* kReviveOffers = "force_show_reward_revive_count";
  static constexpr const char* kIsPerfectLineFixed = "PREF_IS_FIXED_PERFECT_LINE";
  static constexpr const char* kWasResultLeft = "RESULT_UI_AFTER_ONBOARDING";
  static constexpr const char* kPlayerId = "orv_id";
  static constexpr const char* kDeviceId = "orv_device_id";
  static constexpr const char* kSeenTiles = "music_tut";  // a bit for each kind of tile that was explained
  static constexpr const char* kStartedSongs = "song_tap_unique";  // their ids
  static constexpr const char* kIsKidMode = "PREF_KID_MODE";
  static constexpr const char* kIsLessonForced = "PREF_FORCE_TUTORIAL_STATE";
  static constexpr const char* kPremiumSongLesson = "TUTORIAL_BUY_PREMIUM_SONG";
  static constexpr const char* kCountOf = "accumulated_count_";  // and an event: its next number
  static constexpr const char* kMeStarts = "me_start";
  static constexpr const char *kSongEnds = "song_end_normal", *kNewSongEnds = "song_end_unique";
  // What an experiment gave the player; developers change it.
  static constexpr const char* kPlayButtonOption = "CACHE_AB_TEST_BTNPLAYHOME";
  static constexpr const char* kHasChosenOptions = "Manual_set_config_ab_test";
  static constexpr const char* kThemesOption = "AB_TEST_THEMES";
  static constexpr const char* kShopOption = "SEP1_AB_SHOP";

  // What developers set.
  static constexpr const char* kForcedTheme = "PREF_OVERRIDE_THEME";
  // Their address; absent: the usual one.
  static constexpr const char* kTestBundles = "PREF_TEST_ASSETBUNDLE_URL";
  // As the first start found it.
  static constexpr const char* kUsualBundles = "PREF_PRODUCTION_ASSETBUNDLE_URL";
  static constexpr const char* kShowsAdTests = "gm_ironsource_test_suite";
  static constexpr const char* kIsDeveloper = "gm_tool_dev_mode";
  static constexpr const char* kUsesTestSongs = "gm_tool_use_test_song_list";
  static constexpr const char* kApproves = "gm_tool_approval_process";
  static constexpr const char* kSongAddress = "GM_SONG_CONFIG";
  static constexpr const char* kArtistAddress = "GM_ARTIST_CONFIG";
  static constexpr const char* kSongPackAddress = "GM_SONGPACK_CONFIG";
  static constexpr const char* kGameConfigAddress = "GM_GAME_CONFIG";
};

// Whether the player hasn't come through the first start yet.
bool IsNewUser();
