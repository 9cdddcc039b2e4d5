#pragma once

#include <optional>

// How the house's next ads behave, for tests and for trying: also what the setting "houseAds" says, as JSON.
struct HousePlan {
  int failedLoads = 0, failedShows = 0;       // so many of the next ones; -1: all
  std::optional<float> loadSeconds, goodFor;  // in place of each format's own, in seconds
  bool silent = false;                        // takes a show, and is never heard of again
  bool rewardAfterClose = false;
  std::optional<double> revenue;  // of a card, in dollars
};

// That of this run.
HousePlan& housePlan();
// Whether the next one is to fail, of so many.
bool FailsByPlan(int& count);
