#pragma once

#include <functional>
#include <string>

#include "engine/data/json.h"

// At the end of this run all that the game keeps of the player goes, after everybody has written what they
// know. The next start is a first one. `kept` are the preferences that it begins with. Whoever calls this
// quits the game.
void WipePlayer(engine::Json kept = engine::Json::Object());

// The local database without any table, at the same moment.
void EmptyDatabase();

// Asks the player for a moment of thought, with the folder and how much is in it. `wipe` comes after a yes.
void AskBeforeWipe(const std::string& title, std::function<void()> wipe);
// The same for what only ends the game.
void AskBeforeQuit(const std::string& title, const std::string& content, std::function<void()> work);
