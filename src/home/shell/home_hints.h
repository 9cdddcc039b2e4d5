#pragma once

#include "game.h"

class UGUI_Home;

// What home points at, while the game gives hints: a favourite among the songs and then the tabs in the bar,
// once; and, who wears headphones, where the sound is set.
void GiveHomeHints(UGUI_Home* feed, const Ref<SceneObject>& profile, const SceneObject& bar);
