/*
 * Keeps one record for each song id across the song tables, so that code with nothing but a number
 * can learn a song's unlock type, genre and home table. Register fills the index and notes in
 * TotalIDConfig which ids a table brought; CleanSongType takes those same ids out again.
 * GetSongDataItem reads the record first, then goes to the table that songConfigType names for the
 * full song.
 */
#include "catalogue/songs/config_song_data_summary.h"

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/data/text.h"
#include "game.h"

DESCRIBE_ENUM(SongConfigType) {
  value("Main", SongConfigType::Main);
  value("Genre", SongConfigType::Genre);
  value("Package", SongConfigType::Package);
  value("Special", SongConfigType::Special);
  value("Online", SongConfigType::Online);
  value("Amazon", SongConfigType::Amazon);
  value("SongShard", SongConfigType::SongShard);
  value("QRD", SongConfigType::QRD);
  value("None", SongConfigType::None);
}

ConfigSongDataSimple::ConfigSongDataSimple(const ConfigSongDataItem& song, SongConfigType table)
    : ID(song.id),
      songName(song.songName),
      singerName(song.singerName),
      genre(ToLower(song.genre)),
      songUnlockType(song.Types_S()),
      songConfigType(table),
      singerID(song.artistId),
      qrdId(song.qrdID),
      countryCode(song.country) {}

const ConfigSongDataSimple* ConfigSongDataSummary::Find(int id) const {
  const auto* entry = listSongDataSimple_.Find(id);
  return entry ? entry->get() : nullptr;
}

void ConfigSongDataSummary::Register(std::span<const Song> songs, SongConfigType table) {
  // The old songs must go first, or they would count as taken below and keep their old records.
  // This also erases the table's id list, so the reference to it is taken afterwards.
  CleanSongType(table);
  std::vector<int>& ids = TotalIDConfig[table];
  for (const Song& song : songs) {
    auto& entry = listSongDataSimple_[song->id];
    // Whoever registers an id first keeps it: if Main brought 12, a Genre table with 12 neither
    // changes the record nor gets 12 into its own list.
    if (entry) continue;
    entry =
        song->summaryRecord ? std::move(song->summaryRecord) : std::make_shared<ConfigSongDataSimple>(*song);
    // A ready record may name another kind, and one made here starts as Main, so the kind is set
    // in both cases.
    entry->songConfigType = table;
    ids.push_back(song->id);
  }
}

void ConfigSongDataSummary::ClearData() {
  listSongDataSimple_.clear();
  TotalIDConfig.clear();
}

void ConfigSongDataSummary::CleanSongType(SongConfigType table) {
  const auto ids = TotalIDConfig.find(table);
  if (ids == TotalIDConfig.end()) return;
  LogInfo("Remove count = " + std::to_string(ids->second.size()));
  for (const int id : ids->second) listSongDataSimple_.Remove(id);
  TotalIDConfig.erase(ids);
}

bool ConfigSongDataSummary::isSongAvailable(int id) const {
  const ConfigSongDataSimple* entry = Find(id);
  if (!entry) return false;
  // These types depend on an album having the song; while there is no album table, they count as
  // available.
  switch (entry->songUnlockType) {
    case SongTypes::PACK:
    case SongTypes::PACK_POPULAR:
    case SongTypes::PACK_POPULAR_NOR:
    case SongTypes::AMAZON_PRIME: {
      const std::shared_ptr<ConfigSongPack> packs = ConfigManager::Instance()->configSongPack;
      return !packs || packs->GetPackContanSongId(std::to_string(id));
    }
    default: return true;
  }
}

ConfigSongDataSummary::Song ConfigSongDataSummary::GetSongDataItem(int id) const {
  const ConfigSongDataSimple* entry = Find(id);
  if (!entry) return nullptr;
  const Ref<ConfigManager> config = ConfigManager::Instance();
  const auto in = [id](const std::shared_ptr<ConfigSongData>& table) {
    return table ? table->GetSongDataItemById(id) : nullptr;
  };
  switch (entry->songConfigType) {
    case SongConfigType::Main: return in(config->configSongData());
    case SongConfigType::Genre: return in(config->configGenreSong());
    case SongConfigType::Online: return in(config->configOnlineSong());
    case SongConfigType::SongShard: return in(config->configSongShard());
    case SongConfigType::Amazon: {
      const auto packs = config->configSongPack;
      const auto pack = packs ? packs->GetPackById(ConfigSongPackItem::kAmazonSongs) : nullptr;
      if (!pack) {
        LogError("album for amazon not exist");
      } else if (pack->ChildSongItems) {
        // Amazon songs are sought in the album's own list, so none is found until ChildSongItems
        // has been filled.
        for (const Song& song : *pack->ChildSongItems) {
          if (song->id == id) return song;
        }
      }
      return nullptr;
    }
    default:
      LogError("SongConfigType is not define: " + std::string(EnumName(entry->songConfigType)));
      return nullptr;
  }
}

bool ConfigSongDataSummary::CheckSonglistAvailable(std::span<const int> ids) const {
  // An empty list counts as not available, though all_of alone would give true for it.
  return !ids.empty() && std::all_of(ids.begin(), ids.end(), [this](int id) { return GetSongDataItem(id); });
}

std::vector<ConfigSongDataSummary::Song> ConfigSongDataSummary::ListSongDataByGenre(
    std::string_view genre, SongConfigType table) const {
  std::vector<Song> songs;
  for (const auto& [id, entry] : listSongDataSimple_) {
    // The record's genre was put in lower case and is compared as it stands, so "Pop" misses what
    // "pop" finds.
    if (entry->genre == genre && (table == SongConfigType::None || entry->songConfigType == table))
      songs.push_back(GetSongDataItem(id));
  }
  return songs;
}

void ConfigSongDataSummary::SetIgnoreQRD(std::span<const int> ids) {
  // The flag lives in the record and goes with it when CleanSongType drops it, so this belongs
  // after Register. Unknown ids are passed over.
  for (const int id : ids) {
    if (const auto* entry = listSongDataSimple_.Find(id)) (*entry)->ignoreQRD = true;
  }
}

bool ConfigSongDataSummary::IsUsingQRD(int id) const {
  const ConfigSongDataSimple* entry = Find(id);
  return !entry || !entry->ignoreQRD;
}

void ConfigSongDataSummary::RemoveSongFromMainList(int id) {
  listSongDataSimple_.Remove(id);
  // The id must leave the list too. Otherwise another table could register it later, and the next
  // cleaning of Main would remove that table's record.
  if (const auto ids = TotalIDConfig.find(SongConfigType::Main); ids != TotalIDConfig.end())
    std::erase(ids->second, id);
}
