#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

// How a song came to the player.
enum class UNLOCK_METHOD : int32_t {
  NORMAL,
  WORD_HUNT,
  MISSION,
  INTERSTITIAL_ADS_REWARD_SONG4,
  ACTION_REWARD_SONG,
  INTERSTITIAL_ADS_REWARD_SONG3,
  REWARD_AD,
  WEEKLY_CHALLENGE_REWARD,
};

struct SmallPlayerSongModel {
  int star = 0, crown = 0, score = 0, scoreMult = 0;
};

// The best a player reached in one song.
struct PlayerSongModel {
  int id = 0;
  int star = 0;       // up to 3; old ones up to 6
  int crown = 0;      // up to 3
  int score = 0;      // without a multiplier; -1: unlocked, never played
  int scoreMult = 0;  // with it
  int numAdsCheckPoint = 0;
  UNLOCK_METHOD unlockMethod = UNLOCK_METHOD::NORMAL;
  std::string songUnlockType, qrdId;
  bool isFavourite = false;
  bool isWatchRewarded = false;  // opened by an ad
  int highScoreCount = 0, playedCount = 0;
  bool played = false;

  PlayerSongModel() = default;
  PlayerSongModel(int id, int crown, int star, int score, int scoreMult, bool isWatchRewarded,
                  std::string qrdId)
      : id(id),
        star(star),
        crown(crown),
        score(score),
        scoreMult(scoreMult),
        qrdId(std::move(qrdId)),
        isWatchRewarded(isWatchRewarded) {}

  bool IsAdReward() const { return isWatchRewarded || unlockMethod == UNLOCK_METHOD::REWARD_AD; }
  // A better one than before, with and without a multiplier.
  void TakeScore(int base, int multiplied) {
    if (multiplied >= score && played) ++highScoreCount;
    scoreMult = std::max(multiplied, score);
    score = multiplied >= score ? std::max(score, base) : score;
  }
  SmallPlayerSongModel MakeSmall() const { return {star, crown, score, scoreMult}; }
};

// Where a play can be taken up again.
struct CheckpointDataModel {
  std::string songId;
  int score = 0, star = 0;
};

struct SongHistoryData {
  int songID = 0;
  std::string qrdID;
  int64_t lastTimePlayed = 0;  // local ticks
};
