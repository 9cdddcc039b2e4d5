/*
 * Loads the game's tables, such as songs, albums and rewards, and hands them to their readers. A
 * step method picks address and version, BeginSongs or BeginTable adds the reader, and Begin runs
 * Load inside Finish under an entry in listConfig. Load prefers a text from the device, downloads
 * otherwise, and waits for isStartLazy_ before it reads. OnFrame closes the round once all entries
 * are parsed. While the mode changes, songs and albums gather in switch_ until EndSwitch puts them
 * in together.
 */
#include "catalogue/lazy_config_loader.h"

#include "analytics/small_trackers.h"
#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "base/util/path_utilities.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

DESCRIBE(LazyConfigLoader) {}

LazyConfigQuestions& AskedByLazyConfig() {
  return PerRun<LazyConfigQuestions>();
}

namespace {

constexpr const char* kShippedFolder = "GameJSONData/";
constexpr double kPatience = 6;  // seconds for a table while the player looks on as the mode changes

GameConfigModel& Game() {
  return *ConfigManager::Instance()->configs;
}
GameVersionModel Versions() {
  const auto known = ConfigManager::Instance()->versionsData;
  // Before the versions are known a default model stands in, so callers needn't check for null.
  return known ? *known : GameVersionModel();
}
const KVBConfig& ContentService() {
  return ABTestManager::Instance()->ABTestKVB();
}
std::string TestData(ABName test) {
  return AbtestController::Instance()->GetDataOptionAb(test);
}
std::string ByCountry(const LinkConfig& links) {
  return LazyConfigLoader::GetLinkConfigByCountry(GeoLocationManager::GetCountryCode(), ABName::NONE, links,
                                                  "");
}

// A path alone counts from the server of the settings.
bool IsServed(const std::string& url) {
  return Resources2::IsAbsoluteURL(url) || !Resources2::Api()->config().urlConfig.webPath.empty();
}

// Copies the table that the game ships with to the device.
std::string TakeShipped(const std::string& name, const std::string& developerKey) {
  // The name is noted even if the game turns out to ship no such table. An empty key leaves the
  // preferences alone.
  if (!developerKey.empty()) preferences().SetText(developerKey, name);
  const Ref<TextAsset> shipped = LoadResource<TextAsset>(kShippedFolder + name);
  if (!shipped) return "";
  // An empty table is not saved, so it can't replace what the device holds. The text is returned
  // as it is stored, and callers decode it.
  if (shipped->text.empty()) {
    LogWarning("Invalid embed data in Resources: " + name);
  } else {
    FileUtilities::SaveFile(shipped->text, name);
  }
  return shipped->text;
}

// As it is stored under that name on the device, else in the game.
std::string StoredText(const std::string& name, const std::string& developerKey) {
  if (!FileUtilities::OutsideName(name)) return "";
  if (const auto kept = FileUtilities::LoadFile(name)) {
    // An empty file on the device doesn't count; the shipped table is taken instead and saved over
    // it.
    if (!kept->empty()) return *kept;
    LogWarning("Invalid local cached data: " + name);
  }
  return TakeShipped(name, developerKey);
}

}  // namespace

// ---- Names and addresses

std::string LazyConfigLoader::GetLinkConfigByCountry(std::string_view country, ABName test,
                                                     const LinkConfig& links, const std::string& defaultURL) {
  // The test's address wins over the country's, and the default is used only when both are
  // missing.
  if (const std::string tested = TestData(test); !tested.empty()) return tested;
  const LinkConfig::Data* const found = links.GetDataWithCoutryCode(country);
  return found ? found->url : defaultURL;
}

std::string LazyConfigLoader::GetLocalFileName(std::string_view url, int version) {
  return PathUtilities::GetFileNameInUrl(url, std::to_string(version));
}

std::string LazyConfigLoader::KeptAddress(const std::string& url, const std::string& version) {
  // "songs.csv" at version 7 becomes "songs.csv#7". At version 8 the key differs, so the older
  // copy is not found and the table is fetched anew.
  return url + "#" + version;
}

std::string LazyConfigLoader::GetLocalData(const std::string& fileName, const std::string& developerKey) {
  return FileUtilities::DecodeData(StoredText(fileName, developerKey));
}

