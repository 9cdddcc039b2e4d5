// The end of a battle as it is looked at without one.

#include "cards/samples.h"
#include "navigation/messages/sample_texts.h"
#include "online/match/made_room.h"
#include "online/result/result_online_controller_sync_op3.h"
#include "session/global_service.h"

using namespace Mutiplayer;
using Panel = ResultOnlineControllerSyncOp3;

// `own` counts from 1 and must lie within `players`, since the list is read at `own` - 1. Scores
// fall by 310 a row, so with an empty `name` the second row has 1204 - 310 = 894. That row is out
// of the battle even while the others still run, so both states can be seen at once.
void Panel::ShowSampleRoom(int players, int own, bool isOver, const char* name) {
  ShowMadeRoom(players);
  for (int i = 0; i < players; ++i) {
    ServerPlayerView& player = *Room()->list_player_view[size_t(i)];
    player.sid = std::to_string(++asked_);  // nobody who was here
    player.score = (*name ? 123456 : 1204) - 310 * i;
    player.status = int(isOver || i == 1 ? PLAYER_VIEW_STATUS::DIE : PLAYER_VIEW_STATUS::RUNNING);
    player.battleRank *= *name ? 1000 : 1;
    if (*name) player.user_name = name;
  }
  SocketIOManager::Instance()->sid = Room()->list_player_view[size_t(own) - 1]->sid;
  GlobalService::Instance()->SetCurrentSongPlay(shop_samples::Songs()[*name ? 5 : 0]);
  // Clears what an earlier sample left, before Setup or OnFinish runs on the room filled above.
  isSetup = isOver_ = isFinishRoom = false;
  // OnFinish takes the place from 0, unlike `own`.
  isOver ? OnFinish(own - 1) : Setup();
  song_ = GlobalService::Instance()->CurrentSongPlay();
  ShowSong();
}

void Panel::ShowSample() {
  if (leaving.IsEmpty()) ShowSampleRoom(4, 2, false);  // on its screen a match fills it
}
void Panel::ShowSampleWon() {
  ShowSampleRoom(4, 1, true);
}
void Panel::ShowSampleLast() {
  ShowSampleRoom(4, 4, true);
}
void Panel::ShowSampleTwo() {
  ShowSampleRoom(2, 2, true);
}
void Panel::ShowSampleLong() {
  ShowSampleRoom(4, 2, false, SampleTexts::kLongTitle);
}

void Panel::ShowSampleForSale() {
  ShowSampleWon();
  song_->levelUnlock = 50;
  // ShowSampleWon has already drawn the song, so the new unlock level needs a second drawing.
  ShowSong();
}

void Panel::ShowSampleShards() {
  ShowSampleWon();
  OwnRow()->Shards().Show(7, 10);
}
