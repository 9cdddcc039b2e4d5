#pragma once

#include "game.h"

// Ends a play that lasts only for a while, and offers what was tried.
class TrialPlay : public Component {
 public:
  virtual void ActiveTrialTheme() = 0;  // the field is set up with the song
  virtual void OnSongOver() = 0;        // it was shorter than the trial
  virtual void ReturnSongList() = 0;
  Event<> OnEnded;  // nothing more is played
};
