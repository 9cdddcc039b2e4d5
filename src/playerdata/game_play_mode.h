#pragma once

#include <cstdint>

// What kind of play a run is.
enum class GAME_PLAY_MODE : int32_t {
  NORMAL,
  CHALLENGE_BEGINNER,
  CHALLENGE_SKILLED,
  CHALLENGE_MASTER,
  ONLINE,
  TRIALTHEMES,
  DAILY_QUEST,
  WEEKLY_CHALLENGE,
};

constexpr bool IsChallenge(GAME_PLAY_MODE mode) {
  return mode >= GAME_PLAY_MODE::CHALLENGE_BEGINNER && mode <= GAME_PLAY_MODE::CHALLENGE_MASTER;
}
