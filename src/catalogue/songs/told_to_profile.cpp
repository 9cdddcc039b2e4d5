// What the profile knows of songs.
#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/local_song.h"
#include "config/config_manager.h"
#include "engine/data/text.h"
#include "game.h"
#include "playerdata/profile_neighbours.h"

namespace {

// Gathers what the profile needs of a song, so that it can work without the song's own type. A
// song that is open anyway doesn't count as opened by video, even if it has that kind of
// unlocking.
SongFacts FactsOf(const ConfigSongDataItem& song) {
  return {.id = song.id,
          .qrdID = song.qrdID,
          .key = song.GetCorrectSongId(),
          .name = song.NameForEvents(),
          .artistId = song.artistId,
          .genres = song.SongGenres(),
          .levelUnlock = song.levelUnlock,
          .isLevel = song.Types_S() == SongTypes::LEVEL,
          .isOpenedByVideo = song.UnlockWithVideo() && song.levelUnlock != unlock_code::kOpen,
          .genre = song.genre,
          .index = song.GetIndexSong(),
          .isOwnFile = song.GetTypeData() == ItemSongType::LOCAL_SONG};
}

bool IsSpecial(const ConfigSongDataItem& song) {
  const std::shared_ptr<ConfigSongDataSummary> summary = ConfigManager::Instance()->ConfigSongDataSummary;
  // Without a summary, or for a song that it doesn't list, the answer is no.
  if (!summary) return false;
  const auto* const found = summary->ListSongDataSimple().Find(song.id);
  return found && (*found)->songConfigType == SongConfigType::Special;
}

// The new levelUnlock goes on a clone; the row in the table keeps its own.
SongRow CopyOf(const ConfigSongDataItem& song, int levelUnlock) {
  SongRow copy = song.Clone();
  copy->levelUnlock = levelUnlock;
  return copy;
}

// A bare pointer into the table, which doesn't keep it alive. It holds only while the
// configuration has that table, so ask again after a new list comes in.
std::vector<SongRow>* RowsOf(const std::shared_ptr<ConfigSongData>& table) {
  return table ? &table->records : nullptr;
}

SongRow FindSong(std::string_view key) {
  const std::shared_ptr<ConfigSongData> songs = ConfigManager::Instance()->configSongData();
  // A key that is no number gives 0 and is then looked up by its text; "12" is looked up as both.
  const int64_t number = ParseInt(key).value_or(0);
  // Tested before the cast, as 3000000000 would otherwise turn into some other int.
  if (number > INT32_MAX) return nullptr;
  SongRow song = songs ? songs->GetSongDataItemById(int(number), key) : nullptr;
  // Also reached when no list is installed yet: the catalogue is asked for songs that the main
  // list doesn't have.
  return song ? song : AskedByCatalogue().foundSong(int(number), key);
}

PackFacts FactsOfPack(const ConfigSongPackItem& pack) {
  return {.id = pack.id, .priceDiamond = pack.priceDiamond, .songs = pack.SongIDs()};
}

std::vector<PackFacts> Packs() {
  std::vector<PackFacts> facts;
  // The local pointer keeps the table alive through the loop, and with no table the result is
  // empty.
  if (const std::shared_ptr<ConfigSongPack> packs = ConfigManager::Instance()->configSongPack) {
    for (const auto& pack : *packs) facts.push_back(FactsOfPack(*pack));
  }
  return facts;
}

// Run as a start step, like the one for the configuration; the constant serves only to register
// it.
[[maybe_unused]] const bool toldToProfileRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  ProfileNeighbours& profile = AskedByProfile();
  profile.song = FactsOf;
  profile.ownSongRecord = [](int id) { return LocalSong::Instance().GetSongData(id); };
  profile.songTypeName = [](const ConfigSongDataItem& song) { return song.songTypeAnalyticsName(); };
  profile.isSpecialSong = IsSpecial;
  profile.copySong = CopyOf;
  profile.mainSongs = [] { return RowsOf(ConfigManager::Instance()->configSongData()); };
  // Not a table of its own: these are the `positions` of the main table, whose `records` mainSongs
  // gives.
  profile.popularSongs = []() -> std::vector<SongRow>* {
    const auto table = ConfigManager::Instance()->configSongData();
    return table ? &table->positions : nullptr;
  };
  profile.battleSongs = [] { return RowsOf(ConfigManager::Instance()->configOnlineSong()); };
  profile.findSong = FindSong;
  profile.pack = FactsOfPack;
  profile.packs = Packs;
});

}  // namespace
