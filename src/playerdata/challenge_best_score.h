#pragma once

#include <string_view>

#include "playerdata/game_play_mode.h"

namespace Orvane::Cantrels {

// The best score in each of the three challenges.
struct ChallengeBestScore {
  int beginner = 0, skilled = 0, master = 0;

  int GetBestScoreByType(GAME_PLAY_MODE mode) const {
    return mode == GAME_PLAY_MODE::CHALLENGE_BEGINNER  ? beginner
           : mode == GAME_PLAY_MODE::CHALLENGE_SKILLED ? skilled
                                                       : master;
  }
  int GetScoreByName(std::string_view name) const { return GetBestScoreByType(ModeOf(name)); }
  void SetScoreByType(GAME_PLAY_MODE mode, int score) {
    (mode == GAME_PLAY_MODE::CHALLENGE_BEGINNER  ? beginner
     : mode == GAME_PLAY_MODE::CHALLENGE_SKILLED ? skilled
                                                 : master) = score;
  }
  void SetScoreByName(std::string_view name, int score) { SetScoreByType(ModeOf(name), score); }
  bool IsNewBestScore(GAME_PLAY_MODE mode, int score) const { return GetBestScoreByType(mode) < score; }

  // By the challenge's name, "beginner" or "skilled"; any other is "master".
  static GAME_PLAY_MODE ModeOf(std::string_view name) {
    return name == "beginner"  ? GAME_PLAY_MODE::CHALLENGE_BEGINNER
           : name == "skilled" ? GAME_PLAY_MODE::CHALLENGE_SKILLED
                               : GAME_PLAY_MODE::CHALLENGE_MASTER;
  }

  // The player's own and the world's, as they are stored; without any, or none that can be read, all are 0.
  static constexpr const char* kMine = "CHALLENGE_MYSCORE";
  static constexpr const char* kWorld = "CHALLENGE_WORLDSCORE";
  static ChallengeBestScore Stored(std::string_view key);
};

}  // namespace Orvane::Cantrels
