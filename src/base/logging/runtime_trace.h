#pragma once

#include "game.h"

// How far the start was at each of its stages, in seconds of real time. A start with a window is
// logged once it is through.
struct RuntimeTrace {
  float t0 = 0, t1 = 0, t2 = 0, t3 = 0, t4 = 0;
};
