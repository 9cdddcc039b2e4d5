#pragma once

#include <functional>
#include <string>

// The store's own way to ask for a rating, without leaving the game.
struct StoreReview {
  // Tells in a later frame what kept it from asking, or "" when it has asked.
  using Done = std::function<void(const std::string& error)>;
  std::function<void(Done)> ask;
};

// That of this run. There is no store here: it says no, and with the setting "storeReview" at "ok" yes.
StoreReview& storeReview();
