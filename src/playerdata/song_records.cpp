// The songs of the profile: results, checkpoints, favourites, history.
#include "config/abtest/ab_test_manager.h"
#include "engine/data/text.h"
#include "playerdata/player_data_model.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "playerdata/song_key.h"
#include "playerdata/who_plays.h"

namespace {

// AddSongPlayed may go past this length; ListSongPlayed cuts the list back after sorting, so the
// oldest entries are the ones that go.
constexpr size_t kLongestHistory = 120;

// A record goes with its song. The mode changes half a second before the songs do.
bool AreChilds() {
  return whoPlays().areChildsSongsIn;
}

// Limits what one song adds to a total: 5 counts as 3, and a negative number as 0.
int Counted(int stars) {
  return std::clamp(stars, 0, 3);
}

}  // namespace

// ---- Records

PlayerDataModel::SongRecords& PlayerDataModel::SongData() {
  // Methods that go through here follow the current mode. The totals at the end of the file read
  // new_song_data directly and don't.
  return AreChilds() ? new_song_data_kid : new_song_data;
}

// A null record is refused because the loops over the map dereference each one without a check.
void PlayerDataModel::SetSongData(std::string_view key, SongRecord record) {
  if (!record || key.empty()) return;
  SongData().Set(key, std::move(record));
  NeedSave();
}

void PlayerDataModel::ClearPlayerSongs() {
  new_song_data.clear();
  NeedSave();
}

// On a miss the output is set to null, so nothing from an earlier call remains in it. On a hit it
// shares the stored object, and changes made through it are changes to the profile.
bool PlayerDataModel::GetPlayerSongData(std::string_view key, SongRecord& record) const {
  const SongRecord* found = SongData().Find(key);
  record = found ? *found : nullptr;
  return found;
}
bool PlayerDataModel::GetPlayerSongData(int id, std::string_view qrdId, SongRecord& record) const {
  return GetPlayerSongData(SongKey(id, qrdId), record);
}
PlayerDataModel::SongRecord PlayerDataModel::GetPlayerSongData(int id, std::string_view qrdId) const {
  SongRecord record;
  GetPlayerSongData(id, qrdId, record);
  return record;
}

// A score of 0 counts as played. A record that SetUnlockMethod made has -1 until the first result
// arrives, so unlocking alone isn't enough.
bool PlayerDataModel::SongPlayed(std::string_view key) const {
  const SongRecord* record = SongData().Find(key);
  return record && (*record)->score >= 0;
}

// Goes by the flag that MarkSongPlayed sets, not by the score as SongPlayed does, so the two can
// differ for the same song.
std::vector<std::string> PlayerDataModel::GetPlayedSongIDs() const {
  std::vector<std::string> keys;
  for (const auto& [key, record] : SongData()) {
    if (record->played) keys.push_back(key);
  }
  return keys;
}

void PlayerDataModel::MarkSongPlayed(int id) {
  SongRecord record;
  if (!GetPlayerSongData(std::to_string(id), record)) return;
  // The record is shared with the map, so it needs no Set afterwards, only the save.
  record->played = true;
  ++record->playedCount;
  NeedSave();
}

void PlayerDataModel::SetUnlockMethod(const ConfigSongDataItem* song, UNLOCK_METHOD method,
                                      std::string_view songUnlockType) {
  if (!song) return;
  const SongFacts facts = AskedByProfile().song(*song);
  if (facts.key.empty()) return;
  // The lookup inserts an empty record for an unknown key. It is held by reference so that filling
  // it below fills the map; left null, it would break the loops over the records.
  SongRecord& record = SongData()[facts.key];
  if (!record) {
    record = std::make_shared<PlayerSongModel>(facts.id, 0, 0, -1, 0, false, std::string(facts.qrdID));
  }
  record->unlockMethod = method;
  record->songUnlockType = songUnlockType;
  NeedSave();
}

bool PlayerDataModel::IsUnlockSongByRewardAds() const {
  for (const auto& [key, record] : SongData()) {
    if (record->unlockMethod == UNLOCK_METHOD::REWARD_AD) return true;
  }
  return false;
}

