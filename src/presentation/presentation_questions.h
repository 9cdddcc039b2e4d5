#pragma once

#include <functional>

// What the look of a play asks of the features above it. They fill in their answers when the game starts;
// until then these hold.
struct PresentationQuestions {
  std::function<bool()> isPlayingPlaylist = [] { return false; };  // song after song
  std::function<void()> playSongFinishSound = [] {}, playStarCrownSound = [] {};
};

// Those of this run.
PresentationQuestions& AskedByPresentation();
