#pragma once

#include "online/net/battle_records.h"

// Whose chat the player doesn't want to read. It is kept with the profile.
bool IsMuted(const Mutiplayer::ServerPlayerView& player);
void Mute(const Mutiplayer::ServerPlayerView& player);  // nothing for who has no id at all
void Unmute(const Mutiplayer::ServerPlayerView& player);
