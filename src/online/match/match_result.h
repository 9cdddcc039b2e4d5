#pragma once

#include "online/match/match_link.h"

// The panel on which a match ends, on the match's own screen. It hides while the player watches another one.
// Where it lies, the music of the menus is heard.
class MatchResult : public Mutiplayer::ClientHandler {
 public:
  Event<bool> leaving;  // nothing of the match counts any more; whether its connection is to be closed, too

  virtual void Setup() = 0;                 // the player is out, or all are; a second time it only refreshes
  virtual void RefreshUI() = 0;             // with each push, as long as others play
  virtual void TakeFinish() = 0;            // as the room is now, it has ended
  virtual void OnFinish(int position) = 0;  // from 0; everything has been celebrated
  virtual void Init(int /*position*/) {}    // the shards of that place are on their way to it
  virtual void SaveSong() {}                // a set of shards may be full
  virtual bool IsSetup() const = 0;
  virtual bool CanBack() const = 0;
  virtual void CloseResult() = 0;

  void OnEnabled() override;

  void DelayReconnectSocket() { ReturnToRooms(*this); }
};
