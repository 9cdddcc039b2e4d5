// Songs that the content service found, kept for later runs.

#include "base/files/file_utilities.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "config/config_manager.h"
#include "engine/files/files.h"
#include "engine/time/routine.h"
#include "navigation/scene_manager.h"

namespace {

constexpr const char *kSearchFile = "cache_search_song", *kDiscoveryFile = "cache_discovery_song";
constexpr double kSaveEvery = 10;  // seconds

// The constant is there for the calls in its initializer. The third name is that of the list which
// the rights filter writes.
const bool kBridgeFilesReserved = [] {
  for (const char* name : {kSearchFile, kDiscoveryFile, "cache_filtered_song"}) ReserveFileName(name);
  return true;
}();

bool IsPlayOn() {
  return HoldsField(Cantrels::SceneManager::Instance()->CurrentScene());
}

// With what a copy leaves out.
std::shared_ptr<const ConfigSongDataItem> Frozen(const ConfigSongDataItem& song) {
  const std::shared_ptr<ConfigSongDataItem> copy = song.Clone();
  copy->country = song.country;
  copy->autoContentSpeed = song.autoContentSpeed;
  copy->manualContentSpeed = song.manualContentSpeed;
  return copy;
}

struct ReadCaches {
  std::vector<std::pair<std::string, std::shared_ptr<ConfigSongDataItem>>> songs;
  OrderedMap<std::string, std::vector<std::string>> discovery;
};

// Any thread. A file that isn't there, or doesn't read, brings nothing.
ReadCaches ReadCacheFiles() {
  ReadCaches read;
  const std::string songs = FileUtilities::LoadFile(kSearchFile).value_or("");
  const Json::Parsed json = Json::Parse(FileUtilities::DecodeData(songs));
  // An empty text means that there was no file, which is no error. The songs are stored encoded,
  // the discovery lists as plain JSON.
  if (!json && !songs.empty()) LogError("data null: " + std::string(kSearchFile));
  for (const auto& [key, row] : json.value.members()) {
    auto song = std::make_shared<ConfigSongDataItem>();
    if (ReadJson(row, *TypeInfo::Of<ConfigSongDataItem>(), song.get()))
      read.songs.emplace_back(key, std::move(song));
  }
  if (const auto text = FileUtilities::LoadFile(kDiscoveryFile)) ReadJsonText(*text, read.discovery);
  return read;
}

}  // namespace

// ---- Files

void QRDHelper::SaveCacheSearch() {
  // During play nothing is written, but the flags stay set, so the first call after it catches up.
  if (!IsPlayOn()) WriteCaches();
  if (Music::QRD::QRDSDK::IsInitialized()) Music::QRD::QRDSDK::Instance()->GetCacheSongData().SaveData();
}

void QRDHelper::WriteCaches() {
  const auto write = [this](const char* name, bool& flag, auto makeText) {
    // The flag is cleared before the work starts, so a change that comes during the writing sets
    // it again and goes into the next file.
    if (!std::exchange(flag, false)) return;
    ++writing_;
    const auto isWritten = std::make_shared<bool>(false);
    RunInBackground([=] { *isWritten = FileUtilities::SaveFile(makeText(), name).has_value(); },
                    [self = Ref(this), &flag, isWritten] {
                      // The flag is a member of the helper, so it may be touched only after this
                      // check. A failed write sets it again, and the next save retries.
                      if (!self) return;
                      --self->writing_;
                      if (!*isWritten) flag = true;
                    });
  };
  if (needSaveSearch) {
    const auto songs = std::make_shared<std::vector<std::shared_ptr<const ConfigSongDataItem>>>();
    songs->reserve(cacheSearchSong.size());
    // Takes the frozen copies, since the text is made in the background while screens may write
    // into the songs themselves.
    for (const auto& [key, filed] : cacheSearchSong) songs->push_back(filed.asFound);
    write(kSearchFile, needSaveSearch, [songs] {
      Json all = Json::Object();
      for (const auto& song : *songs)
        all.members().emplace_back(song->GetCorrectSongId(),
                                   WriteJson(*TypeInfo::Of<ConfigSongDataItem>(), song.get()));
      return FileUtilities::EncodeData(all.Dump());
    });
  }
  if (needSaveDiscovery)
    write(kDiscoveryFile, needSaveDiscovery, [lists = cacheDiscovery] { return WriteJson(lists).Dump(); });
}