// ---- Loads

void LazyConfigLoader::BeginSwitch(bool isToNormalMode) {
  // What an earlier switch still loads is no longer wanted: two song lists would come in any order.
  StopAllRoutines();
  // The stopped routines will never mark their entries as parsed, and OnFrame would wait for them
  // forever.
  listConfig.clear();
  IsUsingLazyConfigLoader = true;
  switch_ = {.isToNormalMode = isToNormalMode};
  hasSwitched_ = false;
  // Remembered so that AbandonSwitch, or an EndSwitch without songs, can put the flag back.
  wereKidsListsIn_ = whoPlays().areChildsSongsIn;
}

void LazyConfigLoader::TellCalmMoment() {
  if (IsInstanceValid() && Instance()->IsUsingLazyConfigLoader) Instance()->SetIsStartLazyLoading(true);
}

void LazyConfigLoader::AbandonSwitch() {
  StopAllRoutines();
  listConfig.clear();
  // Songs and albums read so far lie only in switch_, so dropping it leaves the lists in
  // ConfigManager as they were.
  switch_.reset();
  IsUsingLazyConfigLoader = isStartLazy_ = false;
  whoPlays().areChildsSongsIn = wereKidsListsIn_;
}

// Songs and albums go in together: the one would else belong to a grown-up, the other to a child.
Routine LazyConfigLoader::EndSwitch(Switch read) {
  using namespace Orvane::SongManager;
  const auto hasSongs = [&read] { return read.songs && !read.songs->isEmpty(); };
  // On the way to normal mode there is a second chance: if songs or albums are missing, both are
  // loaded through SongListManager and AlbumManager. The change to kid mode has no such fallback.
  if (read.isToNormalMode && !(hasSongs() && read.albums)) {
    whoPlays().areChildsSongsIn = true;
    // One for each of the two loads below; each takes one off when it calls back, and the wait
    // ends at 0.
    const auto coming = std::make_shared<int>(2);
    SongListManager::LoadMainSongList([coming] { --*coming; }, this);
    AlbumManager::LoadAlbum([coming](bool) { --*coming; }, this);
    const auto areThere = [coming] { return *coming == 0; };
    co_await Until(areThere);
    // Taking the lists out empties the waiting place. Only the gaps are filled, so a table that
    // the switch did read is kept.
    const WaitingLists usual = std::exchange(waitingLists(), {});
    if (!hasSongs()) read.songs = usual.songs;
    if (!read.albums) read.albums = usual.albums;
  }
  // Songs are required. Without them nothing has been replaced yet, the flag goes back and
  // hasSwitched_ stays false.
  if (!hasSongs()) {
    whoPlays().areChildsSongsIn = wereKidsListsIn_;
    co_return LogWarning("The songs stay: those of the other mode can't be had");
  }
  ConfigManager& holder = *ConfigManager::Instance();
  // From here to the end there is no co_await, so no other routine runs between the flag, the
  // cleared data and the new lists.
  whoPlays().areChildsSongsIn = !read.isToNormalMode;
  holder.ClearSongData();
  AskedByLazyConfig().clearContentState();
  holder.configSongPack = read.albums;
  holder.SetConfigSongData(read.songs);
  // In kid mode no step loads online songs, so this sets none.
  holder.SetConfigOnlineSong(read.onlineSongs);
  hasSwitched_ = true;
}

void LazyConfigLoader::TakeSongs(std::shared_ptr<ConfigSongData> table) {
  // Where the table goes is decided when it has been read, not when its step began. The cast gives
  // both branches the type void.
  switch_ ? void(switch_->songs = std::move(table))
          : ConfigManager::Instance()->SetConfigSongData(std::move(table));
}

bool LazyConfigLoader::TakeAlbums(const std::string& text) {
  const auto table = std::make_shared<ConfigSongPack>();
  // Returning false makes Load treat the text as damaged. An empty table counts as such, so it
  // can't replace the albums in use.
  if (!table->AppendConfigFromData(text) || table->isEmpty()) return false;
  (switch_ ? switch_->albums : ConfigManager::Instance()->configSongPack) = table;
  return true;
}

