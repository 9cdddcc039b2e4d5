#pragma once

#include "engine/time/routine.h"
#include "game.h"

class LayoutDiscovery;

// Hints for new players, once each. While one is shown, nothing else in the tab can be touched.
Routine PointAtSearch(Ref<LayoutDiscovery> tab);
Routine PointAtGiftPlaylist(Ref<LayoutDiscovery> tab);
