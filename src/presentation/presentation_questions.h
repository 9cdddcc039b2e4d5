#pragma once

#include <optional>
#include <string>

#include "base/bus/question.h"

// The templates that dress a play, by their ids; "" for a part that isn't chosen.
struct CosmeticIds {
  std::string theme, tileSet, mood;
};

// What the look of a play asks of features that aren't there yet. Each fills in its answers when the game
// starts.
struct PresentationQuestions {
  Question<std::optional<CosmeticIds>()> partyCosmetics = [] { return std::nullopt; };  // of its event
};

// Those of this run.
PresentationQuestions& AskedByPresentation();

// Whether the shop's experiment or a party dresses plays.
bool AreCosmeticsChosen();
