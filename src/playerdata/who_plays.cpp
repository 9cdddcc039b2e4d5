/*
 * Keeps one WhoPlays per run and answers whether the grown-up plays.
 */
#include "playerdata/who_plays.h"

#include "config/abtest/ab_test_manager.h"

WhoPlays& whoPlays() {
  return engine::PerRun<WhoPlays>();
}

bool WhoPlays::IsGrownUp() const {
  return !areChildsSongsIn && !ABTestManager::Instance()->IsInKidMode();
}
