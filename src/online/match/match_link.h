#pragma once

#include "online/net/client_handler.h"

class MatchResult;

// The base of what runs a match: every way out of it that the server, the line or the player takes. Whatever
// leads away is one message; after it nothing is sent, shown or started.
class MatchLink : public Mutiplayer::ClientHandler {
 public:
  Event<> leavingAway;  // a message leads away from here

  void Leave(bool closes);  // the player has chosen a way; whether the connection is to be closed, too
  void LoseRoom();          // the game doesn't know it any more
  void GoHome();
  virtual void CloseConnection() { Close(); }
  Mutiplayer::ROOM_TYPE GetRoomType() const { return roomType; }
  bool IsCustomRoom() const { return roomType == Mutiplayer::ROOM_TYPE::NORMAL; }
  bool IsLeaving() const { return isLeaving_; }
  void TellSongBegins() const;  // of a match: it counts for missions, too
  int PositionOfMine() const;   // from 0
  void RewardShard(MatchResult& result, int position) const;

  void OnEnabled() override;
  void OnPaused(bool paused) override { isAppHasPause |= paused; }
  void OnPlayerWasKicked(Mutiplayer::ReasonKickOut reason) override;
  void OnRoomErrorToPlay() override;
  void OnServerMaintain() override;
  void OnDisconnected() override;

 protected:
  virtual void StopMatch() {}  // all of it, here and now
  // A message, and what its OK does; the first one alone.
  void LeadAway(const char* text, std::function<void()> then);

  bool isRoomFinish = false;

 private:
  bool StopHere();
  void GoBack();  // to where the match was found
  bool CanBackupRuby() const;
  const char* TextForLost();

  Mutiplayer::ROOM_TYPE roomType = Mutiplayer::ROOM_TYPE::RANK;
  bool isAppHasPause = false;
  bool isLeaving_ = false;
};

// In a moment.
void ReturnToRooms(Component& from);
