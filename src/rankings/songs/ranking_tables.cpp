/*
 * Describes the ranking records field by field, and keeps the lists of players in each song
 * sorted, merged and ranked. `AllSongRanking` finds or makes the `InfoInASong` of a song and
 * leaves the work on its list to it. A place is an index into a list, so it means something only
 * after that list was sorted. The order itself depends on whether multipliers are in use at the
 * moment a comparer is made.
 */
#include "rankings/songs/ranking_tables.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "session/multiplier_system.h"

DESCRIBE(SmallPlayerSongModel) {
  field("star", &SmallPlayerSongModel::star);
  field("crown", &SmallPlayerSongModel::crown);
  field("score", &SmallPlayerSongModel::score);
  field("scoreMult", &SmallPlayerSongModel::scoreMult);
}
DESCRIBE(SmallRankPlayerSongModel) {
  field("Key", &SmallRankPlayerSongModel::Key);
  field("Value", &SmallRankPlayerSongModel::Value);
}
DESCRIBE(OnePlayerRankingData) {
  field("id", &OnePlayerRankingData::id);
  field("name", &OnePlayerRankingData::name);
  field("level", &OnePlayerRankingData::level);
  field("totalStar", &OnePlayerRankingData::totalStar);
  field("totalCrown", &OnePlayerRankingData::totalCrown);
  field("multiplier", &OnePlayerRankingData::multiplier);
  field("country", &OnePlayerRankingData::country);
  field("rank", &OnePlayerRankingData::rank);
  field("new_rank", &OnePlayerRankingData::new_rank);
}
// `DicSong` isn't among the fields, so it neither comes from nor goes into the described data and
// has to be filled separately.
DESCRIBE(AllSongRanking) {
  field("lastUpdate", &AllSongRanking::lastUpdate);
  field("owner", &AllSongRanking::owner);
  field("dicFriend", &AllSongRanking::dicFriend);
}
DESCRIBE(GlobalRankingPlayer) {
  field("user_id", &GlobalRankingPlayer::user_id);
  field("user_name", &GlobalRankingPlayer::user_name);
  field("level", &GlobalRankingPlayer::level);
  field("total_crown", &GlobalRankingPlayer::total_crown);
  field("total_star", &GlobalRankingPlayer::total_star);
  field("total_ranking", &GlobalRankingPlayer::total_ranking);
  field("country", &GlobalRankingPlayer::country);
}
DESCRIBE(GlobalRankingData) {
  field("result_code", &GlobalRankingData::result_code);
  field("index_me", &GlobalRankingData::index_me);
  field("extra", &GlobalRankingData::extra);
  field("server_time", &GlobalRankingData::server_time);
  field("data", &GlobalRankingData::data);
}
DESCRIBE(UserGlobalBySong) {
  field("facebook_id", &UserGlobalBySong::facebook_id);
  field("facebook_name", &UserGlobalBySong::facebook_name);
  field("level", &UserGlobalBySong::level);
  field("score", &UserGlobalBySong::score);
  field("rank", &UserGlobalBySong::rank);
  field("multiplier", &UserGlobalBySong::multiplier);
  field("country", &UserGlobalBySong::country);
}
DESCRIBE(SongRankingGlobal) {
  field("result_code", &SongRankingGlobal::result_code);
  field("index_me", &SongRankingGlobal::index_me);
  field("data", &SongRankingGlobal::data);
}
DESCRIBE(CloudFriendDataResult) {
  field("result_code", &CloudFriendDataResult::result_code);
  field("extra", &CloudFriendDataResult::extra);
  field("server_time", &CloudFriendDataResult::server_time);
  field("data", &CloudFriendDataResult::data);
}

// With a `score` of 900 and a `scoreMult` of 1200 this gives 1200 while multipliers count and 900
// otherwise. A `scoreMult` of 0 falls back to `score` in both cases.
int ShownScore(const InfoPlayerInSong& player, bool usesMultiplier) {
  return usesMultiplier && player.scoreMult > 0 ? player.scoreMult : player.score;
}

// ---- The order in a song

CompareInfoPlayerInSong::CompareInfoPlayerInSong() : usesMultiplier(MultiplierSystem::IsUsingMultiplier()) {}

// The first key that differs decides, and later ones are looked at only for equals. The result is
// 0 only if the names are the same to the letter as well.
int CompareInfoPlayerInSong::Compare(const InfoPlayerInSong& x, const InfoPlayerInSong& y) const {
  // Crowns imply three stars.
  const auto stars = [](const InfoPlayerInSong& player) {
    return player.star == 0 && player.crown > 0 ? player.crown + 3 : player.star;
  };
  // For 5 against 3 this gives 0 - 1 = -1, so x goes first. Comparing instead of subtracting can't
  // overflow.
  const auto moreFirst = [](int ofX, int ofY) { return (ofX < ofY) - (ofX > ofY); };
  if (const int by = moreFirst(ShownScore(x, usesMultiplier), ShownScore(y, usesMultiplier))) return by;
  if (const int by = moreFirst(x.crown, y.crown)) return by;
  if (const int by = moreFirst(stars(x), stars(y))) return by;
  // The sides are swapped, which puts "Bob" before "Anna". Case counts only when the names are
  // otherwise equal.
  const int by = engine::ToLower(y.player_name).compare(engine::ToLower(x.player_name));
  return by ? by : y.player_name.compare(x.player_name);
}

void InfoInASong::Sort() {
  // The comparer reads the multiplier setting here, so a list sorted before that setting changed
  // must be sorted again.
  std::ranges::sort(listPlayer, CompareInfoPlayerInSong());
}