// What has been found in this run stays beside what the files bring.
Routine QRDHelper::LoadCaches(Then then) {
  // Changes of this run go to the disk first, and the reading waits until no write is under way,
  // so it can't meet a half-written file.
  WriteCaches();
  const auto isWritten = [this] { return writing_ == 0; };
  co_await Until(isWritten);
  ReadCaches read = co_await InBackground(ReadCacheFiles);
  for (const auto& [key, song] : read.songs) {
    // A song found in this run is newer than the one in the file, so it wins.
    if (!cacheSearchSong.Has(key)) File(song);
  }
  for (auto& [genre, keys] : read.discovery) {
    if (!cacheDiscovery.Has(genre)) cacheDiscovery.Set(genre, std::move(keys));
  }
  // Loading can happen more than once, but the saving loop must run only once.
  if (!std::exchange(isAutoSaving_, true)) StartRoutine(AutoSave());
  if (then) then();
}

Routine QRDHelper::AutoSave() {
  while (true) {
    co_await Seconds(kSaveEvery);
    SaveCacheSearch();
  }
}

// ---- Songs

void QRDHelper::File(const Song& song) {
  // The copy is frozen now, so what is written into the song later doesn't reach the file.
  cacheSearchSong.Set(song->GetCorrectSongId(), {song, Frozen(*song)});
  if (!song->qrdID.empty()) byContentId_[song->qrdID] = song;
}
void QRDHelper::Unfile(const std::string& key) {
  const Filed* const filed = cacheSearchSong.Find(key);
  if (!filed) return;
  // This must come before Remove: filed points into the entry that goes away there.
  byContentId_.erase(filed->song->qrdID);
  cacheSearchSong.Remove(key);
  needSaveSearch = true;
}

void QRDHelper::CheckSongSearchForCache(const Songs& songs) {
  const auto table = ConfigManager::Instance()->configSongData();
  for (const Song& song : songs) {
    // Songs of the main table are found there first, so they aren't kept a second time.
    if (table && table->GetSongDataItemById(song->id, song->qrdID)) continue;
    File(song);
    needSaveSearch = true;
  }
}

void QRDHelper::CheckSongSearchDiscovery(const Songs& songs, const std::string& genre) {
  CheckSongSearchForCache(songs);
  // Creates the list where the genre is new. Keys already in it keep their place, and only a new
  // one makes the file due for saving.
  std::vector<std::string>& keys = cacheDiscovery[genre];
  for (const Song& song : songs) {
    const std::string& key = song->GetCorrectSongId();
    if (std::ranges::find(keys, key) != keys.end()) continue;
    keys.push_back(key);
    needSaveDiscovery = true;
  }
}

QRDHelper::Songs QRDHelper::GetSongsForDiscovery(const std::string& genre) {
  Songs songs;
  std::vector<std::string>* const keys = cacheDiscovery.Find(genre);
  if (!keys) return songs;
  // One pass both collects the songs and drops the keys whose song has been unfiled. With keys 12,
  // 15 and 40, and 15 gone, it returns two songs, gone is 1 and the shortened list is saved later.
  const size_t gone = std::erase_if(*keys, [&](const std::string& key) {
    const Filed* const filed = cacheSearchSong.Find(key);
    if (filed) songs.push_back(filed->song);
    return !filed;
  });
  if (gone > 0) needSaveDiscovery = true;
  return songs;
}

// Looks in the main table, then under the number, then under the content id. File never enters an
// empty content id, so an empty qrdId finds nothing in the last step.
QRDHelper::Song QRDHelper::GetSongDataFromCache(int songId, const std::string& qrdId) const {
  if (const auto table = ConfigManager::Instance()->configSongData()) {
    if (Song song = table->GetSongDataItemById(songId, qrdId)) return song;
  }
  if (songId > 0) {
    if (const Filed* const filed = cacheSearchSong.Find(std::to_string(songId))) return filed->song;
  }
  const auto found = byContentId_.find(qrdId);
  return found == byContentId_.end() ? nullptr : found->second;
}

QRDHelper::Song QRDHelper::GetSongDataFromSimple(const ConfigSongDataSimple& simple) const {
  // A song with a number is filed under it as text, 12 as "12"; without one the content id is the
  // key.
  const Filed* const filed = cacheSearchSong.Find(simple.ID >= 1 ? std::to_string(simple.ID) : simple.qrdId);
  return filed ? filed->song : nullptr;
}

// The songs are shared with the cache, not copied: what a caller changes in them shows up in later
// lookups, though not in the file.
QRDHelper::Songs QRDHelper::CachedSongs() const {
  Songs songs;
  for (const auto& [key, filed] : cacheSearchSong) songs.push_back(filed.song);
  return songs;
}
