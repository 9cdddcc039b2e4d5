#pragma once

// What developers change while the game runs. Their tools write it; for everybody else it stays as it is
// here.
struct DeveloperValues {
  float additionSize = 1;                // times the height of a tile's hit area
  float yOffset = 0;                     // that it lies higher, in world units
  bool isShowDebugLine = false;          // hit areas are seen
  bool useTouchAssistant = false;        // touches go through the field
  bool bCachedSongs = true;              // songs are taken from the device where they are there
  bool SkipTutorialReviveCheck = false;  // the first lessons count as done from the next start of a song on
};
DeveloperValues& developerValues();  // of this run
