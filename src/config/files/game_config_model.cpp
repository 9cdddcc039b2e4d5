/*
 * Gives the members of the main game configuration and of ConfigCoinData the names under which
 * text refers to them, and builds the list of languages with their flag pictures. The descriptions
 * are plain tables that pair a string with a member and hold no default values. Other code reads
 * the resulting record through ConfigManager::configs. AllLanguages is independent of the record:
 * it works from a fixed table and depends only on where CdnFile places the pictures.
 */
#include "config/files/game_config_model.h"

#include "engine/data/describe.h"

using Model = GameConfigModel;

// These names belong to this type alone. videoAdsRewardLife is also a name in GameConfigModel,
// where it is tied to a different member, so setting one leaves the other as it was.
DESCRIBE(ConfigCoinData) {
  field("linkSongData", &ConfigCoinData::linkSongData);
  field("linkLevelConfig", &ConfigCoinData::linkLevelConfig);
  field("linkQuestConfig", &ConfigCoinData::linkQuestConfig);
  field("eventName", &ConfigCoinData::eventName);
  field("videoAdsRewardLife", &ConfigCoinData::videoAdsRewardLife);
}

// A new setting needs both a member in the class and a line here; without the line the description
// doesn't know it. The compiler checks the member on the right but not the string on the left, so
// a misspelled string builds and simply goes by the wrong name. Removing a member breaks the build
// here, which shows the line that has to go as well.
DESCRIBE(GameConfigModel) {
  field("usingFirebaseConfig", &Model::usingFirebaseConfig);
  field("usesnowingame", &Model::usesnowingame);
  field("localizeConfigSong", &Model::localizeConfigSong);
  field("listPercenABTestBtnPlayHome", &Model::listPercenABTestBtnPlayHome);
  field("cacheimgcross", &Model::cacheimgcross);
  // Several names in this table have odd spellings, such as Offser, Distan, PERPECT, limmit and
  // Frebase. They are what existing text has to use. Correcting a string here without changing
  // that text as well cuts the setting off from its value, while a member alone can be renamed
  // freely.
  field("rubyLessThanToshowOffser", &Model::rubyLessThanToshowOffser);
  field("USING_CODE_ONOFF_MULTI_TOUCH", &Model::USING_CODE_ONOFF_MULTI_TOUCH);
  field("IS_SERVER_TIME", &Model::IS_SERVER_TIME);
  field("IS_QUEST_LOGIN", &Model::IS_QUEST_LOGIN);
  field("AlwayshowFullAds", &Model::AlwayshowFullAds);
  field("unityAndroidID", &Model::unityAndroidID);
  field("unityIOSID", &Model::unityIOSID);
  field("nativead_android", &Model::nativead_android);
  field("videoAdsRewardRuby", &Model::videoAdsRewardRuby);
  field("videoAdsRewardRubyLimitTime", &Model::videoAdsRewardRubyLimitTime);
  field("videoAdsRewardLife", &Model::videoAdsRewardLife);
  field("dataCoinAbtest", &Model::dataCoinAbtest);
  // The next nine lines are three sets of the same three names: one without a number, one ending
  // in 1 and one ending in 2. Each is a member of its own, so a change meant for all sets has to
  // be made three times.
  field("listlimitTouchFalseUp", &Model::listlimitTouchFalseUp);
  field("listlimitTouchFalseDown", &Model::listlimitTouchFalseDown);
  field("listDistanSyncConfig", &Model::listDistanSyncConfig);
  field("listlimitTouchFalseUp1", &Model::listlimitTouchFalseUp1);
  field("listlimitTouchFalseDown1", &Model::listlimitTouchFalseDown1);
  field("listDistanSyncConfig1", &Model::listDistanSyncConfig1);
  field("listlimitTouchFalseUp2", &Model::listlimitTouchFalseUp2);
  field("listlimitTouchFalseDown2", &Model::listlimitTouchFalseDown2);
  field("listDistanSyncConfig2", &Model::listDistanSyncConfig2);
  field("levelShowOnboarding", &Model::levelShowOnboarding);
  field("enableSwichPlayBtnHome", &Model::enableSwichPlayBtnHome);
  field("listPercenABTestOnBoardingSonglist", &Model::listPercenABTestOnBoardingSonglist);
  field("listPercenABTestConfigSong2", &Model::listPercenABTestConfigSong2);
  field("listPercenABTestVideoOnboarding", &Model::listPercenABTestVideoOnboarding);
  field("listConfigSong2", &Model::listConfigSong2);
  field("useBackupGamePlay", &Model::useBackupGamePlay);
  field("listVolumeOP2", &Model::listVolumeOP2);
  field("listABSmooth", &Model::listABSmooth);
  field("abTestPercent_Aug2Themes", &Model::abTestPercent_Aug2Themes);
  field("defaultThemes", &Model::defaultThemes);
  field("percentDiscount", &Model::percentDiscount);
  field("enableTapStream", &Model::enableTapStream);
  field("tapStreamAccountName", &Model::tapStreamAccountName);
  field("tapStreamSDKSecret", &Model::tapStreamSDKSecret);
  field("freeStorageForContinue", &Model::freeStorageForContinue);
  // Names in capitals, here and below, are ordinary members and not constants. Their values can
  // differ once ConfigManager::configs points to another record, so code that copies one early
  // keeps the old value.
  field("MAXFPS", &Model::MAXFPS);
  field("REFRESH_SYNC_SAVE_DATA_TIME", &Model::REFRESH_SYNC_SAVE_DATA_TIME);
  field("COFF_UPDATE_TIME_SERVER", &Model::COFF_UPDATE_TIME_SERVER);
  field("TIME_DISCONNECT_ALLOW", &Model::TIME_DISCONNECT_ALLOW);
  field("TIME_SYNC_LIMIT", &Model::TIME_SYNC_LIMIT);
  field("FILE_LOCAL_CONFIG_SONGDATA", &Model::FILE_LOCAL_CONFIG_SONGDATA);
  field("FILE_LOCAL_CONFIG_LEVEL", &Model::FILE_LOCAL_CONFIG_LEVEL);
  field("FILE_LOCAL_CONFIG_QUEST", &Model::FILE_LOCAL_CONFIG_QUEST);
  field("FILE_LOCAL_CONFIG_LEVEL_REWARD", &Model::FILE_LOCAL_CONFIG_LEVEL_REWARD);
  field("FILE_LOCAL_CONFIG_DAILY_REWARD", &Model::FILE_LOCAL_CONFIG_DAILY_REWARD);
  field("ConfigSongData_Link", &Model::ConfigSongData_Link);
  field("ConfigSongData_Link2", &Model::ConfigSongData_Link2);
  field("ConfigSurvey_Link", &Model::ConfigSurvey_Link);
  field("ConfigUserLevel_Link", &Model::ConfigUserLevel_Link);
  field("ConfigQuest_Link", &Model::ConfigQuest_Link);
  field("ConfigLevelReward_Link", &Model::ConfigLevelReward_Link);
  field("ConfigDailyReward_Link", &Model::ConfigDailyReward_Link);
  field("configSongPack_url", &Model::configSongPack_url);
  field("localizationURL", &Model::localizationURL);
  field("crosspromotion", &Model::crosspromotion);
  field("localizeConfig", &Model::localizeConfig);
  field("TIME_SMOOTH_BEGIN", &Model::TIME_SMOOTH_BEGIN);
  field("TIME_SMOOTH_END", &Model::TIME_SMOOTH_END);
  field("AUDIO_DELAY_MIDI", &Model::AUDIO_DELAY_MIDI);
  field("AUDIO_DELAY_PLAY", &Model::AUDIO_DELAY_PLAY);
  field("TIME_DELAY_INTERRUPT", &Model::TIME_DELAY_INTERRUPT);
  field("DELAY_TIME_FOR_SYNC", &Model::DELAY_TIME_FOR_SYNC);
  field("ANDROID_ADD_DISTANCE", &Model::ANDROID_ADD_DISTANCE);
  field("PERPECT_MODE", &Model::PERPECT_MODE);
  field("PERPECT_LINE", &Model::PERPECT_LINE);
  field("PERPECT_LOCATION", &Model::PERPECT_LOCATION);
  field("PERPECT_LOCATION_Y_SPRITE", &Model::PERPECT_LOCATION_Y_SPRITE);
  field("TIME_MAXIMUM_SKIP_NOTE", &Model::TIME_MAXIMUM_SKIP_NOTE);
  field("DISTANCE_PERFECT", &Model::DISTANCE_PERFECT);
  field("DISTANCE_GOOD", &Model::DISTANCE_GOOD);
  field("DISTANCE_WITH_NOTE", &Model::DISTANCE_WITH_NOTE);
  // Read by other code as ConfigManager::Instance()->configs->SCORE_PERFECT, so renaming the
  // member reaches well beyond this table.
  field("SCORE_PERFECT", &Model::SCORE_PERFECT);
  field("SCORE_GREAT", &Model::SCORE_GREAT);
  field("SCORE_GOOD", &Model::SCORE_GOOD);
  field("SCORE_BAD", &Model::SCORE_BAD);
  field("NOTE_CENTER", &Model::NOTE_CENTER);
  field("KEY_AUDIO_LATENCY", &Model::KEY_AUDIO_LATENCY);
  field("DEFAULT_AUDIO_LATENCY", &Model::DEFAULT_AUDIO_LATENCY);
  field("FACTOR_PERFECT", &Model::FACTOR_PERFECT);
  field("FACTOR_GREAT", &Model::FACTOR_GREAT);
  field("FACTOR_GOOD", &Model::FACTOR_GOOD);
  field("ConfigArtistDiscoveryURL", &Model::ConfigArtistDiscoveryURL);
  field("kidModeAvatarConfigs", &Model::kidModeAvatarConfigs);
  field("ENABLE_LOG_ANALYTICS", &Model::ENABLE_LOG_ANALYTICS);
  field("ENABLE_APPFLYER", &Model::ENABLE_APPFLYER);
  field("ENABLE_FACEBOOK", &Model::ENABLE_FACEBOOK);
  field("ENABLE_CHARTBOOST", &Model::ENABLE_CHARTBOOST);
  field("ENABLE_OFFERWALL", &Model::ENABLE_OFFERWALL);
  field("ENABLE_LOCALPUSH", &Model::ENABLE_LOCALPUSH);
  field("ENABLE_ORVANALYTIC", &Model::ENABLE_ORVANALYTIC);
  field("ENABLE_REMOVE_OLDSONGS", &Model::ENABLE_REMOVE_OLDSONGS);
  field("lastNoteTutorial", &Model::lastNoteTutorial);
  field("step2NoteTutorial", &Model::step2NoteTutorial);
  field("IS_USE_GM", &Model::IS_USE_GM);
  field("sessionTime", &Model::sessionTime);
  field("REWARD_FIRST_TIME_LOGIN", &Model::REWARD_FIRST_TIME_LOGIN);
  field("lives_exchange_values", &Model::lives_exchange_values);
  field("lives_exchange_prices", &Model::lives_exchange_prices);
  field("lives_exchange_values_coin", &Model::lives_exchange_values_coin);
  field("coins_exchange_values", &Model::coins_exchange_values);
  field("startingPriceToContinue", &Model::startingPriceToContinue);
  field("enableTips", &Model::enableTips);
  field("tipsKey", &Model::tipsKey);
  field("valueContinue", &Model::valueContinue);
  field("overlapValue", &Model::overlapValue);
  // Read by ConfigManager::GetEffectAudio. -1 leaves the choice to a draw for each player; any
  // other value settles it for everyone who has this configuration, whatever they drew before, and
  // only 0 makes that method return true.
  field("abTestChangePitchGameplay", &Model::abTestChangePitchGameplay);
  // The share, out of 100, of new draws that come out as 1: 0 gives nobody a 1 and 100 gives
  // everybody one. It has no effect on players whose draw is already stored, nor while the setting
  // above is something other than -1.
  field("abTestChangePitchGameplayPercent", &Model::abTestChangePitchGameplayPercent);
  field("limmitReportQuestInOneSession", &Model::limmitReportQuestInOneSession);
  field("IS_CHECK_HARDDISK", &Model::IS_CHECK_HARDDISK);
  field("scoreRangeForShowFriend", &Model::scoreRangeForShowFriend);
  field("tilesRangeForShowNextFriend", &Model::tilesRangeForShowNextFriend);
  field("defaultAbFriendInGame", &Model::defaultAbFriendInGame);
  field("minScoreForShow", &Model::minScoreForShow);
  field("percentShop", &Model::percentShop);
  field("timeOutLoading", &Model::timeOutLoading);
  field("throwTimeOnline", &Model::throwTimeOnline);
  field("gachaKeyQuality", &Model::gachaKeyQuality);
  field("cacheBoundDifficulty", &Model::cacheBoundDifficulty);
  field("fanpageClick", &Model::fanpageClick);
  field("isShowProgressScoreInGame", &Model::isShowProgressScoreInGame);
  field("isEnableMakingOnline", &Model::isEnableMakingOnline);
  field("onAutoModeOnline", &Model::onAutoModeOnline);
  field("isShowElo", &Model::isShowElo);
  field("levelShowOnboardingOnline", &Model::levelShowOnboardingOnline);
  field("timeoutFirebaseConfig", &Model::timeoutFirebaseConfig);
  field("getFrebase", &Model::getFrebase);
  // Songs and song packs each have a separate kid entry beside the usual one. They are different
  // members, so a change to one doesn't carry over to the other.
  field("songDataConfigs", &Model::songDataConfigs);
  field("songKidDataConfigs", &Model::songKidDataConfigs);
  field("levelDataConfigs", &Model::levelDataConfigs);
  field("songPackDataConfigs", &Model::songPackDataConfigs);
  field("songPackKidConfigs", &Model::songPackKidConfigs);
  field("artistDiscoveryConfigs", &Model::artistDiscoveryConfigs);
  field("tutorialConfigs", &Model::tutorialConfigs);
}

