#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class ConfigSongDataItem;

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

// What a play asks of the session and of the screens above it. They fill in their answers when the game
// starts; until then these hold.
struct PlayQuestions {
  std::function<std::shared_ptr<ConfigSongDataItem>()> song = [] { return nullptr; };  // chosen to be played
  std::function<GAME_PLAY_MODE()> mode = [] { return GAME_PLAY_MODE::NORMAL; };
  // Places the bonus boxes of a new play.
  std::function<void()> placeBonusBoxes = [] {};
};

// Those of this run.
PlayQuestions& AskedByPlay();
