#pragma once

#include <string>

// A tournament of twenty with the player at that place, to look at its screens. Everybody has the same name
// and about the same score.
void ShowTournamentForSample(int place, const std::string& name, int score);
