/*
 * Hands out, by reference, the set that PerRun keeps.
 */
#include "discovery/discovery_questions.h"

#include "game.h"

DiscoveryQuestions& AskedByDiscovery() {
  return PerRun<DiscoveryQuestions>();
}
