#pragma once

#include <memory>

#include "base/bus/question.h"
#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;

// What a play asks of the session and of the screens above it. They fill in their answers when the game
// starts; until then these hold.
struct PlayQuestions {
  Question<std::shared_ptr<ConfigSongDataItem>()> song = [] { return nullptr; };  // chosen to be played
  Question<GAME_PLAY_MODE()> mode = [] { return GAME_PLAY_MODE::NORMAL; };
  // Places the bonus boxes of a new play.
  Question<void()> placeBonusBoxes = [] {};
};

// Those of this run.
PlayQuestions& AskedByPlay();
