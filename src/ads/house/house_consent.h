#pragma once

#include "services/consent.h"

// What the game's own question about ads starts from: the settings "consentStatus" and "consentError".
struct ConsentPlan {
  ConsentPlan();

  ConsentStatus status = ConsentStatus::NotRequired;  // until the player has answered
  int error = 0;                                      // the code with which all fails; 0: nothing does
};

// That of this run.
ConsentPlan& consentPlan();
