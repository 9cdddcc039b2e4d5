#pragma once

#include <memory>

class ConfigSongDataItem;

// Keeps in mind that a new player went on from the onboarding to a song.
void NoteFirstSongChosen();
// Leads a new player into the first song.
void StartFirstSong(const std::shared_ptr<ConfigSongDataItem>& song);
