/*
 * Holds the loaded configuration and prepares song tables as they are handed in. The setters pass
 * tables through the shared SongTableWork, which stamps them by kind and does the heavier work on
 * the main one. The remaining methods answer questions from those records, the A/B tests and the
 * preferences, and several keep their first answer. When such a question is first asked therefore
 * matters: the records it reads must be filled by then.
 */
#include "config/config_manager.h"

#include "base/files/file_utilities.h"
#include "base/util/string_utilities.h"
#include "config/abtest/abtest_controller.h"
#include "config/files/game_config_model.h"
#include "config/files/game_version_model.h"
#include "config/holder/song_table_work.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/data/value_reader.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"

SongTableWork& AskedByConfigManager() {
  return PerRun<SongTableWork>();
}

// The summary and the cosmetics shop come from SongTableWork, so that must be able to make them
// before the manager is built. versionsData stays null here.
ConfigManager::ConfigManager()
    : configs(std::make_shared<GameConfigModel>()),
      configsFrb(std::make_shared<GameConfigFirebase>()),
      spinoffConfig(std::make_shared<GameSpinoffConfig>()),
      ConfigSongDataSummary(AskedByConfigManager().newSummary()),
      CosmeticsShop(AskedByConfigManager().newCosmeticsShop()) {}

ConfigManager::~ConfigManager() = default;

// Resets the haptic flag, so a value set before the first frame is lost. A missing file is only
// logged and leaves the default pattern empty.
void ConfigManager::OnFirstFrame() {
  isLongNoteHapticSupport = false;
  const std::string path = ContentFolder() + "/LongNoteAhap.json";
  if (const auto text = FileUtilities::LoadFile(path, true)) {
    longNoteDefaultAHAP_ = *text;
  } else {
    LogInfo("xxx no file: " + path);
  }
}

// Null is allowed: it clears the main table and the shard, and the cache step is told of it as
// well.
void ConfigManager::SetConfigSongData(std::shared_ptr<ConfigSongData> table) {
  const SongTableWork& work = AskedByConfigManager();
  if (table) work.stamp(*table, SongConfigType::Main);
  // Stored before the steps below, so code they call that asks for configSongData() already gets
  // this table. They work on the same object, so their changes show through the stored pointer.
  configSongData_ = table;
  if (table) {
    work.SummarySongID(*table);
    work.FixWrongData(*table);
    work.FilterCountry(*table);
    work.FilterOutTutorialSongs(*table);
  }
  // Has to follow the filters, because the shard is made from the table as they leave it.
  SetConfigSongShard(table ? work.shardSongs(*table) : nullptr);
  work.cacheSongMainList(table);
}

// Stamps before the move, since a moved-from shared_ptr is empty and there would be nothing left
// to stamp. The online, shard and special setters keep the same order, and null clears the table.
void ConfigManager::SetConfigGenreSong(std::shared_ptr<ConfigSongData> table) {
  if (table) AskedByConfigManager().stamp(*table, SongConfigType::Genre);
  configGenreSong_ = std::move(table);
}

void ConfigManager::SetConfigOnlineSong(std::shared_ptr<ConfigSongData> table) {
  if (table) AskedByConfigManager().stamp(*table, SongConfigType::Online);
  configOnlineSong_ = std::move(table);
}

void ConfigManager::SetConfigSongShard(std::shared_ptr<ConfigSongData> table) {
  if (table) AskedByConfigManager().stamp(*table, SongConfigType::SongShard);
  configSongShard_ = std::move(table);
}

void ConfigManager::SetConfigSpecialSong(std::shared_ptr<ConfigSpecialSong> table) {
  if (table) AskedByConfigManager().stampSpecial(*table, SongConfigType::Special);
  configSpecialSong_ = std::move(table);
}

void ConfigManager::SetArtistAndGenreConfigData(std::shared_ptr<ConfigArtistAndGenreData> table) {
  artistAndGenre_ = std::move(table);
  // Uses the member, as the parameter was emptied by the move.
  if (artistAndGenre_) AskedByConfigManager().SplitArtistAndGenre(*artistAndGenre_);
}

void ConfigManager::ClearSongData() {
  configSongData_ = nullptr;
  configOnlineSong_ = nullptr;
  configSongPack = nullptr;
  // Gets a new object instead of null, so readers need no check. Whoever still holds the old
  // summary keeps the old contents.
  ConfigSongDataSummary = AskedByConfigManager().newSummary();
}

