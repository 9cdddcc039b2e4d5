#pragma once

#include "engine/draw/particles.h"
#include "game.h"

class ConfigSongDataItem;

// Puts the cover of the song that is to be played on a round particle; until it has come, and when it can't
// be had, the usual one.
void ShowSongCover(const std::shared_ptr<ConfigSongDataItem>& song, ParticleSystem& disc);
