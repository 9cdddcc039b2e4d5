#pragma once

#include <string>
#include <vector>

#include "base/bus/question.h"

// What the bridge to the content service asks of the features above it, which answer when the game starts.
struct BridgeQuestions {
  // The genres that the game lists, in their order.
  Question<std::vector<std::string>()> genres = [] { return std::vector<std::string>(); };
};

// Those of this run.
BridgeQuestions& AskedByBridge();