void LazyConfigLoader::SwitchToNormalMode() {
  // Must come before the steps: it stops all routines, and it creates the switch_ that TakeSongs
  // and TakeAlbums fill.
  BeginSwitch(true);
  OnStep5_1_ConfigSong_real();
  OnStep5_6_DownloadConfigSongPack();
  OnStep5_10_DownloadConfigOnlineSongs();
}

void LazyConfigLoader::SwitchToKidMode() {
  BeginSwitch(false);
  PlayerDataService::Instance()->ResetCommonVar();
  OnStep5_1_ConfigSong_kid();
  OnStep5_6_DownloadConfigSongPackKid();
  OnStep5_14_KidModeAvatarConfig();
}

void LazyConfigLoader::LazyDownloadAndParseConfigData() {
  IsUsingLazyConfigLoader = true;
  OnStep5_6_DownloadConfigSongPack();
  OnStep5_10_DownloadConfigOnlineSongs();
  OnStep5_13_ArtistDiscoveryConfig();
  if (ABTestManager::Instance()->ABTestWordHunt().enabled) OnStep5_15_WordHuntConfig();
  if (ABTestManager::Instance()->EnableCosmeticShop()) OnStep5_2_DownloadConfigCosmeticShop();
}

void LazyConfigLoader::OnFrame() {
  if (!IsUsingLazyConfigLoader || !isStartLazy_) return;
  // An empty list passes as well, so a round in which no step had anything to load ends here at
  // once.
  if (!std::all_of(listConfig.begin(), listConfig.end(),
                   [](const auto& step) { return step.second.isParsed; }))
    return;
  if (switch_) {
    constexpr const char* kName = "EndSwitch";
    // The ending gets an entry of its own, so the next frames wait for it like for a step. switch_
    // is emptied when it starts, which leads the following pass to the end of the round below.
    listConfig[kName] = {};
    StartRoutine(Finish(EndSwitch(*std::exchange(switch_, {})), kName), kName);
    return;
  }
  // Flags and list are reset before NextLazyParseConfig, so nothing that it starts is wiped.
  IsUsingLazyConfigLoader = isStartLazy_ = false;
  listConfig.clear();
  LogV2::LogEnd(LogType::Log, LogV2Type::LOG_CONFIG);
  NextLazyParseConfig();
}

void LazyConfigLoader::BeginSongs(Step step, std::function<void(std::shared_ptr<ConfigSongData>)> install) {
  // No address is a valid answer: an empty table goes in at once, without an entry to wait for.
  if (step.url.empty()) return install(std::make_shared<ConfigSongData>());
  // The function is a coroutine that uses its captured `install` after waiting. It stays valid
  // because Load keeps the whole step in its own frame until the reading is over.
  step.take = [install = std::move(install)](std::string text, std::shared_ptr<bool> taken) -> Routine {
    const auto table = std::make_shared<ConfigSongData>();
    const std::function<void(bool)> noCallback;
    co_await table->ManualParseDataSequence(std::move(text), noCallback);
    *taken = table->HasSongs();
    // Leaving `taken` false is the sign for Load to drop a local copy and download.
    if (!*taken) co_return LogError("Fail to parse Configdata");
    co_await NextFrame();  // what becomes of a large table is work for a frame of its own
    install(table);
  };
  Begin(std::move(step));
}

void LazyConfigLoader::BeginTable(Step step, Question<bool(const std::string& text)> install) {
  // Without a reader no step begins, so nothing is downloaded and OnFrame has nothing to wait for.
  if (!install) return LogV2::Log(LogV2Type::LOG_CONFIG, "nobody reads the table of " + step.name);
  step.take = [install = std::move(install)](std::string text, std::shared_ptr<bool> taken) -> Routine {
    *taken = install(text);
    co_return;
  };
  Begin(std::move(step));
}

void LazyConfigLoader::Begin(Step step) {
  LogV2::LogAppend(step.about + ": url link with \n" + step.url);
  // A step that is begun again replaces its earlier run; two of them would write to the same
  // entry.
  StopRoutine(step.name);
  StepConfig& config = listConfig[step.name] = {};
  if (step.localName.empty()) step.localName = GetLocalFileName(step.url, step.version);
  config.configURL = step.url;
  config.localName = step.localName;
  config.versionID = step.version;
  // Copied first, because the step is moved into Load in the same call that still needs its name.
  const std::string name = step.name;
  StartRoutine(Finish(Load(std::move(step)), name), name);
}

