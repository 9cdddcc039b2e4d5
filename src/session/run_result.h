#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "playerdata/game_play_mode.h"

class ConfigSongDataItem;

enum class RunEnding : int32_t { Finished, Lost, Left, Restarted, TrialOver };

// What a run came to. The field leaves it; it is booked into the profile once, before any screen opens, and
// then told to everybody as MessageBusType::RunBooked. Screens only show it.
struct RunResult {
  std::shared_ptr<ConfigSongDataItem> song;
  GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL;
  RunEnding end = RunEnding::Lost;
  int score = 0;
  int bestBefore = 0;  // 0 before the first play
  bool isNewBest = false;
  int stars = 0, crowns = 0;                      // 0 to 3 each
  int perfect = 0, great = 0, good = 0, bad = 0;  // tiles of each grade
  float accuracy = 0;                             // notes hit, in per cent
  int longestStreak = 0;                          // of PERFECT and GREAT
  int continues = 0;                              // how often it went on after a mistake
  int coins = 0, diamonds = 0, boxes = 0;         // collected on the way
  float seconds = 0;                              // played
  bool isEndlessRefused = false;                  // the player was offered more rounds
  bool isFirst = false;                           // with it a new player's lesson is over
  int levelBefore = 0, level = 0;                 // the player's
  int experienceBefore = 0, experience = 0;       // in those levels
};

// That of the run which ended last; none before the first.
std::shared_ptr<const RunResult> LastRun();
// For the one place that books runs.
void BookLastRun(std::shared_ptr<const RunResult> run);