// Defaulted outside the class, this counts as a constructor written by hand, so even
// GameConfigModel() doesn't set the members to zero first. A new number or bool therefore needs
// its own initial value in the class, or it starts out undefined.
GameConfigModel::GameConfigModel() = default;

// Each entry is a name and a picture's address with "#" between them: the French row gives
// "French#" followed by CdnFile("icon/france.png"). Whoever takes an entry apart should cut at the
// first "#", so a name must not contain one.
std::vector<std::string> GameConfigModel::AllLanguages() {
  // The second column is the picture's file name without its ending, not a language or country
  // code, which is why "england", "russian" and "indo" stand side by side. Both Chinese rows share
  // one picture. A row needs both strings: a missing one would be a null pointer, which
  // std::string can't be built from.
  static constexpr const char* kLanguages[][2] = {
      {"English", "england"},
      {"French", "france"},
      {"German", "germany"},
      {"Spanish", "spain"},
      {"Portuguese", "portugal"},
      {"Japanese", "japan"},
      {"Russian", "russian"},
      {"Korean", "korean"},
      {"Italian", "italy"},
      {"Chinese (Simplified)", "china"},
      {"Chinese (Traditional)", "china"},
      {"Indonesian", "indo"},
      {"Turkish", "turkish"},
      {"Vietnamese", "vietnam"},
  };
  // Built anew on each call, so a caller may change its copy. The 14 entries keep the order of the
  // table, and moving a row changes the position of those after it.
  std::vector<std::string> languages;
  for (const auto& [name, flag] : kLanguages) {
    // The table holds plain character pointers, which can't be joined with +, so each is made a
    // std::string first.
    languages.push_back(std::string(name) + "#" + CdnFile("icon/" + std::string(flag) + ".png"));
  }
  return languages;
}
