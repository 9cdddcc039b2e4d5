#pragma once

#include <memory>

#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;
struct PlayerSongModel;
struct RunResult;

// The player's own best in a song, as one kind of play counts it. It is found and kept here alone: with the
// song in the profile, or beside a file of the player's own.

// None before the first tap, and where a kind of play keeps none with its song.
std::shared_ptr<PlayerSongModel> OwnBest(const ConfigSongDataItem* song, GAME_PLAY_MODE mode);
std::shared_ptr<PlayerSongModel> OwnBestOfPlay();  // in the song that is played now

// As plays count now: with the multiplier while one is in use; 0 without a best.
int ScoreOf(const std::shared_ptr<PlayerSongModel>& best);

// From its first tap on, or once an ad has opened it, a song has a record, whatever the run comes to.
void BeginRecord(const ConfigSongDataItem& song, bool isOpenedByAd);
// Raises the best to what the run has reached, and fills in `bestBefore` and `isNewBest`.
void KeepBest(RunResult& run);
