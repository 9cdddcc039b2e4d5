#pragma once

#include "base/bus/question.h"
#include "playerdata/profile_neighbours.h"

// What actions and shortcuts ask of the features above them. They fill in their answers when the game starts;
// until then the log is told what would be done.
struct ActionQuestions {
  Question<void(bool areAllowed)> allowOnboardingHints;
  Question<void()> showShortcutAd;  // one that fills the screen
  // How far the start of the game has come, from 0 to 1; and whether the player may begin.
  Question<float()> startProgress = [] { return 0.0f; };
  Question<bool()> isGameLoaded = [] { return false; };

  ActionQuestions();
};

// Those of this run.
ActionQuestions& AskedByActions();
