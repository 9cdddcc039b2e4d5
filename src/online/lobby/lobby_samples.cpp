// The lobby as it is looked at without a server.

#include "navigation/messages/sample_texts.h"
#include "online/lobby/lobby_scene_handler.h"
#include "online/net/battle_session.h"

using namespace Mutiplayer;

namespace {

// The number indexes four names and countries, so it must lie between 0 and 3. The sid is one
// higher: player 0 has "1", the sid that SampleRoom makes the owner. Player 2 gets 6 wins, 5
// losses, an elo of 1100 and rank 16.
std::shared_ptr<ServerPlayerView> SamplePlayer(int number) {
  constexpr const char *kNames[] = {"Clara", "Maurice", "Fanny", "Béla"},
                       *kCountries[] = {"de", "fr", "it", "jp"};
  const auto player = std::make_shared<ServerPlayerView>();
  player->sid = std::to_string(number + 1);
  player->user_name = kNames[number];
  player->country = kCountries[number];
  player->win = 12 - 3 * number, player->lose = 3 + number, player->elo = 1240 - 70 * number;
  player->battleRank = number * 8;
  return player;
}

std::shared_ptr<RoomServerData> SampleRoom(ROOM_TYPE type, int players) {
  const auto room = std::make_shared<RoomServerData>();
  room->unique_id = "1007";
  room->room_type = int(type);
  room->owner = "1";
  for (int i = 0; i < players; ++i) room->list_player_view.push_back(SamplePlayer(i));
  room->songData = std::make_shared<DataSongInfor>();
  room->songData->qrdId = "sample";
  room->songData->songName = "Für Elise";
  room->songData->author = "Ludwig van Beethoven";
  return room;
}

}  // namespace

void LobbySceneHandler::ShowSample() {
  SocketIOManager::Instance()->sid = "1";
  battleSession().CurrentBattleUser = SamplePlayer(0);
  type = ROOM_TYPE::RANK;
  // Reads the type to pick the banner, so the type is set before. Search is then called directly,
  // without the login that SetupUI would go through.
  ResetUIData();
  Search();
}

void LobbySceneHandler::ShowSampleFound() {
  // The room has to be in place first, since the handler reads it through Room() and not only from
  // the argument.
  SocketIOManager::Instance()->Room = SampleRoom(ROOM_TYPE::RANK, 4);
  OnRoomMove2GamePlay(*Room());
}

void LobbySceneHandler::ShowSampleRoom() {
  SocketIOManager::Instance()->Room = SampleRoom(ROOM_TYPE::NORMAL, 3);
  SetupUI(ROOM_TYPE::NORMAL);
}

void LobbySceneHandler::ShowSampleEmpty() {
  SocketIOManager::Instance()->Room = SampleRoom(ROOM_TYPE::NORMAL, 1);
  // Removed before SetupUI, so that the lobby is drawn without a song from the start.
  Room()->songData = nullptr;
  SetupUI(ROOM_TYPE::NORMAL);
}

void LobbySceneHandler::ShowSampleLong() {
  ShowSampleRoom();
  Room()->unique_id = "1234567890";
  Room()->songData->songName = SampleTexts::kLongTitle;
  for (const auto& player : Room()->list_player_view) {
    player->user_name = "<b>{0}</b> " + SampleTexts::Long().substr(0, 28);
    player->win = player->lose = 123456;
  }
  // ShowSampleRoom has already drawn the short texts, so the lobby is drawn again with the long
  // ones.
  ShowNormalLobby();
}
