#pragma once

#include "playerdata/quest_pack.h"

// Missions in words. A coloured number is marked up; a name of a song or an artist never is.
std::string QuestName(const Quest& quest, bool colorNumber);
std::string QuestDescription(const Quest& quest);
std::string QuestProgressText(const Quest& quest);  // "4/10"
