#pragma once

#include <memory>

class ConfigSongDataItem;

// Leads a new player into the first song.
void StartFirstSong(const std::shared_ptr<ConfigSongDataItem>& song);
