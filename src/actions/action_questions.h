#pragma once

#include "base/bus/question.h"
#include "playerdata/profile_neighbours.h"

// What actions and shortcuts ask of the features above them, which fill in their answers when the game
// starts.
struct ActionQuestions {
  Question<void(bool areAllowed)> allowOnboardingHints = [](bool) {};
  Question<void()> showShortcutAd = [] {};  // one that fills the screen
  // How far the start of the game has come, from 0 to 1; and whether the player may begin.
  Question<float()> startProgress = [] { return 0.0f; };
  Question<bool()> isGameLoaded = [] { return false; };
};

// Those of this run.
ActionQuestions& AskedByActions();
