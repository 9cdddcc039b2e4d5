#pragma once

#include <functional>
#include <memory>

#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;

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
