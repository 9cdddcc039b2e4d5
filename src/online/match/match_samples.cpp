// A match as it is looked at without a server: three made players, and the field plays itself.

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "gameplay/scene/play_cosmetics.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "navigation/messages/sample_texts.h"
#include "online/match/game_play_online_ctrl.h"
#include "online/match/made_room.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Mutiplayer;

namespace {

// Both arrays need an entry for each made player, so at most four can be made.
constexpr const char *kMadeNames[] = {"Clara", "Maurice", "Fanny", "Béla"},
                     *kMadeCountries[] = {"de", "fr", "it", "jp"};

// The number runs from 0 to 3. For 2 it gives sid "3", battleRank 16, rank 3 and, for this one
// alone, the status WAIT.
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
  // Highest score first; players with equal scores keep their order. Scores of 10, 30 and 30 get
  // the ranks 3, 1 and 2.
  std::ranges::stable_sort(room.list_player_view, std::greater(),
                           [](const auto& player) { return player->score; });
  for (size_t i = 0; i < room.list_player_view.size(); ++i) room.list_player_view[i]->rank = int(i) + 1;
}

}  // namespace

void GamePlayOnlineCtrl::ShowSample() {
  FireBaseConfigManager::Instance()->InitDefaultData();
  Orvane::SongManager::SongManager::LoadMainSongList();
  const auto open = [this] {
    GlobalService::Instance()->SetCurrentSongPlay(
        ConfigManager::Instance()->configSongData()->records.front());
    OnSet({});
  };
  // Waits for the song data, since open takes the first record from it.
  CallWhen([] { return bool(ConfigManager::Instance()->configSongData()); }, open, 0, {.owner = this});
}

void ShowMadeRoom(int players) {
  SocketIOManager& link = *SocketIOManager::Instance();
  // The sid that the first made player gets, which makes that one oneself.
  link.sid = "1";
  link.Room = std::make_shared<RoomServerData>();
  link.Room->room_type = int(ROOM_TYPE::RANK);
  for (int i = 0; i < players; ++i) link.Room->list_player_view.push_back(MadePlayer(i));
}

void PlayOnInMadeRoom(int ownScore) {
  const SocketIOManager& link = *SocketIOManager::Instance();
  for (const auto& player : link.Room->list_player_view) {
    player->status = int(PLAYER_VIEW_STATUS::RUNNING);
    // The own score is the given one; the others grow by a random step, so places can change.
    // Order then renews list and ranks.
    player->score = player->sid == link.sid ? ownScore : player->score + Dice().Range(0, 7);
  }
  Order(*link.Room);
}

void OnlineHandleManager::ShowSample() {
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  ShowMadeRoom(4);
  // The routine waits a frame before it acts, so another sample called in the same frame can still
  // stop it or change the room.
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
  // Stops PlayMadeRoom, so it doesn't start the match and the waiting view stays.
  StopAllRoutines();
}

void OnlineHandleManager::ShowSampleCounting() {
  ShowSampleWaiting();
  for (const auto& player : Room()->list_player_view) player->status = int(PLAYER_VIEW_STATUS::RUNNING);
  // OnRoomReadyToPlay does nothing before isReady_ is set, hence the wait.
  CallWhen([this] { return isReady_; }, [this] { OnRoomReadyToPlay(); }, 0, {.owner = this});
}

void OnlineHandleManager::ShowSampleWatching() {
  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_NEXT_EVOLUTION";
  test->listData = {R"({"isUsingSpectator": true, "isUsingEmoticon": true})"};
  AbtestController::Instance()->listAllAbtestModel = {test};
  CallLater(7,
            [this] {
              // The cast isn't checked: spectator has to be a SpectatorMode by then.
              auto& watching = static_cast<SpectatorMode&>(*GamePlayCore::Instance()->spectator);
              watching.StartSpectatorMode();
              // The list is sorted by score with each made push, so this is the player in the
              // lowest place.
              watching.Watch(Room()->list_player_view.back());
              ShowAfterRun();
              ingameCtrl->BringToFront();
            },
            {.owner = this});
}

void OnlineHandleManager::ShowSampleWon() {
  CallLater(7,
            [this] {
              // Far above what the others can gain in seven seconds, some 140 at up to 7 points
              // every 0.35 seconds. Order has to run before the finish, which reads the place from
              // the list's order; place 0 with a score leads to the win.
              GetCurrentPlayer()->score = 9000;
              Order(*Room());
              OnRoomFinish(*Room());
            },
            {.owner = this});
}

// Plays the server's part: waits for the song, skips the countdown, then feeds made scores to the
// same handler as real pushes until OnRoomFinish sets isRoomFinish.
Routine OnlineHandleManager::PlayMadeRoom() {
  co_await NextFrame();  // what else is to be shown has been said
  const auto isReady = [this] { return isReady_; };
  co_await Until(isReady);
  for (const auto& player : Room()->list_player_view) player->status = int(PLAYER_VIEW_STATUS::RUNNING);
  waittingPlayerCtrl->object().SetActive(false);
  ingameCtrl->object().SetActive(true);
  ingameCtrl->Setup();
  ingameCtrl->Refresh();
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(true);
  field.StartGame();
  while (!isRoomFinish) {
    co_await Seconds(0.35);
    PlayOnInMadeRoom(counter().score);
    OnRoomSyncBehavior(*Room());
  }
}
