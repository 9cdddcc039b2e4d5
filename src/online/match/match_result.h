#pragma once

#include "game.h"

// The panel on which a match ends, on the match's own screen. It hides while the player watches another one.
class MatchResult : public Component {
 public:
  Event<> leaving;  // the player has seen enough

  virtual void Setup() = 0;                 // the player is out, or all are; a second time it only refreshes
  virtual void RefreshUI() = 0;             // with each push, as long as others play
  virtual void OnFinish(int position) = 0;  // from 0
  virtual void Init(int /*position*/) {}    // the shards of that place are on their way to it
  virtual void SaveSong() {}                // a set of shards may be full
  virtual bool IsSetup() const = 0;
  virtual bool CanBack() const = 0;
  virtual void CloseResult() { leaving(); }
};
