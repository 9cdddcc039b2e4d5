/*
 * Hands out the run's DiscoveryState and clears it when another player takes over, so that they
 * don't find the open lists and search text of the one before.
 */
#include "session/discovery_state.h"

#include "game.h"
#include "playerdata/who_plays.h"
#include "session/song_location.h"

// The tab itself may not be there then.
[[maybe_unused]] static const bool isForgotten = AddStartStep(StartStage::TypesDescribed, [] {
  whoPlays().onAnother.Add([](AnotherPlays) { discoveryState().Clear(); });
});

DiscoveryState& discoveryState() {
  return PerRun<DiscoveryState>();
}

void DiscoveryState::Clear() {
  BigScrollY = kNothing;
  BackupSong.reset();
  BackupGrid.reset();
  BackUpStack.clear();
  SearchText.clear();
}
