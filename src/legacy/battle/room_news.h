#pragma once

#include "base/bus/message_bus.h"
#include "online/match/match_link.h"

namespace Orvane::Cantrels {

class InGameUIControllerSyncOp3;

// Between the older engine and the battle server: what the room says is announced, and what the field has to
// say is sent.
class RoomNews : public MatchLink {
 public:
  Ref<InGameUIControllerSyncOp3> field;

  void OnEnabled() override;
  void OnFrame() override;

  void OnRoomSyncStatus(Mutiplayer::RoomServerData&) override;
  void OnRoomReadyToPlay() override;
  void OnRoomSyncBehavior(Mutiplayer::RoomServerData&) override;
  void OnRoomFinish(Mutiplayer::RoomServerData&) override;
  void OnPlayerWasKicked(Mutiplayer::ReasonKickOut reason) override;
  void OnRoomErrorToPlay() override;
  void OnDisconnected() override;

 private:
  void OnSync() { hasScore_ = true; }
  void OnMeDie(Utils::MessageBus::Message&);

  bool hasScore_ = false, isOut_ = false;
  double sent_ = 0;  // the latest score, in real time
};

}  // namespace Orvane::Cantrels
