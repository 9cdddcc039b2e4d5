#pragma once

#include "services/haptics.h"

// What the session knows beside the chosen song, and the field reads and changes in a play.
struct PlaySession {
  bool isBlockOnFreeRevive = false;  // no touch counts while a free revive is offered
  int bgIdxMoodChange = 0;           // the mood that the background shows
  HapticType UserHapticSetting = HapticType::None;
};

// That of this run.
PlaySession& playSession();
