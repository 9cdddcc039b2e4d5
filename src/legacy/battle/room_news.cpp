/*
 * Turns what the battle room reports into bus messages for the game, and sends the field's score
 * and the player's death back to the room. A sync of the field only raises a flag; the frame step
 * later reads the score from the session counter and sends it.
 */
#include "legacy/battle/room_news.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "session/counter.h"

using Orvane::Cantrels::RoomNews;

DESCRIBE(RoomNews) {
  field("field", &RoomNews::field).Required();
}

namespace Orvane::Cantrels {

using enum Utils::MessageBus::MessageBusType;
using namespace Mutiplayer;

// At once: the next push may say something else.
static void TellRoomNews(Utils::MessageBus::MessageBusType type) {
  MessageBus::AnnouceHighPriorityMessage(Message(type));
}

void RoomNews::OnEnabled() {
  MatchLink::OnEnabled();
  MessageBus::Hear(OnMeDieOnline, this, &RoomNews::OnMeDie);
  field->OnSync.Add(this, &RoomNews::OnSync);
}

// ---- To the game

void RoomNews::OnRoomSyncStatus(RoomServerData&) {
  TellRoomNews(Evt_Room_Sync_Status);
}
void RoomNews::OnRoomReadyToPlay() {
  TellRoomNews(Evt_Room_Ready_To_Play);
}
void RoomNews::OnRoomSyncBehavior(RoomServerData&) {
  TellRoomNews(Evt_SyncBehaviorToRoom);
}
void RoomNews::OnRoomFinish(RoomServerData&) {
  // The flag is up before the message goes out, and a second finish finds it set and is not
  // announced again.
  if (!std::exchange(isRoomFinish, true)) TellRoomNews(Evt_Room_Finish);
}
void RoomNews::OnPlayerWasKicked(ReasonKickOut reason) {
  TellRoomNews(Evt_Kick_out);
  MatchLink::OnPlayerWasKicked(reason);
}
void RoomNews::OnRoomErrorToPlay() {
  TellRoomNews(Evt_Room_Error_To_Play);
  MatchLink::OnRoomErrorToPlay();
}
void RoomNews::OnDisconnected() {
  if (!isRoomFinish) TellRoomNews(Evt_Online_Disconnect);
  MatchLink::OnDisconnected();
}

// ---- To the room

void RoomNews::OnFrame() {
  constexpr double kBetweenScores = 0.35;  // seconds
  const double now = Time().RealTime();
  // The flag survives an early return, so syncs in the gap merge: two of them 0.1 and 0.2 seconds
  // after a send give one score, at about 0.35, with the value of that moment.
  if (!hasScore_ || isOut_ || isRoomFinish || IsLeaving() || now - sent_ < kBetweenScores) return;
  hasScore_ = false;
  sent_ = now;
  SyncScore(counter().score);
}

void RoomNews::OnMeDie(Message&) {
  // The exchange comes first, so the player counts as out even if the room has finished and
  // nothing is sent.
  if (!std::exchange(isOut_, true) && !isRoomFinish && !IsLeaving()) PlayerDie(counter().score);
}

}  // namespace Orvane::Cantrels
