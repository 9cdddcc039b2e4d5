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

  bool IsWhole() const;  // something was kept, and it can be played
};

// What a season has brought, until the player has seen it.
struct WeeklyChallengeWin {
  std::string Season;
  std::vector<int> SongIDs;
  int PlayerRank = 0, Diamonds = 0;
};

struct WeeklyChallenges {
  std::optional<WeeklyChallengeInfo> season;
  std::vector<WeeklyChallengeInfo> later;  // wait for their date, or to be paid
  std::vector<WeeklyChallengeWin> wins;    // the oldest first

  // The earliest week that has begun by then becomes the season. The others wait, if they were played.
  bool OpenFirst(engine::LocalTime latestStart);
  // A second player's become this one's: all wins and all weeks, of the same week the better one.
  void Add(const WeeklyChallenges& more);
};

}  // namespace Orvane
