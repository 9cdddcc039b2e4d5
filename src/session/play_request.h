#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/time/event.h"
#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;

// What lets a song begin that is closed to the player.
enum class PlayRight : int32_t {
  None,
  Video,   // one was watched for this play
  Makers,  // the game itself leads there: a lesson, a link, a notification
};

// What is to be played, and who asks for it. The field's screen is opened with it.
struct PlayRequest {
  std::shared_ptr<ConfigSongDataItem> song;
  std::string themes;  // an id; "DEFAULT" or "" for the theme of the game or the season
  GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL;
  std::string from;       // where it was chosen
  bool isReplay = false;  // the chosen song anew: it counts as no new choice, and needs no new right
  PlayRight right = PlayRight::None;
};

// Whether that play would begin, by the rules of its kind and the song's own lock. Whoever has something to
// do before a play asks first, and leads the player to what opens the song (ShowWhatOpens) if it wouldn't.
bool MayPlay(const PlayRequest& request);
// The one way into a song: chooses it, then opens the field. False: it is closed, and nothing has happened.
// Without a song it is an error in the log.
bool StartPlay(PlayRequest request);

// The song that was played, once more and in the same way.
PlayRequest SameSongAgain();

// The player begins the same song anew; a restart on the way tells nobody.
engine::Event<>& OnReplayingSong();

// Goes on at once, or when the player has answered whether songs may be kept on the device.
void AskToKeepSongs(std::function<void()> then);