// Whatever goes wrong on the way: the switch waits for each of its steps.
Routine LazyConfigLoader::Finish(Routine load, std::string name) {
  try {
    co_await std::move(load);
  } catch (...) {
    LogCurrentException(name);
  }
  // Means that the step has ended, not that its table was taken. It is set after an exception too,
  // or one bad table would hold up the whole round.
  listConfig[name].isParsed = true;
}

// What was fetched, else what came with the game or was fetched by an earlier one. Of such a table the copy
// counts that is of the wanted version.
std::string LazyConfigLoader::KeptText(const Step& step) {
  if (const auto fetched = KeptDownloads::Find(step.KeptAddress())) return *fetched;
  // Without a shipped version to compare with, the file of that name is taken as it is.
  if (!step.shipped || !FileUtilities::OutsideName(step.localName))
    return StoredText(step.localName, step.developerKey);
  const auto settings = GameSettingInitial::Instance();
  const int shipped = settings->VersionFromResource().*step.shipped;
  // The shipped table is copied if it is newer than the one of the earlier game, or if the file or
  // its noted version is missing. The version is noted only when there was text to copy.
  if ((settings->VersionOldLocal().*step.shipped < shipped || !FileUtilities::IsFileExist(step.localName) ||
       !preferences().Has(step.versionPreference)) &&
      !TakeShipped(step.localName, step.developerKey).empty())
    preferences().SetInt(step.versionPreference, shipped);
  // With version 5 on the device and 5 wanted the file is used; with 6 wanted the result is empty
  // and Load downloads. The -1 stands for no noted version.
  const bool isWanted = preferences().GetInt(step.versionPreference, -1) == step.version;
  return isWanted ? FileUtilities::LoadFile(step.localName).value_or("") : "";
}

Routine LazyConfigLoader::Load(Step step) {
  const std::string stored = KeptText(step);
  const auto decode = [stored] { return FileUtilities::DecodeData(stored); };
  std::string text = co_await InBackground(decode);
  // With a local text the first pass of the loop reads it and the second downloads. Without one
  // both passes may download, the second only if the first text couldn't be read.
  bool isLocal = !text.empty(), isDamaged = false;
  const auto taken = std::make_shared<bool>(false);
  const auto mayRead = [this] { return isStartLazy_ && !IsBusyParse(); };

  // What doesn't read, from wherever it came, is fetched once more.
  for (int attempt = 0; attempt < 2 && !*taken; ++attempt) {
    if (!isLocal) {
      if (!IsServed(step.url)) {
        // After a damaged local copy there is still the shipped table to try below. Otherwise the
        // step just ends.
        if (isDamaged) break;
        co_return LogInfo("Nobody serves " + step.url + ": the game goes on with its own");
      }
      const auto download = Resources2::Load_Web<std::string>(step.url).asset();
      const double latest = Time().GameTime() + kPatience;
      const auto isOver = [this, download, latest] {
        // The time limit holds only during a switch, when the player is waiting: begun at 100
        // seconds, it gives up after 106. Other downloads take as long as they need.
        return download->IsDone() || (switch_ && Time().GameTime() > latest);
      };
      co_await Until(isOver);
      // A failed or late download is not repeated here; the second pass is for text that arrived
      // and didn't read.
      if (!download->isComplete()) break;
      text = *download->loadedData()->text;
    }
    listConfig[step.name].isDownloaded = true;
    listConfig[step.name].isLocal = isLocal;
    co_await Until(mayRead);
    const auto reading = std::make_shared<char>();
    // Marks that a table is being read. The local reference lasts to the end of this pass,
    // including the extra frame after the reading.
    parsing_ = reading;
    // The text is copied, not moved, because a fresh download is stored from it at the end.
    co_await step.take(text, taken);
    co_await NextFrame();
    if (*taken || !std::exchange(isLocal, false)) continue;
    isDamaged = true;
    // Both local copies are removed, so that KeptText can't return the damaged text again and gets
    // to the shipped table instead.
    KeptDownloads::Drop(step.KeptAddress());
    if (FileUtilities::OutsideName(step.localName)) FileUtilities::DeleteFile(step.localName);
  }
  if (!*taken)
    LogError("Could not re download and reparse data, escape here, " + step.name + " url " + step.url);
  // Only worth trying if a local copy was damaged: with none at all, KeptText had already found
  // nothing to use.
  if (!*taken && isDamaged) {
    text = FileUtilities::DecodeData(KeptText(step));  // what the game ships with
    isLocal = true;
    co_await Until(mayRead);
    if (!text.empty()) co_await step.take(text, taken);
  }
  if (!*taken) co_return;
  LogV2::LogAppend("Finish Parse: " + step.name);
  // A text from the device needs no second copy there.
  if (isLocal) co_return;
  // Runs only after the table was taken, so an unreadable download is not kept. The text is
  // encoded first, since Load decodes what KeptText returns.
  const auto keep = [address = step.KeptAddress(), text] {
    return KeptDownloads::Keep(address, FileUtilities::EncodeData(text));
  };
  co_await InBackground(keep);
}

