// Orders and counts that follow from the song tables and what was played. Nothing of it is saved.
#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "playerdata/player_data_service.h"
#include "playerdata/song_key.h"
#include "playerdata/who_plays.h"

namespace {

using History = std::unordered_map<std::string, int64_t>;

// Sorts the rows by when they were last played, the longest ago first. A song that the history
// lacks counts as time 0, so it stands before those with a later time, and the stable sort leaves
// such songs in table order. With A played at 50, B never and C at 20, the result is B, C, A. A
// null table gives an empty order.
std::vector<SongRow> PlayedLast(const std::vector<SongRow>* rows, const History& history) {
  if (!rows) return {};
  std::vector<std::pair<int64_t, SongRow>> order;
  order.reserve(rows->size());
  for (const SongRow& row : *rows) {
    // History is keyed by std::string, so the key is made into one for the lookup.
    const auto played = history.find(std::string(AskedByProfile().song(*row).key));
    order.emplace_back(played == history.end() ? 0 : played->second, row);
  }
  std::stable_sort(order.begin(), order.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<SongRow> sorted;
  sorted.reserve(order.size());
  for (auto& [time, row] : order) sorted.push_back(std::move(row));
  return sorted;
}

// Equal counts keep the order of the map: a 2, b 5, c 2 becomes b, a, c.
template <class Id>
std::vector<std::pair<Id, int>> MostFirst(const OrderedMap<Id, int>& counts) {
  std::vector<std::pair<Id, int>> sorted(counts.begin(), counts.end());
  std::stable_sort(sorted.begin(), sorted.end(),
                   [](const auto& a, const auto& b) { return a.second > b.second; });
  return sorted;
}

}  // namespace

// Rebuilds the orders and counts from nothing, so it can run again after the tables or the profile
// have changed. Without the main table the artist and genre counts stay empty, while packs are
// still counted from their own song keys.
void PlayerDataService::BuildCacheCategoryPosition() {
  const ProfileNeighbours& asked = AskedByProfile();
  PlayerDataModel& profile = GetPlayerData();
  History history;
  // ListSongPlayed returns the newest entries first and emplace keeps the first value of a key, so
  // a song listed twice gets its latest time. Songs that the list has cut off for length count as
  // unplayed here.
  for (const SongHistoryData& played : profile.ListSongPlayed())
    history.emplace(SongKey(played.songID, played.qrdID), played.lastTimePlayed);
  const std::vector<SongRow>* const songs = asked.mainSongs();
  PopularPos = PlayedLast(asked.popularSongs(), history);
  OnlinePos = PlayedLast(asked.battleSongs(), history);

  TotalSongArtist.clear();
  playedByAlbum_.clear();
  playedByArtist_.clear();
  playedByGenre_.clear();
  if (songs) {
    for (const SongRow& row : *songs) {
      const SongFacts song = asked.song(*row);
      // This stands before the check for played songs because the artist's list holds all of their
      // rows, played or not.
      TotalSongArtist[std::string(song.artistId)].push_back(row);
      if (!profile.SongPlayed(song.key)) continue;
      ++playedByArtist_[song.artistId];
      for (const std::string& genre : song.genres) ++playedByGenre_[genre];
    }
  }
  for (const PackFacts& pack : asked.packs()) {
    const auto count = std::count_if(pack.songs.begin(), pack.songs.end(),
                                     [&](const std::string& key) { return profile.SongPlayed(key); });
    // Packs without a played song get no entry, so GetSortedAlbumPlayed leaves them out.
    if (count) playedByAlbum_.Set(pack.id, int(count));
  }
}

// Keeps both orders right after a play without a full rebuild: the song moves to the end, where
// the latest one belongs, and the rest keep their order. Playing B turns A, B, C, D into A, C, D,
// B. An order that lacks the song stays as it is.
void PlayerDataService::CaculateCategoryPosition(int, const SongRow& song) {
  if (!song) return;
  const ProfileNeighbours& asked = AskedByProfile();
  const std::string key(asked.song(*song).key);
  for (std::vector<SongRow>* order : {&PopularPos, &OnlinePos}) {
    const auto found = std::find_if(order->begin(), order->end(),
                                    [&](const SongRow& row) { return asked.song(*row).key == key; });
    if (found != order->end()) std::rotate(found, found + 1, order->end());
  }
}

std::vector<std::pair<int, int>> PlayerDataService::GetSortedAlbumPlayed() const {
  return MostFirst(playedByAlbum_);
}
std::vector<std::pair<std::string, int>> PlayerDataService::GetSortedArtistPlayed() const {
  return MostFirst(playedByArtist_);
}

// Gives the stars as stored, without the cap of 3 that GetTotalStar puts on each song.
int PlayerDataService::GetTotalStarWithSongId(const ConfigSongDataItem* song) {
  const PlayerDataModel::SongRecord record = GetSongData(song);
  return record ? record->star : 0;
}

// Songs with 1 to 5 stars, the most first, and equal ones in the order of the records. Stars of 0,
// 3, 5, 3 give 5, 3, 3.
std::vector<PlayerDataModel::SongId> PlayerDataService::GetMostProgressSong() {
  std::vector<PlayerDataModel::SongRecord> records;
  for (const auto& [key, record] : GetPlayerData().PlayerSongs()) {
    if (record->star >= 1 && record->star <= 5) records.push_back(record);
  }
  std::stable_sort(records.begin(), records.end(),
                   [](const auto& a, const auto& b) { return a->star > b->star; });
  std::vector<PlayerDataModel::SongId> songs;
  for (const PlayerDataModel::SongRecord& record : records) songs.emplace_back(record->id, record->qrdId);
  return songs;
}

// Reorders the shared main table in place, and only once. A call that returns early leaves the
// flag unset, so a later one can still do it.
void PlayerDataService::ArrangeSongBasedOnData() {
  const ProfileNeighbours& asked = AskedByProfile();
  std::vector<SongRow>* const songs = asked.mainSongs();
  if (areSongsArranged_ || !whoPlays().IsGrownUp() || !songs) return;
  if (GetPlayerData().PlayerSongCount() < 2) return;
  areSongsArranged_ = true;
  // Songs without a record, or with one that has neither a score nor the played flag, go to the
  // front. From `known` on stand the others, and both groups keep their order.
  const auto known = std::stable_partition(songs->begin(), songs->end(), [&](const SongRow& row) {
    const PlayerDataModel::SongRecord record = GetSongData(row.get());
    return !record || !(record->score >= 0 || record->played);
  });
  // Moves the known songs to just before the first unknown level song. With K for known and L for
  // level, K1, a, L, K2, b is first parted into a, L, b, K1, K2 and then becomes a, K1, K2, L, b.
  // Without an unknown level song both iterators are equal and the known ones stay last.
  const auto level =
      std::find_if(songs->begin(), known, [&](const SongRow& row) { return asked.song(*row).isLevel; });
  std::rotate(level, known, songs->end());
}

SongRow PlayerDataService::GetTodaySOTD() {
  const PlayerDataModel& profile = GetPlayerData();
  const std::optional<LocalTime> first = profile.FirstDateSOTD();
  if (!first) return nullptr;
  // Both times are cut to their dates, so the index steps at midnight and not 24 hours after the
  // first visit. The first date itself is day 0.
  const int64_t day = (TimeManager::Instance()->GameTime().Date().ticks - first->Date().ticks) / kTicksPerDay;
  const std::string* const today = profile.sotdList.Find(int(day));
  const std::optional<PlayerDataModel::SongId> song = PlayerDataModel::ReadSongId(today ? *today : "");
  return song ? AskedByProfile().findSong(SongKey(song->first, song->second)) : nullptr;
}

// Reaching levelShowBottomBar is enough to show the bar, as only lower levels hide it. Dev mode
// shows it at every level.
bool PlayerDataService::IsHideBottomBar() {
  return !GetDevMode() &&
         GetPlayerData().levelNew < ConfigManager::Instance()->configsFrb->levelShowBottomBar;
}
