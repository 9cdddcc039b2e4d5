#pragma once

#include <string>

#include "rankings/tournaments/tournament.h"

// What the screens and cards of a tournament say, in the player's language.
std::string TournamentName();  // as the service calls it
// Until it ends, or until the next one begins.
std::string TournamentTimeText(const Tournament::Moment& now, const char* ahead = "TournamentStartsIn");
std::string TournamentPlaceText(int rank);  // "You came 7th"
