/*
 * Gets a song table as text, parses it and reports through completed or failed. A local copy is
 * looked for first; without one the address is asked, and a text that parses is kept for the next
 * time. A null table means failure throughout, because Parse sets it only for a text with songs.
 * The routines hand locals to each other by reference, which holds because each caller awaits the
 * routine it starts.
 */
#include "startup/song_table_fetch.h"

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/preference_keys.h"
#include "base/util/helpers.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/files/zipit.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "engine/files/preferences.h"

namespace {

// None for a text without songs.
Routine Parse(std::string text, std::shared_ptr<ConfigSongData>& table) {
  const auto read = std::make_shared<ConfigSongData>();
  bool isRead = false;
  const std::function<void(bool)> done = [&isRead](bool hasSongs) { isRead = hasSongs; };
  co_await read->ManualParseDataSequence(std::move(text), done);
  if (isRead) table = read;
}

Routine ParseResource(const char* name, std::shared_ptr<ConfigSongData>& table) {
  const Ref<TextAsset> text = LoadResource<TextAsset>(name);
  if (text) co_await Parse(text->text, table);
}

// hasCome without bytes is a failed request. The callbacks share ownership, so it lives as long as
// one of them may still write to it.
struct Answer {
  std::optional<std::string> bytes;
  bool hasCome = false;
};

}  // namespace

Routine SongTableFetch::CheckAndLoadConfigSongCoroutine(SongTableFetch fetch) {
  const std::string keptAddress = LazyConfigLoader::KeptAddress(fetch.url, fetch.version);
  std::shared_ptr<ConfigSongData> table;
  std::string kept;
  if (fetch.usesLocalCache) {
    kept = FileUtilities::DecodeData(KeptDownloads::Find(keptAddress).value_or(""));
    const std::string name = Helpers::GetFileNameInUrl(fetch.url, fetch.version);
    if (kept.empty()) kept = LazyConfigLoader::GetLocalData(name, fetch.developerKey);
  }
  // Local text decides the outcome: if it doesn't parse, failed runs and the web is not asked.
  if (!kept.empty()) {
    co_await Parse(kept, table);
    table ? fetch.completed(table, "local") : fetch.failed("Data Invalid ", "local");
    co_return;
  }

  preferences().SetText(fetch.developerKey, fetch.url);
  std::string compression;
  const std::string address =
      fetch.checksCompression ? Helpers::ProcessURL(fetch.url, compression) : fetch.url;
  const auto answer = std::make_shared<Answer>();
  // An empty address starts no request, so there is nothing to wait for, and the missing bytes
  // lead to the failure branch below.
  if (!address.empty()) {
    Resources2::Load_Web<std::string>(address)
        .Set_OnComplete([answer](const std::string& bytes) {
          *answer = {bytes, true};
        })
        .Set_OnError([answer](const std::string&) { answer->hasCome = true; });
    const auto hasCome = [answer] { return answer->hasCome; };
    co_await Until(hasCome);
  }

  if (!answer->bytes) {
    if (fetch.triesUnpacked && fetch.checksCompression) {
      // With the check off, the next pass takes the address as it stands and can't come back here,
      // so there is one further try at most.
      fetch.checksCompression = false;
      co_await CheckAndLoadConfigSongCoroutine(std::move(fetch));
    } else {
      fetch.failed("Load data error:\n" + fetch.url, fetch.triesUnpacked ? "online" : "");
    }
    co_return;
  }
  const std::optional<std::string> text = compression.empty() ? answer->bytes : zipit::UnZip(*answer->bytes);
  if (text) co_await Parse(*text, table);
  // Only text that parsed is kept, since a kept text stops later calls from asking the web. This
  // happens even with usesLocalCache off, which only skips the reading.
  if (table) KeptDownloads::Keep(keptAddress, FileUtilities::EncodeData(*text));
  table ? fetch.completed(table, "online") : fetch.failed("Data invalid:\n" + fetch.url, "online");
}

Routine SpareSongLists::LoadPromoteSongList() {
  ConfigManager& holder = *ConfigManager::Instance();
  bool hasFailed = false;
  SongTableFetch fetch;
  fetch.url =
      Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPromotion.Config()->PromoteSongListURL;
  fetch.version = "0";
  fetch.developerKey = PreferenceKey::kSongAddress;
  fetch.completed = [&](auto table, auto&) { holder.configPromoteSongData = table; };
  fetch.failed = [&](auto&...) { hasFailed = true; };
  co_await SongTableFetch::CheckAndLoadConfigSongCoroutine(std::move(fetch));
  if (!hasFailed) co_return;
  LogError("FAIL to download promote song config ");
  std::shared_ptr<ConfigSongData> table;
  co_await ParseResource("promotesonglist", table);
  // If the shipped list can't be read either, the table that was there stays.
  if (table) holder.configPromoteSongData = table;
}

Routine SpareSongLists::LoadSonglistSafeMode(std::function<void()> then) {
  std::shared_ptr<ConfigSongData> table;
  co_await ParseResource("safe_mode_songlist", table);
  // Without a table, then does not run, so a caller must not count on it.
  if (!table) co_return;
  ConfigManager::Instance()->SetConfigSongData(table);
  ConfigManager::Instance()->configTutorialSongData = table;
  then();
}
