// A match as it is looked at without a server: three made players, and the field plays itself.

#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "gameplay/scene/play_cosmetics.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "navigation/messages/sample_texts.h"
#include "online/match/game_play_online_ctrl.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Mutiplayer;

namespace {

constexpr const char *kMadeNames[] = {"Clara", "Maurice", "Fanny", "Béla"}, *kMadeCountries[] = {"de", "fr", "it", "jp"};

std::shared_ptr<ServerPlayerView> MadePlayer(int number) {
  const auto player = std::make_shared<ServerPlayerView>();
  player->sid = std::to_string(number + 1);
  player->user_name = kMadeNames[number];
  player->country = kMadeCountries[number];
  player->battleRank = number * 8;
  player->rank = number + 1;
  player->status = int(number == 2 ? PLAYER_VIEW_STATUS::WAIT : PLAYER_VIEW_STATUS::RUNNING);
  return player;
}

void Order(RoomServerData& room) {
  std::ranges::stable_sort(room.list_player_view, std::greater(), [](const auto& player) { return player->score; });
  for (size_t i = 0; i < room.list_player_view.size(); ++i) room.list_player_view[i]->rank = int(i) + 1;
}

}  // namespace

void OnlineHandleManager::ShowMadeRoom(int players) {
  SocketIOManager& link = *SocketIOManager::Instance();
  link.sid = "1";
  link.Room = std::make_shared<RoomServerData>();
  link.Room->room_type = int(ROOM_TYPE::RANK);
  for (int i = 0; i < players; ++i) link.Room->list_player_view.push_back(MadePlayer(i));
  isReady_ = true;
}

void OnlineHandleManager::ShowSample() {
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  ShowMadeRoom(4);
  StartRoutine(PlayMadeRoom());
}

void OnlineHandleManager::ShowSampleTwo() {
  ShowMadeRoom(2);
}

void OnlineHandleManager::ShowSampleLong() {
  for (const auto& player : Room()->list_player_view) {
    player->user_name = SampleTexts::kLongTitle;
    player->score = 123456;
  }
}

void OnlineHandleManager::ShowSampleWaiting() {
  StopAllRoutines();
  waittingPlayerCtrl->RefreshSyncUI();
}

void OnlineHandleManager::ShowSampleCounting() {
  ShowSampleWaiting();
  for (const auto& player : Room()->list_player_view) player->status = int(PLAYER_VIEW_STATUS::RUNNING);
  OnRoomReadyToPlay();
}

void OnlineHandleManager::ShowSampleWatching() {
  CallLater(4, [this] {
    auto& watching = static_cast<SpectatorMode&>(*GamePlayCore::Instance()->spectator);
    watching.StartSpectatorMode();
    watching.Watch(Room()->list_player_view.back());
    ShowAfterRun();
    ingameCtrl->BringToFront();
  }, {.owner = this});
}

void OnlineHandleManager::ShowSampleWon() {
  CallLater(4, [this] {
    GetCurrentPlayer()->score = 9000;
    Order(*Room());
    OnRoomFinish(*Room());
  }, {.owner = this});
}

Routine OnlineHandleManager::PlayMadeRoom() {
  co_await NextFrame();  // what else is to be shown has been said
  for (const auto& player : Room()->list_player_view) player->status = int(PLAYER_VIEW_STATUS::RUNNING);
  ingameCtrl->object().SetActive(true);
  ingameCtrl->Setup();
  ingameCtrl->Refresh();
  GamePlayCore& field = *GamePlayCore::Instance();
  const auto isSetUp = [&field] { return field.CanStart(); };
  co_await Until(isSetUp);
  field.SetAutoplay(true);
  field.StartGame();
  while (!isRoomFinish) {
    co_await Seconds(0.35);
    for (const auto& player : Room()->list_player_view) {
      player->score += player->sid == Sid() ? counter().score - player->score : Dice().Range(0, 7);
    }
    Order(*Room());
    OnRoomSyncBehavior(*Room());
  }
}
