#pragma once

#include "game.h"

// Loads the songs, albums and pictures of the child's mode, or those of the normal one. The present ones stay
// in force until the others are read; when they can't be had, or don't come in time, they stay for good.
Routine SwitchSongs(bool isToKidMode, bool& hasSwitched);

// At the start of the game, for a child who left it in its own mode.
Routine LoadSongsOfPresentMode();
