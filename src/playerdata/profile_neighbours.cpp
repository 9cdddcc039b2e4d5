/*
 * Gives the profile's code one shared set of questions for each run.
 */
#include "playerdata/profile_neighbours.h"

#include "engine/app/app.h"

ProfileNeighbours& AskedByProfile() {
  return engine::PerRun<ProfileNeighbours>();
}
