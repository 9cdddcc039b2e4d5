// Takes out songs whose rights have ended. Only a clear answer of the service does that.

#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

using Music::QRD::LicenseCheckResponse;
using Music::QRD::QRDSDK;
using Music::QRD::SearchSongResponse;
using Music::QRD::SongData;

namespace {

constexpr const char *kFilteredFile = "cache_filtered_song", *kWindowStart = "start_cache";
constexpr size_t kMostIds = 100;  // in one request

// An answer without any of many songs comes from somebody who doesn't know them.
bool IsCredible(size_t found, size_t asked) {
  // None of 100 is no clear answer, but none of 1 is, since a single song may well be gone.
  return found > 0 || asked == 1;
}

// Those of the last check.
std::vector<int> IdsWithoutRights() {
  std::vector<int> ids;
  if (const std::optional<std::string> text = FileUtilities::LoadFile(kFilteredFile))
    ReadJsonText(*text, ids);
  return ids;
}

void TellOfFewerSongs() {
  // The positions are rebuilt before the message, so that whoever hears it finds the new ones.
  PlayerDataService::Instance()->BuildCacheCategoryPosition();
  MessageBus::Announce(Message(MessageBusType::SongListChanged));
}

}  // namespace

// Asks for the songs in batches and collects the answers in a shared Run, which the callbacks keep
// alive. Nothing is taken out until the last batch has ended, so the lists change once and not
// batch by batch.
void QRDHelper::FilterMainSongList(Then done) {
  struct Run {
    int number, open = 0;
    Songs withdrawn;
    // Read when the run begins, because TakeOut overwrites the file at its end.
    std::vector<int> before = IdsWithoutRights(), others;  // the latter aren't in this table
  };
  std::vector<std::unordered_map<std::string, Song>> batches;
  std::unordered_set<std::string_view> known;
  if (const auto table = ConfigManager::Instance()->configSongData()) {
    for (const Song& song : table->records) {
      // Songs without a content id can't be checked, and an id that several share is asked for
      // once. With 250 ids left there are batches of 100, 100 and 50.
      if (Trim(song->qrdID).empty() || !known.insert(song->qrdID).second) continue;
      if (batches.empty() || batches.back().size() == kMostIds) batches.emplace_back();
      batches.back().emplace(song->qrdID, song);
    }
  }
  const auto run = std::make_shared<Run>();
  run->number = ++filterRun_;
  // The full count must stand before the first request: if it grew with each one, a quick answer
  // could bring it to 0 and end the run early.
  run->open = int(batches.size());
  // Without a table there are no batches, so the lookups below can rely on the table. The stored
  // list stays as it was.
  if (batches.empty()) return done ? done() : void();
  for (const int id : run->before) {
    // Ids that this table lacks can't be checked now, so they are carried over into the new list.
    if (!ConfigManager::Instance()->configSongData()->GetSongDataItemById(id)) run->others.push_back(id);
  }
  const auto finishOne = [this, run, done] {
    if (--run->open > 0) return;
    // A newer run has raised filterRun_, so the older one changes nothing, but its caller is still
    // told that it is done.
    if (run->number == filterRun_) TakeOut(run->withdrawn, run->others);
    if (done) done();
  };
  for (const auto& batch : batches) {
    std::vector<std::string> ids;
    for (const auto& [id, song] : batch) ids.push_back(id);
    // Without a clear answer that of the last check holds.
    const auto keep = [run, batch, finishOne] {
      for (const auto& [id, song] : batch) {
        if (std::ranges::find(run->before, song->id) != run->before.end()) run->withdrawn.push_back(song);
      }
      finishOne();
    };
    const auto take = [run, batch, finishOne, keep](const LicenseCheckResponse& answer) {
      if (!answer.data) return keep();
      // What remains after the ids in the answer are erased has lost its rights: 98 known out of
      // 100 leave 2 to withdraw.
      auto left = batch;
      for (const std::string& id : *answer.data) left.erase(id);
      // Counts the ids that were really erased, so ids that nobody asked for don't make an answer
      // credible.
      if (!IsCredible(batch.size() - left.size(), batch.size())) return keep();
      for (const auto& [id, song] : left) run->withdrawn.push_back(song);
      finishOne();
    };
    const auto fail = [keep](const std::string& error) {
      LogWarning("The rights of some songs can't be checked: " + error);
      keep();
    };
    QRDSDK::Instance()->CheckLicenseByIds(std::move(ids), fail, take);
  }
}

