#include "session/discovery_state.h"

#include "game.h"
#include "session/song_location.h"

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
