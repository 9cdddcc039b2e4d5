#pragma once

#include <functional>

// What home asks of the features beside it. They fill in their answers when the game starts; until then there
// is no playlist.
struct HomeQuestions {
  // Of the playlists, which lie over a tab.
  std::function<bool()> isPlaylistOpen = [] { return false; };
  std::function<void()> closePlaylists = [] {};
  // The weekly challenge is open to the player, who hasn't looked at it yet.
  std::function<bool()> isWeeklyChallengeNew = [] { return false; };
  // A survey of the first visit is still to come: music waits for its end.
  std::function<bool()> isSurveyComing = [] { return false; };
};

// Those of this run.
HomeQuestions& AskedByHome();