// ---- Steps

void LazyConfigLoader::OnStep5_1_ConfigSong_real() {
  Step step{
      .name = "Step5_1_ConfigSong_real", .about = "CONFIG SONG", .developerKey = PreferenceKey::kSongAddress};
  // An enabled content service decides address and version alone; countries, tests and suggestions
  // are not asked.
  if (const KVBConfig& content = ContentService(); content.enable) {
    step.url = content.urlMainSong;
    step.version = content.versionMain;
  } else {
    const std::string country = GeoLocationManager::GetCountryCode();
    const LinkConfig& links = Game().songDataConfigs;
    step.url = GetLinkConfigByCountry(country, ABName::AB_SONG_CONFIG3, links, Game().DEFAULT_SONG_URL());
    // The first answer serves as the default here, so it remains when neither AB_SONG_CONFIG4 nor
    // the country has an address.
    step.url = GetLinkConfigByCountry(country, ABName::AB_SONG_CONFIG4, links, step.url);
    const SongSuggestionOption& suggestion = ConfigManager::Instance()->SongSuggestionOption();
    if (suggestion.isInAbtest && !suggestion.urlSongList.empty()) step.url = suggestion.urlSongList;
    IDFAHelper::RefreshSongDataURL(step.url);
    const AbtestController& tests = *AbtestController::Instance();
    LogV2::Log(LogV2Type::LOG_CONFIG, "CONFIG SONG: url link with [AB_SONG_CONFIG3][" +
                                          std::to_string(tests.GetOptionAb(ABName::AB_SONG_CONFIG4)) + "]\n" +
                                          step.url);
    // The later choice wins: a suggested list replaces the address found above, and an
    // AB_LEVEL_BOT option of 0 or more replaces that too.
    if (tests.GetOptionAb(ABName::AB_LEVEL_BOT) >= 0) {
      LogV2::Log(LogV2Type::LOG_CONFIG, "CONFIG SONG: url link with [AB_LEVEL_BOT]\n" + step.url);
      step.url = TestData(ABName::AB_LEVEL_BOT);
    }
    step.version = Versions().ConfigSongData_Version;
  }
  BeginSongs(std::move(step), [this](auto table) { TakeSongs(std::move(table)); });
}

void LazyConfigLoader::OnStep5_1_ConfigSong_kid() {
  constexpr const char* kKey = "GM_KID_SONG_CONFIG";
  const std::string url = GetLinkConfigByCountry(GeoLocationManager::GetCountryCode(), ABName::NONE,
                                                 Game().songKidDataConfigs, Game().DEFAULT_KID_SONG_URL());
  preferences().SetText(kKey, url);
  BeginSongs({.name = "Step5_1_ConfigSong_kid",
              .about = "CONFIG KID SONG",
              .url = url,
              .version = Versions().ConfigSongDataKid_Version,
              .developerKey = kKey},
             [this](auto table) { TakeSongs(std::move(table)); });
}