// The tab is stored before the event goes out, so a listener that reads CurrentSceneType() sees
// the new one. The event is sent even if the tab is the same as before.
void ConfigManager::SetCurrentSceneType(MergeSceneType tab) {
  currentSceneType_ = tab;
  switch (tab) {
    case MergeSceneType::ONLINE:
    case MergeSceneType::BATTLE_MODE: return onPlaceChanged("battle_mode");
    case MergeSceneType::DISCOVERY: return onPlaceChanged("discovery");
    case MergeSceneType::QUEST: return onPlaceChanged("mission");
    case MergeSceneType::COSMETIC_SHOP: return onPlaceChanged("shop");
    default: return onPlaceChanged("home");
  }
}

// The first call settles the plan for as long as the manager lives. Called before sotd_config is
// filled, it would fix the default plan.
const ABTestSongOfTheDay& ConfigManager::configSOTD() {
  if (songOfTheDay_) return *songOfTheDay_;
  // Puts the default plan in place first, so every early or failed way out below returns a valid
  // one.
  songOfTheDay_.emplace();
  const std::string& text = configsFrb->sotd_config;
  const Json::Parsed parsed = Json::Parse(text);
  // Empty text or a JSON null means that no plan was set, which is not logged as an error.
  if (text.empty() || (parsed && parsed.value.IsNull())) return *songOfTheDay_;
  // Starts with the parser's error and is overwritten by each problem of the reader, so the last
  // one is logged. Anything but empty rejects the plan.
  std::string fault = parsed.error;
  const auto note = [&fault](const std::string& path, const std::string& problem) {
    fault = path + ": " + problem;
  };
  ABTestSongOfTheDay plan;
  if (parsed)
    ValueReader({.textIsValue = true}, note).Read(parsed.value, *TypeInfo::Of<ABTestSongOfTheDay>(), &plan);
  // Half a plan for the songs would be worse than the usual one.
  if (fault.empty()) *songOfTheDay_ = std::move(plan);
  else LogError("Cant parse SOTD config " + fault);
  return *songOfTheDay_;
}

// Until the tests are ready each call works the answer out again in the same object, so a
// reference from an earlier call changes with it.
const SongSuggestionOption& ConfigManager::SongSuggestionOption() {
  const AbtestController& tests = *AbtestController::Instance();
  if (isSongSuggestionDrawn_) return songSuggestion_;
  isSongSuggestionDrawn_ = tests.init;  // an answer from before the tests are drawn isn't kept
  ::SongSuggestionOption& option = songSuggestion_ = {};
  // A negative option means that the player is not in this test, and the default option is
  // returned.
  if (tests.GetOptionAb(ABName::AB_SONG_SUGGESTION) < 0) return option;
  const std::string text = tests.GetDataOptionAb(ABName::AB_SONG_SUGGESTION);
  // The text is kind;number;list, the list being optional: "Ab_removelevel;5" gives that kind, 5
  // songs and no list. An unknown kind counts as Ab_levelpopup, and with more than three parts the
  // list is ignored.
  const std::vector<std::string> parts = Split(text, ';');
  if (parts.size() < 2) {
    LogError("Fail to parse data SongSuggestion " + text);
    return option;
  }
  using Kind = ::SongSuggestionOption::SuggestionOption;
  option.isInAbtest = true;
  option.optionSuggest = parts[0] == "Ab_removelevel"      ? Kind::Ab_removelevel
                         : parts[0] == "Ab_removecomplete" ? Kind::Ab_removecomplete
                                                           : Kind::Ab_levelpopup;
  option.numberSongSuggest = StringUtility::ToInt(parts[1]);
  if (parts.size() == 3) option.urlSongList = parts[2];
  return option;
}

// The test is asked only once support is set, so without it no AbtestController is needed.
bool ConfigManager::UseLongNoteHaptic() {
  return isLongNoteHapticSupport &&
         AbtestController::Instance()->GetOptionAb(ABName::AB_LONG_NOTE_HAPTIC) >= 0;
}

bool ConfigManager::GetEffectAudio() {
  constexpr const char* kDrawn = "EffectAudioPitchGameplay";
  // The configuration's value comes first and is not stored, then the player's earlier draw, then
  // a new draw. Going back to -1 in the configuration therefore brings an earlier draw back.
  int choice = configs->abTestChangePitchGameplay;
  if (choice == -1) choice = preferences().GetInt(kDrawn, -1);
  if (choice == -1) {
    // With a percentage of 30, draws 0 to 29 give 1 and 30 to 99 give 0. The result is stored, so
    // a later change of the percentage doesn't move this player.
    choice = Dice().Range(0, 100) < configs->abTestChangePitchGameplayPercent ? 1 : 0;
    preferences().SetInt(kDrawn, choice);
  }
  return choice == 0;
}
