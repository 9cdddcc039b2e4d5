#pragma once

#include <functional>

// What was won and waits at home, in the order in which it is given.
enum class Won { RewardSong, Tournament, WeeklyChallenge, WordHunt, DaysGift };

// A visit at home brings one thing. `open` is asked at a quiet moment of each visit: it opens what there is
// to show and says so, or answers false at once.
void AtHome(Won what, std::function<bool()> open);

// Opens the first that is there; false: nothing was won.
bool OpenWhatWasWon();
