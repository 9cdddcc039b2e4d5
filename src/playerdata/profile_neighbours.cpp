#include "playerdata/profile_neighbours.h"

#include "engine/app/app.h"
#include "engine/time/clock.h"

using namespace engine;

ProfileNeighbours::ProfileNeighbours()
    : serverTicks([] { return Time().LocalNow().ticks; }), gameTime([] { return Time().LocalNow(); }) {}

ProfileNeighbours& AskedByProfile() {
  return PerRun<ProfileNeighbours>();
}
