/*
 * Checks the rule table of every play mode against a written-out grid: for each rule, one letter
 * per mode where it holds and a dash where it doesn't.
 */
#include "playerdata/play_rules.h"

#include <gtest/gtest.h>

#include <string>

TEST(PlayRules, AreThoseOfEachKind) {
  // Normal, Beginner, Skilled, Master, Online, Trial, Daily quest, Weekly challenge.
  static constexpr std::string_view kKinds = "NBSMOTDW";
  struct Case {
    bool PlayRules::*rule;
    const char* kinds;
  };
  static constexpr Case kCases[] = {
      {&PlayRules::keepsBest, "NBSM-TD-"},         {&PlayRules::countsAsPlayed, "NBSMO-D-"},
      {&PlayRules::showsStars, "N---OTDW"},        {&PlayRules::choosesTheme, "N---O-DW"},
      {&PlayRules::offersCheckpoint, "NBSM-TDW"},  {&PlayRules::keepsCheckpoint, "N----T--"},
      {&PlayRules::hasShield, "N-----D-"},         {&PlayRules::hasCoinRows, "N-----D-"},
      {&PlayRules::hasSurprises, "N-------"},      {&PlayRules::hasOlderBoxes, "N-----DW"},
      {&PlayRules::hasAdBeforeRounds, "NBSMOTD-"}, {&PlayRules::isMatch, "----O---"},
      {&PlayRules::needsOpenSong, "N-------"},     {&PlayRules::keepsBestOfWeek, "-------W"},
  };
  for (const Case& each : kCases) {
    std::string kinds;
    // Position i stands for GAME_PLAY_MODE(i), so kKinds has to follow the order of that enum. In
    // "NBSM-TD-" positions 4 and 7 are dashes: keepsBest is false for O and W.
    for (size_t i = 0; i < kKinds.size(); ++i)
      kinds += RulesOf(GAME_PLAY_MODE(i)).*each.rule ? kKinds[i] : '-';
    EXPECT_EQ(kinds, each.kinds) << "rule " << &each - kCases;
  }
}
