#pragma once

// The player's best score in the song that is played, as this play counts: with the multiplier while one is in use.
int BestScoreOfPlay();