void LazyConfigLoader::OnStep5_10_DownloadConfigOnlineSongs() {
  // Only logs. The empty address is passed on, and BeginSongs answers it with an empty table.
  if (ConfigManager::Instance()->configsFrb->defaultConfig.new_online_song_url.empty())
    LogV2::Log(LogV2Type::LOG_CONFIG, "OnlineSong url is NULL! ----> SKIP to Step6");
  BeginSongs({.name = "Step5_10_DownloadConfigOnlineSongs",
              .about = "Step5_10: DownloadConfigOnlineSongs",
              .url = ConfigManager::Instance()->configsFrb->defaultConfig.new_online_song_url,
              .version = Versions().ConfigOnlineSong_Version,
              .developerKey = "GM_CONFIG_ONLINE_SONG"},
             [this](auto table) {
               switch_ ? void(switch_->onlineSongs = std::move(table))
                       : ConfigManager::Instance()->SetConfigOnlineSong(std::move(table));
             });
}

void LazyConfigLoader::OnStep5_9_DownloadConfigGenreSong() {
  std::string url = TestData(ABName::AB_TAB_GENRE_V2);
  // Asked only when the test gives no address. The table goes straight to ConfigManager, even
  // during a switch.
  if (url.empty()) url = AskedByLazyConfig().genreSongUrl();
  BeginSongs({.name = "Step5_9_DownloadConfigGenreSong",
              .about = "Step5_9_DownloadConfigGenreSongcon",
              .url = url,
              .version = Versions().ConfigGenreSong_Version,
              .developerKey = "GM_GENRE_SONG"},
             [](auto table) { ConfigManager::Instance()->SetConfigGenreSong(std::move(table)); });
}

void LazyConfigLoader::OnStep5_6_DownloadConfigSongPack() {
  Step step{.name = "Step5_6_DownloadConfigSongPack",
            .about = "CONFIG SONG PACK",
            .versionPreference = GameConst::PREF_CONFIG_SONGPACK_VERSION,
            .developerKey = PreferenceKey::kSongPackAddress};
  if (const KVBConfig& content = ContentService(); content.enable) {
    step.url = content.urlSongpack;
    step.version = content.versionPack;
  } else {
    step.url = ByCountry(Game().songPackDataConfigs);
    // The last one found wins: if both 46 and 45 have an address, that of 45 is used.
    for (const int album : {46, 45}) {
      if (const std::string promoted = AskedByLazyConfig().promotedAlbums(album); !promoted.empty())
        step.url = promoted;
    }
    step.version = Versions().ConfigUserSongPack_Version;
    // Set only here. With the content service it stays unset, and KeptText then takes the stored
    // file without comparing versions.
    step.shipped = &GameVersionModel::ConfigUserSongPack_Version;
  }
  BeginTable(std::move(step), [this](auto& text) { return TakeAlbums(text); });
}

void LazyConfigLoader::OnStep5_6_DownloadConfigSongPackKid() {
  BeginTable({.name = "Step5_6_DownloadConfigSongPackKid",
              .about = "CONFIG KID SONG PACK",
              .url = ByCountry(Game().songPackKidConfigs),
              .version = Versions().ConfigKidSongPack_Version,
              .versionPreference = GameConst::PREF_CONFIG_SONGPACK_KID_VERSION,
              .shipped = &GameVersionModel::ConfigKidSongPack_Version,
              .developerKey = "GM_SONGPACK_KID_CONFIG"},
             [this](auto& text) { return TakeAlbums(text); });
}

void LazyConfigLoader::OnStep5_13_ArtistDiscoveryConfig() {
  Step step{.name = "Step5_13_ArtistDiscoveryConfig",
            .about = "Step5_13: ArtistDiscoveryConfig",
            .versionPreference = GameConst::PREF_ARTIST_DISCOVEY_VERSION,
            .developerKey = PreferenceKey::kArtistAddress};
  if (const KVBConfig& content = ContentService(); content.enable) {
    step.url = content.urlArtist;
    step.version = content.versionArtist;
  } else {
    step.url = ByCountry(Game().artistDiscoveryConfigs);
    step.version = Versions().ConfigArtistDiscovery_Version;
    step.shipped = &GameVersionModel::ConfigArtistDiscovery_Version;
  }
  // The reader is supplied from elsewhere; as long as it is unset, BeginTable leaves the step out.
  BeginTable(std::move(step), AskedByLazyConfig().artists);
}

