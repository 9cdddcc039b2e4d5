#pragma once

#include "base/bus/question.h"

// What home asks of the features beside it. They fill in their answers when the game starts; until then there
// is no playlist.
struct HomeQuestions {
  // Of the playlists, which lie over a tab.
  Question<bool()> isPlaylistOpen = [] { return false; };
  Question<void()> closePlaylists = [] {};
  // The weekly challenge is open to the player, who hasn't looked at it yet.
  Question<bool()> isWeeklyChallengeNew = [] { return false; };
  // A survey of the first visit is still to come: music waits for its end.
  Question<bool()> isSurveyComing = [] { return false; };
};

// Those of this run.
HomeQuestions& AskedByHome();
