#pragma once

#include "playerdata/quest_pack.h"

// A pack that was written by hand.
struct ScriptableQuest {
  QuestPack data;
};
