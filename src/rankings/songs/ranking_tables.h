#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "playerdata/player_song_model.h"

// A player's best in one song.
struct InfoPlayerInSong {
  std::string player_id, player_name;  // no id: the player's own
  int score = 0;                       // without a multiplier
  int scoreMult = 0;                   // with it
  int star = 0, crown = 0;
  int multiplier = 1, level = 0;
  std::string country;
};
// As songs count now; records from before there were multipliers have one score.
int ShownScore(const InfoPlayerInSong& player, bool usesMultiplier);

// Best first: by score, crowns, stars. Of equals the later name goes first.
struct CompareInfoPlayerInSong {
  bool usesMultiplier;
  CompareInfoPlayerInSong();
  explicit CompareInfoPlayerInSong(bool uses) : usesMultiplier(uses) {}
  int Compare(const InfoPlayerInSong& x, const InfoPlayerInSong& y) const;  // below 0: x goes first
  bool operator()(const InfoPlayerInSong& x, const InfoPlayerInSong& y) const { return Compare(x, y) < 0; }
};

// One song among friends.
struct InfoInASong {
  std::string songId;  // its key
  int rankMe = -1;     // the player's place from 0; -1: none
  int rankMeOld = -1;  // the one before their last result
  std::vector<InfoPlayerInSong> listPlayer;

  void AddOrUpdatePlayer(const InfoPlayerInSong& player);   // the list isn't sorted by it
  bool AddorUpdateMeScore(const InfoPlayerInSong& infoMe);  // false: nothing is better
  void UpdateRankMe(const std::string& playerIdMe);
  void Sort();
};

struct SmallRankPlayerSongModel {
  std::string Key;
  SmallPlayerSongModel Value;
};

// A player, and what they have reached in each song.
struct OnePlayerRankingData {
  using Songs = std::map<std::string, SmallPlayerSongModel>;

  std::string id, name;
  int level = 0, totalStar = 0, totalCrown = 0, multiplier = 1;
  std::string country;
  std::vector<SmallRankPlayerSongModel> rank;  // the songs, as older servers tell them
  Songs new_rank;

  Songs RankDict() const;
};

// By crowns, then level, then stars.
struct OnePlayerRankingComparerRank {
  static int64_t GetSum(const OnePlayerRankingData& user) {
    return int64_t(user.totalCrown) * 10000 + int64_t(user.level) * 100 + user.totalStar;
  }
  bool operator()(const OnePlayerRankingData& x, const OnePlayerRankingData& y) const {
    return GetSum(x) > GetSum(y);
  }
};

// All friends, and their places in each song.
class AllSongRanking {
 public:
  // ---- What is kept on the device
  int64_t lastUpdate = 0;  // ticks
  std::string owner;       // whose friends they are
  std::map<std::string, OnePlayerRankingData> dicFriend;

  std::unordered_map<std::string, InfoInASong> DicSong;  // made anew from those

  // Best first; none for an unknown song.
  std::vector<InfoPlayerInSong> GetListPlayerBySongId(const std::string& songid) const;
  // Only those who play with the player's multiplier.
  std::vector<InfoPlayerInSong> GetListPlayerBySongIdWithCurMult(const std::string& songid) const;
  // `playerMe` stands among them.
  std::vector<OnePlayerRankingData> GetDescFriendList(const OnePlayerRankingData& playerMe) const;
  // Somebody's place among them, from 1; -1: none.
  int GetRankInFriendLeaderBoard(const OnePlayerRankingData& playerMe, const std::string& id) const;

  void Merge(const std::string& songid, const InfoPlayerInSong& entry);
  bool AddorUpdateMeScore(const std::string& songId, const InfoPlayerInSong& infoMe);
};

// ---- What the server tells of all players

struct GlobalRankingPlayer {
  std::string user_id, user_name;
  int level = 0, total_crown = 0;
  int64_t total_star = 0, total_ranking = 0;
  std::string country;
};
struct GlobalRankingData {
  int result_code = 0;  // 1: success
  int index_me = -1;    // from 1; less: none
  std::string extra;
  int64_t server_time = 0;
  std::vector<GlobalRankingPlayer> data;  // in their order
};

struct UserGlobalBySong {
  std::string facebook_id, facebook_name;
  int level = 0, score = 0, rank = 0, multiplier = 1;
  std::string country;
};
struct SongRankingGlobal {
  int result_code = 0;
  int index_me = -1;  // from 1; less: none
  std::vector<UserGlobalBySong> data;
};

struct CloudFriendDataResult {
  int result_code = 0;
  std::string extra;
  int64_t server_time = 0;
  std::map<std::string, OnePlayerRankingData> data;
};