// Takes in the result of a play and raises score, stars and crowns separately, so the stored bests
// can come from different plays. Returns true if one of them rose, the record is new or had no
// score yet, or isWatchRewarded changed.
bool PlayerDataModel::UpdateSongDataScore(int id, int crown, int star, int score, bool isWatchRewarded,
                                          std::string_view qrdId) {
  const SongKey key(id, qrdId);
  if (std::string_view(key).empty()) return false;
  const ProfileNeighbours& asked = AskedByProfile();
  const bool kid = AreChilds();
  // The score comes in with the multiplier applied: 900 at a multiplier of 3 has a base of 300.
  // The lower bound of 1 prevents a division by zero.
  const int base = score / std::max(asked.totalMultiplier(), 1);
  if (userFirstPlayDate.empty()) SetUserFirstPlayDate(Time().LocalNow());

  SongRecord& stored = SongData()[key];
  // Has to be read before the record is made, because `stored` is never null after that.
  const bool isNew = !stored;
  if (isNew) {
    stored =
        std::make_shared<PlayerSongModel>(id, crown, star, base, score, isWatchRewarded, std::string(qrdId));
  }
  // A pointer of its own keeps the record alive through the calls below, even if the map changes
  // and the reference no longer holds.
  const SongRecord record = stored;
  bool isNewHigh = isNew;
  // The first result of a song that was only unlocked. Raising the score to 0 makes it count as
  // played, and it is a new high even if the player scored nothing.
  if (record->score < 0) {
    record->score = 0;
    isNewHigh = true;
  }
  // A record with a plain score but no multiplied one takes the plain score for both. With 300
  // stored and 900 coming in under a multiplier, the gain is then 600 and not 900.
  if (record->scoreMult == 0 && record->score > 0) record->scoreMult = record->score;

  const int best = asked.isUsingMultiplier() ? record->scoreMult : record->score;
  // A record made just now already holds this score, so it has no gain to hand on.
  if (!isNew && best < score) {
    isNewHigh = true;
    const int gain = score - best;
    if (!kid) {
      // Gains go to first_score until the first day of play is over and to the tournament after
      // that, if it is in use. Children's gains go to neither.
      if (!IsDayOver(UserFirstPlayDate().ticks, Time().LocalNow().ticks, kTicksPerDay)) {
        first_score += gain;
      } else if (ABTestManager::Instance()->ABTestNextEvolution().isUsingTournament) {
        asked.addTournamentScore(tournament_id, gain);
      }
    }
    asked.countNewHighscore();
    record->TakeScore(base, score);
  }

  // Runs while the record of a known song still has its earlier stars and crowns; below the
  // updates it would find the new ones there.
  AddSongXP(key, star, crown);
  if (star > record->star) {
    record->star = star;
    isNewHigh = true;
  }
  if (crown > record->crown) {
    record->crown = crown;
    isNewHigh = true;
  }

  // Compared before the next line overwrites the old value. This change alone is saved but starts
  // no leaderboard sync.
  const bool isOtherwiseOpened = record->isWatchRewarded != isWatchRewarded;
  record->isWatchRewarded = isWatchRewarded;
  if (isNewHigh || isOtherwiseOpened) NeedSave();
  if (isNewHigh && !kid) asked.startLeaderboardSync();
  return isNewHigh || isOtherwiseOpened;
}

// ---- Checkpoints

const CheckpointDataModel* PlayerDataModel::GetSongCheckpoint(std::string_view key) const {
  return (AreChilds() ? checkpoints_kid : checkpoints).Find(key);
}

// Only more stars replace a checkpoint, unless forced: over a stored 2, another 2 is dropped
// whatever its score, and a 3 is kept.
void PlayerDataModel::SaveSongCheckpoint(std::string_view key, int score, int star, bool force) {
  const CheckpointDataModel* stored = GetSongCheckpoint(key);
  if (key.empty() || (stored && stored->star >= star && !force)) return;
  (AreChilds() ? checkpoints_kid : checkpoints).Set(key, {std::string(key), score, star});
  NeedSave();
}

// ---- Favourites

const IdList& PlayerDataModel::Favourites() const {
  return AreChilds() ? favoriteKid : favorite;
}

// True only when the song was added now. Removing one returns false as well, so false doesn't mean
// that nothing changed. Without a change nothing is logged, announced or saved.
bool PlayerDataModel::SetFavorite(const ConfigSongDataItem* song, bool on, std::string_view source) {
  if (!song) return false;
  const std::string key(AskedByProfile().song(*song).key);
  IdList& list = AreChilds() ? favoriteKid : favorite;
  if (key.empty() || !(on ? list.Add(key) : list.Remove(key))) return false;
  AskedByProfile().logEvent(on ? "Favorite_chose" : "Favorite_remove", Json::Object({{"from", source}}));
  MessageBus::Announce(Message(MessageBusType::FavoriteChanged, std::string(source)));
  NeedSave();
  if (!AreChilds()) PlayerDataService::Instance()->ShowFavoritesInPlaylist();
  return on;
}

