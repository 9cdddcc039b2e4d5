#pragma once

#include <functional>

#include "game.h"

// For looking at a screen of discovery alone: loads what the game has loaded by then.
void LoadForSample(Component& screen, std::function<void()> then);
// From here on a child plays, in the mode of its own.
void PlayAsChildForSample();
// Music notes open songs; the player has some. Once the songs are there.
void PlayWithShardsForSample();
