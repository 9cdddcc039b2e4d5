#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/time/event.h"
#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;

// What is to be played, and who asks for it. The field's screen is opened with it.
struct PlayRequest {
  std::shared_ptr<ConfigSongDataItem> song;
  std::string themes;  // an id; "DEFAULT" or "" for the theme of the game or the season
  GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL;
  std::string from;       // where it was chosen
  bool isReplay = false;  // the chosen song anew: no new choice is counted
};

// The one way into a song: chooses it, then opens the field. Without a song it is an error in the log.
void StartPlay(PlayRequest request);

// The song that was played, once more and in the same way.
PlayRequest SameSongAgain();

// The player begins the same song anew; a restart on the way tells nobody.
engine::Event<>& OnReplayingSong();

// Goes on at once, or when the player has answered whether songs may be kept on the device.
void AskToKeepSongs(std::function<void()> then);