// Replaces the whole entry, even by a lower score. A new player goes to the end, and `rankMe`
// isn't touched, so the list may be out of order afterwards.
void InfoInASong::AddOrUpdatePlayer(const InfoPlayerInSong& player) {
  const auto known = std::ranges::find(listPlayer, player.player_id, &InfoPlayerInSong::player_id);
  known == listPlayer.end() ? void(listPlayer.push_back(player)) : void(*known = player);
}

// Raises each of the player's bests separately, so the kept entry may combine several results.
// Only a gain sorts the list and finds the place anew.
bool InfoInASong::AddorUpdateMeScore(const InfoPlayerInSong& infoMe) {
  bool isBetter = false;
  const auto raise = [&isBetter](int& best, int reached) {
    if (reached <= best) return;
    best = reached;
    isBetter = true;
  };
  const auto me = std::ranges::find(listPlayer, infoMe.player_id, &InfoPlayerInSong::player_id);
  if (me == listPlayer.end()) {
    // A first entry counts as better whatever its numbers are.
    listPlayer.push_back(infoMe);
    isBetter = true;
  } else {
    // This has to precede the raising of `crown`, which would make the two equal. From 1 crown and
    // 3 stars, a result of 2 crowns and 1 star gives 2 and 1; without the reset the 3 stars would
    // stay.
    if (me->crown < infoMe.crown) me->star = 0;  // stars count from the last crown
    raise(me->crown, infoMe.crown);
    raise(me->star, infoMe.star);
    raise(me->scoreMult, infoMe.scoreMult);
    raise(me->score, infoMe.score);
    // Follows the last result even where nothing was better, and doesn't count as a gain.
    me->multiplier = infoMe.multiplier;
  }
  // Set before the early return, so after a result that brings no gain both places are equal.
  rankMeOld = rankMe;
  if (!isBetter) return false;
  // The place is an index, so sorting comes first.
  Sort();
  UpdateRankMe(infoMe.player_id);
  return true;
}

void InfoInASong::UpdateRankMe(const std::string& playerIdMe) {
  const auto me = std::ranges::find(listPlayer, playerIdMe, &InfoPlayerInSong::player_id);
  rankMe = me == listPlayer.end() ? -1 : int(me - listPlayer.begin());
}

// ---- Friends

OnePlayerRankingData::Songs OnePlayerRankingData::RankDict() const {
  // The two forms aren't mixed: if `new_rank` has a song, `rank` is ignored. In the older list a
  // repeated key keeps its last value.
  if (!new_rank.empty()) return new_rank;
  Songs songs;
  for (const SmallRankPlayerSongModel& song : rank) songs[song.Key] = song.Value;
  return songs;
}

std::vector<InfoPlayerInSong> AllSongRanking::GetListPlayerBySongId(const std::string& songid) const {
  const auto found = DicSong.find(songid);
  if (found == DicSong.end()) return {};
  // Sorts a copy, since `Merge` may have left the kept list unsorted and this method is const.
  std::vector<InfoPlayerInSong> players = found->second.listPlayer;
  std::ranges::sort(players, CompareInfoPlayerInSong());
  return players;
}

std::vector<InfoPlayerInSong> AllSongRanking::GetListPlayerBySongIdWithCurMult(
    const std::string& songid) const {
  std::vector<InfoPlayerInSong> players = GetListPlayerBySongId(songid);
  const int mine = MultiplierSystem::CurrentMultiplier();
  // Erasing keeps the order, so the rest is still best first.
  std::erase_if(players, [mine](const InfoPlayerInSong& player) { return player.multiplier != mine; });
  return players;
}

// The rows carry only what a board shows: songs stay empty and `multiplier` keeps its default.
std::vector<OnePlayerRankingData> AllSongRanking::GetDescFriendList(
    const OnePlayerRankingData& playerMe) const {
  std::vector<OnePlayerRankingData> all;
  const auto add = [&all](const OnePlayerRankingData& player) {
    OnePlayerRankingData& row = all.emplace_back();
    row.id = player.id, row.name = player.name, row.country = player.country;
    row.level = player.level, row.totalStar = player.totalStar, row.totalCrown = player.totalCrown;
  };
  for (const auto& [id, player] : dicFriend) {
    // A record of the player among the friends is skipped, so they appear once, with the values
    // passed in.
    if (id != playerMe.id) add(player);
  }
  add(playerMe);
  // 12 crowns, level 7 and 30 stars make 120000 + 700 + 30 = 120730. The order among equal sums
  // isn't fixed.
  std::ranges::sort(all, OnePlayerRankingComparerRank());
  return all;
}

// Builds and sorts the whole list on each call; the first row gives 1.
int AllSongRanking::GetRankInFriendLeaderBoard(const OnePlayerRankingData& playerMe,
                                               const std::string& id) const {
  const auto all = GetDescFriendList(playerMe);
  const auto found = std::ranges::find(all, id, &OnePlayerRankingData::id);
  return found == all.end() ? -1 : int(found - all.begin()) + 1;
}

void AllSongRanking::Merge(const std::string& songid, const InfoPlayerInSong& entry) {
  // Makes the song if it's unknown, which is why its key is written into it next.
  InfoInASong& song = DicSong[songid];
  song.songId = songid;
  song.AddOrUpdatePlayer(entry);
}

bool AllSongRanking::AddorUpdateMeScore(const std::string& songId, const InfoPlayerInSong& infoMe) {
  InfoInASong& song = DicSong[songId];
  song.songId = songId;
  // For a song that's new here this returns true, with `rankMeOld` at -1.
  return song.AddorUpdateMeScore(infoMe);
}
