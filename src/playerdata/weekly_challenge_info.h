#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"
#include "engine/time/date.h"
#include "playerdata/player_song_model.h"

// The weekly challenge as it is kept: what is to be played, against whom, and what the player has reached.
namespace Orvane {

struct WeeklyChallengeData {
  std::string Id;
  int SeasonNumber = 0;            // drawn, not counted
  std::string StartDate, EndDate;  // ISO 8601, in the game's own time
  std::vector<int> SongIDs;

  engine::LocalTime Start() const;  // not set where that is no date
  engine::LocalTime End() const;
};

struct WeeklyChallengeLeaderBoardItem {
  std::string Name, CountryCode;
  int Level = 0, Scores = 0;
  std::string AvatarId;
};

struct PlayerWeeklyChallengeInfo {
  engine::OrderedMap<std::string, std::shared_ptr<PlayerSongModel>> PlayerSongData;  // by the song's id
  int PlayerTotalScore() const;                                                      // without a multiplier
};

struct WeeklyChallengeInfo {
  WeeklyChallengeData CurrentChallengeConfig;
  PlayerWeeklyChallengeInfo PlayerInfo;
  std::vector<WeeklyChallengeLeaderBoardItem>
      WeeklyChallengeLeaderBoardItems;  // the best first; none: still to come
  // The player has them already. A clock that ran ahead ended the week too early, and it went on.
  int SongsPaid = 0;

  bool IsWhole() const;  // something was kept, and it can be played
  int Rank() const;      // the player's place; -1 without opponents
  static int SongsForRank(int rank);
  int SongsOwed() const;

  // ---- As one of DatedPages

  const std::string& Name() const { return CurrentChallengeConfig.Id; }
  engine::LocalTime Start() const { return CurrentChallengeConfig.Start(); }
  engine::LocalTime End() const { return CurrentChallengeConfig.End(); }
  int Progress() const { return PlayerInfo.PlayerTotalScore(); }
  bool IsOwed() const { return SongsOwed() > 0; }
};

// What a season has brought, until the player has seen it.
struct WeeklyChallengeWin {
  std::string Season;
  std::vector<int> SongIDs;
  int PlayerRank = 0, Diamonds = 0;
};

struct WeeklyChallenges {
  std::optional<WeeklyChallengeInfo> season;
  std::vector<WeeklyChallengeInfo> others;  // DatedPages
  std::vector<WeeklyChallengeWin> wins;     // the oldest first

  // The season becomes one that is over and unpaid, else that of the date, or none.
  bool OpenFirst(engine::LocalTime now);
  bool HasOwed(engine::LocalTime now) const;  // such a one beside the season: it came with another player
  // A second player's become this one's: all wins and all weeks.
  void Add(const WeeklyChallenges& more);
};

}  // namespace Orvane
