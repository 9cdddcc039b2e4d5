#pragma once

#include <string>

#include "services/haptics.h"

// What the session knows beside the chosen song, and the field reads and changes in a play.
struct PlaySession {
  bool isBlockOnFreeRevive = false;  // no touch counts while a free revive is offered
  bool isSkipCheckPointOnboarding = false;
  std::string actionPhaseThemes = "DEFAULT";  // the theme of the play
  int bgIdxMoodChange = 0;                    // the mood that the background shows
  HapticType UserHapticSetting = HapticType::None;
};

// That of this run.
PlaySession& playSession();