// ---- History

const std::vector<SongHistoryData>& PlayerDataModel::ListSongPlayed() {
  std::vector<SongHistoryData>& list = AreChilds() ? listSongPlayedKid : listSongPlayed;
  std::stable_sort(list.begin(), list.end(), [](const SongHistoryData& a, const SongHistoryData& b) {
    return a.lastTimePlayed > b.lastTimePlayed;
  });
  if (list.size() > kLongestHistory) list.resize(kLongestHistory);
  return list;
}

void PlayerDataModel::AddSongPlayed(int id, std::string_view qrdId) {
  std::vector<SongHistoryData>& list = AreChilds() ? listSongPlayedKid : listSongPlayed;
  const SongKey key(id, qrdId);
  const auto known = std::find_if(list.begin(), list.end(), [&](const SongHistoryData& played) {
    // SongKey prefers the number, so entries with the same positive number are one song even if
    // their content ids differ. A replay then renews the entry instead of adding a second.
    return std::string_view(SongKey(played.songID, played.qrdID)) == std::string_view(key);
  });
  SongHistoryData& entry = known == list.end() ? list.emplace_back() : *known;
  entry = {id, std::string(qrdId), Time().LocalNow().ticks};
  NeedSave();
}

// Reads a number and a content id with a bar between them. "12|abc" gives both, "12|" the number
// alone and "|abc" 0 with the content id. Text without a bar, or with neither part usable, gives
// nothing.
std::optional<PlayerDataModel::SongId> PlayerDataModel::ReadSongId(std::string_view text) {
  const size_t bar = text.find('|');
  if (bar == text.npos) return std::nullopt;
  SongId song(int(ParseInt(text.substr(0, bar)).value_or(0)), text.substr(bar + 1));
  return song.first < 1 && song.second.empty() ? std::nullopt : std::optional(std::move(song));
}

std::optional<PlayerDataModel::SongId> PlayerDataModel::LastSongPlayNewID() const {
  std::optional<SongId> song = ReadSongId(last_song_played_id_new);
  if (song && song->second.empty()) {  // older versions kept the number alone
    // The content id is filled in on the returned copy only; the stored text stays as it was. If
    // the table lacks the song, it remains empty.
    if (const SongRow row = AskedByProfile().findSong(SongKey(song->first)))
      song->second = AskedByProfile().song(*row).qrdID;
  }
  return song;
}
void PlayerDataModel::SetLastSongPlayNewID(int id, std::string_view qrdId) {
  Change(last_song_played_id_new, std::to_string(id) + "|" + std::string(qrdId));
}

// ---- Totals

int PlayerDataModel::GetTotalStar() const {
  int total = 0;
  for (const auto& [key, record] : new_song_data) total += Counted(record->star);
  return total;
}
int PlayerDataModel::GetTotalCrown() const {
  int total = 0;
  for (const auto& [key, record] : new_song_data) total += Counted(record->crown);
  return total;
}
float PlayerDataModel::GetTotalScore() const {
  float total = 0;
  // A negative score marks a song without a result and must not lower the sum.
  for (const auto& [key, record] : new_song_data) total += float(std::max(record->score, 0));
  return total;
}
int PlayerDataModel::GetTotalUniqueSongPlayed() const {
  int count = 0;
  // Needs more than 0 points, so a song that SongPlayed accepts with a score of 0 isn't counted
  // here.
  for (const auto& [key, record] : new_song_data) count += record->score > 0;
  return count;
}

// Each crown is worth 10,000 on top of a fixed 100, so 7 crowns give 70,100.
int64_t PlayerDataModel::GetTotalRanking() const {
  const ProfileNeighbours& asked = AskedByProfile();
  const bool isLoaded = asked.mainSongs();
  int64_t crowns = 0;
  for (const auto& [key, record] : new_song_data) {
    // Once the song table is there, crowns of songs that it lacks are left out. Before that
    // findSong can't tell, so all of them count.
    if (record->crown > 0 && (!isLoaded || asked.findSong(key))) crowns += Counted(record->crown);
  }
  return crowns * 10'000 + 100;
}
