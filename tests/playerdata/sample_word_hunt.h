/*
 * Stands in for a word hunt with fixed answers: it counts the calls a test wants to check and
 * keeps both events as public fields, so a test can raise them itself.
 */
#pragma once

#include "playerdata/profile_neighbours.h"

// A hunt for PIANO, of which P and I are found.
struct SampleWordHunt : ProfileWordHunt {
  Event<std::string, std::vector<std::string>> generated;
  Event<const std::vector<std::string>&> collected;
  int inits = 0, notices = 0;

  std::string Word() const override { return "PIANO"; }
  std::pair<std::vector<int>, std::vector<std::string>> GetLettersToCollect() const override {
    return {{2, 3, 4}, {"A", "N", "O"}};
  }
  Event<const std::vector<std::string>&>& Collected() override { return collected; }
  void ShowNotification() override { ++notices; }
  Event<std::string, std::vector<std::string>>& WordGenerated() override { return generated; }
  void Init(const std::string&, const std::vector<std::string>&) override { ++inits; }
};
