#pragma once

#include <cstdint>
#include <memory>

class ConfigSongDataItem;

// Where a new player comes from. The earlier welcome counts everybody, and keeps no first song.
enum class Welcome : uint8_t { Usual, Earlier };

// Keeps in mind that a new player went on from the onboarding to a song.
void NoteFirstSongChosen();
// From a press on PLAY: the first song begins once the player has answered what has to be asked.
void PlayFirstSong(const std::shared_ptr<ConfigSongDataItem>& song, Welcome from = Welcome::Usual);
// At once. Without a song nothing starts.
void StartFirstSong(const std::shared_ptr<ConfigSongDataItem>& song, Welcome from = Welcome::Usual);