void LazyConfigLoader::OnStep5_14_KidModeAvatarConfig() {
  BeginTable({.name = "Step5_14_KidModeAvatarConfig",
              .about = "Step5_14: KidModeAvatarConfig",
              .url = Game().kidModeAvatarConfigs,
              .version = Versions().ConfigKidModeAvatar_Version,
              .versionPreference = GameConst::PREF_KID_MODE_AVATAR_VERSION,
              .shipped = &GameVersionModel::ConfigKidModeAvatar_Version,
              .developerKey = "GM_KID_MODE_AVATAR_CONFIG"},
             AskedByLazyConfig().kidModeAvatars);
}

void LazyConfigLoader::OnStep5_15_WordHuntConfig() {
  BeginTable({.name = "Step5_15_WordHuntConfig",
              .about = "Step5_15: WordHuntConfig",
              .url = ABTestManager::Instance()->ABTestWordHunt().linkUrl,
              .version = Versions().ConfigWordHunt_Version,
              .versionPreference = GameConst::PREF_WORD_HUNT_VERSION,
              .shipped = &GameVersionModel::ConfigWordHunt_Version,
              .developerKey = PreferenceKey::kArtistAddress},
             AskedByLazyConfig().wordHunt);
}

void LazyConfigLoader::OnStep5_2_DownloadConfigCosmeticShop() {
  const ABCosmeticShop& shop = ABTestManager::Instance()->CosmeticShop();
  BeginTable({.name = "Step5_2_DownloadConfigCosmeticShop",
              .about = "CONFIG COSMETIC SHOP",
              .url = shop.url,
              .version = shop.version,
              .versionPreference = GameConst::Pref_Quest_Version,
              .shipped = &GameVersionModel::ConfigCosmeticShop_version},
             AskedByLazyConfig().cosmeticShop);
}

// Describes the step without starting it, so that the download and TakeKeptRewards look for the
// same file and version. The file name is fixed, and the version is noted in the preferences
// instead.
LazyConfigLoader::Step LazyConfigLoader::LevelRewards() {
  return {.name = "Step5_4_DownloadConfigLevelReward",
          .about = "CONFIG LEVEL REWARD",
          .url = Game().ConfigLevelReward_Link,
          .version = Versions().ConfigLevelReward_version,
          .versionPreference = GameConst::PREF_CONFIG_LEVEL_REWARD_VERSION,
          .shipped = &GameVersionModel::ConfigLevelReward_version,
          .localName = Game().FILE_LOCAL_CONFIG_LEVEL_REWARD};
}
LazyConfigLoader::Step LazyConfigLoader::DailyRewards() {
  return {.name = "Step5_5_DownloadConfigDailyReward",
          .about = "CONFIG DAILY REWARD",
          .url = Game().ConfigDailyReward_Link,
          .version = Versions().ConfigDailyReward_version,
          .versionPreference = GameConst::PREF_CONFIG_DAILY_REWARD_VERSION,
          .shipped = &GameVersionModel::ConfigDailyReward_version,
          .localName = Game().FILE_LOCAL_CONFIG_DAILY_REWARD};
}

void LazyConfigLoader::OnStep5_4_DownloadConfigLevelReward() {
  BeginTable(LevelRewards(), AskedByLazyConfig().levelRewards);
}
void LazyConfigLoader::OnStep5_5_DownloadConfigDailyReward() {
  BeginTable(DailyRewards(), AskedByLazyConfig().dailyRewards);
}

void LazyConfigLoader::TakeKeptRewards() {
  // Works at once and without a download. An empty or unreadable text gives way to the shipped
  // table, which is also saved over the file on the device.
  const auto take = [](const Step& step, const LazyConfigQuestions::Install& install) {
    const std::string kept = FileUtilities::DecodeData(KeptText(step));
    if (install && (kept.empty() || !install(kept)))
      install(FileUtilities::DecodeData(TakeShipped(step.localName, "")));
  };
  take(LevelRewards(), AskedByLazyConfig().levelRewards);
  take(DailyRewards(), AskedByLazyConfig().dailyRewards);
}