void QRDHelper::TakeOut(const Songs& withdrawn, const std::vector<int>& others) {
  const ConfigManager& config = *ConfigManager::Instance();
  Json ids = Json::Array();
  for (const int id : others) ids.Add(id);
  for (const Song& song : withdrawn) {
    config.configSongData()->RemoveFromIndex(*song);
    if (config.ConfigSongDataSummary) config.ConfigSongDataSummary->RemoveSongFromMainList(song->id);
    // The file holds numbers, so a song without one is taken out for this run but not remembered.
    if (song->id >= 1) ids.Add(song->id);
  }
  // Written even when nothing was withdrawn, so that songs which have their rights back leave the
  // list.
  FileUtilities::SaveFile(ids.Dump(), kFilteredFile);
  if (withdrawn.empty()) return;
  if (config.configSongPack) config.configSongPack->RefreshAllPacks();
  TellOfFewerSongs();
}

void QRDHelper::FilterWhenOffline() {
  const ConfigManager& config = *ConfigManager::Instance();
  const auto table = config.configSongData();
  if (!table) return;
  bool hasChanged = false;
  for (const int id : IdsWithoutRights()) {
    if (const Song song = table->GetSongDataItemById(id)) table->RemoveFromLists(*song), hasChanged = true;
    // Done for ids that the table doesn't know as well, since the summary is a list of its own.
    if (config.ConfigSongDataSummary) config.ConfigSongDataSummary->RemoveSongFromMainList(id);
  }
  if (hasChanged) TellOfFewerSongs();
}

// Some of the songs that were found before, the next ones each time.
void QRDHelper::FilterOfflineCache() {
  const size_t count = cacheSearchSong.size();
  // The stored place may lie beyond a cache that has shrunk. With 200 stored and 150 songs the
  // window is empty, 0 is stored, and the next call begins at the front.
  const size_t start = std::min(size_t(std::max(preferences().GetInt(kWindowStart), 0)), count);
  const size_t end = std::min(start + kMostIds, count);
  // Stored before the request, so a failed one doesn't hold the window in place. 250 songs are
  // gone through as 0 to 99, 100 to 199 and 200 to 249, then from 0 again.
  preferences().SetInt(kWindowStart, end == count ? 0 : int(end));
  std::unordered_map<std::string, std::string> asked;  // content id to key
  size_t place = 0;
  for (const auto& [key, filed] : cacheSearchSong) {
    // A song without a content id takes up a place in the window but isn't asked for.
    if (place >= start && place < end && !filed.song->qrdID.empty()) asked.emplace(filed.song->qrdID, key);
    ++place;
  }
  if (asked.empty()) return;
  std::vector<std::string> ids;
  for (const auto& [id, key] : asked) ids.push_back(id);
  const auto take = [this, asked](const SearchSongResponse& answer) {
    auto left = asked;
    for (const SongData& song : answer.data) left.erase(song.id);
    if (!IsCredible(asked.size() - left.size(), asked.size())) return;
    // Unfile makes the file due for saving. The genre lists still hold the key until
    // GetSongsForDiscovery next goes through them.
    for (const auto& [id, key] : left) Unfile(key);
  };
  const auto fail = [](const std::string& error) { LogWarning("filter offline error: " + error); };
  // The limit is as large as the window, because songs cut off from the answer would look as if
  // they were gone.
  QRDSDK::Instance()
      ->SearchSong_ByIds(std::move(ids))
      .Limit(int(kMostIds))
      .OnSuccess(take)
      .OnError(fail)
      .Run();
}
