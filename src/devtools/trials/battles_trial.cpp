// The scene "Battles": the way to the battle server and its rooms, as text, and the doors to the screens that
// show them.

#include "catalogue/songs/song_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "liveops/visit/popup_session_controller.h"
#include "navigation/scene_manager.h"
#include "online/lobby/lobby_scene_controller.h"
#include "online/match/small_player_row.h"
#include "online/menu/mode_menu_controller.h"
#include "online/net/battle_session.h"
#include "playerdata/player_data_service.h"
#include "rankings/seasons/season_tutorial.h"
#include "session/sign_in.h"

using namespace Mutiplayer;

// Two kinds of control meet here: the methods a tester calls, and the callbacks of ClientHandler,
// which act on the login only while this scene is in front. The text on the label is not driven by
// those callbacks; OnFrame works it out anew from the session and the room.
class BattlesTrial : public ClientHandler {
 public:
  Ref<TextOrv> room;
  Ref<BattleModeLogin> login;

  void LogIn();
  void Search();
  void Leave();
  void OpenLobby() { OpenQuickMatch(); }
  void OpenRooms() { Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer); }
  void TakeAccount();
  void ShowShardsGuide();
  void ShowSeasonTutorial();

  void OnConfigured(Message&) { AbtestController::Instance()->RunAbSystem(true); }
  void OnCreated() override;
  // The scene has to hold a PlayerItemViewInGame, since the result of the search is used directly.
  void OnFirstFrame() override { FindOfType<PlayerItemViewInGame>()->ShowSample(); }
  void OnFrame() override;
  void OnDisconnected() override;
  void OnServerMaintain() override {
    if (IsInFront()) login->GiveUp("193");
  }

 private:
  // Else a screen was opened from here, and takes care of itself.
  static bool IsInFront() { return Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::IntroScene; }
  Routine OpenMenu(std::function<void(ModeMenuController&)> then);
  std::string shown_;
};

DESCRIBE(BattlesTrial) {
  field("room", &BattlesTrial::room).Required();
  field("login", &BattlesTrial::login).Required();
  method("LogIn", &BattlesTrial::LogIn);
  method("Search", &BattlesTrial::Search);
  method("Leave", &BattlesTrial::Leave);
  method("OpenLobby", &BattlesTrial::OpenLobby);
  method("OpenRooms", &BattlesTrial::OpenRooms);
  method("TakeAccount", &BattlesTrial::TakeAccount);
  method("ShowShardsGuide", &BattlesTrial::ShowShardsGuide);
  method("ShowSeasonTutorial", &BattlesTrial::ShowSeasonTutorial);
}

// What the start of the game would have done.
void BattlesTrial::OnCreated() {
  // The bus is set up before anything subscribes, and the subscription stands before Firebase
  // starts, so that a RemoteConfigFetched message sent early in its start still reaches
  // OnConfigured.
  MessageBus::Instance()->Initialize();
  MessageBus::Subscribe(MessageBusType::RemoteConfigFetched, this, &BattlesTrial::OnConfigured);
  FireBaseConfigManager::Instance()->InitializeFirebase();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  Orvane::SongManager::SongManager::LoadMainSongList();
}

void BattlesTrial::LogIn() {
  login->ConnectBattleMode(MutiplayerMode::QuickMatch, {});
}
void BattlesTrial::Search() {
  // The connection may be ready only after this component is gone, so the callback holds a Ref and
  // tests it before it joins a match.
  login->ConnectBattleMode(MutiplayerMode::QuickMatch, [self = Ref(this)] {
    if (self) self->JoinQuickMatch();
  });
}
void BattlesTrial::Leave() {
  // Without a room there is nothing to leave, and the call does nothing.
  if (Room()) LeaveRoom({});
}

void BattlesTrial::TakeAccount() {
  SignIn("battles");
}

void BattlesTrial::ShowShardsGuide() {
  StartRoutine(OpenMenu([](ModeMenuController& menu) { menu.OnClickMusicNoteGuideline(true); }));
}
void BattlesTrial::ShowSeasonTutorial() {
  // Put back to 0 before the menu opens, so that a value kept from an earlier showing has no say
  // in this one.
  preferences().SetInt(BattleRankingTutorial::PREF_BATTLE_TUT, 0);
  StartRoutine(OpenMenu([](ModeMenuController& menu) { menu.ShowTutorial(); }));
}
// Both guides share this way: open the menu's scene, wait until its controller exists, wait until
// home is free, then act on it. The function is taken by value because the routine keeps running
// after its caller has returned; a reference to the caller's lambda would dangle by then.
Routine BattlesTrial::OpenMenu(std::function<void(ModeMenuController&)> then) {
  constexpr double kNewsComes = 2;  // seconds: a guide waits until the player has read it
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::BATTLE_MODE);
  const auto isThere = [] { return FindOfType<ModeMenuController>() != nullptr; };
  co_await Until(isThere);
  co_await Seconds(kNewsComes);
  co_await Until(IsHomeFree);
  // Looked up again instead of kept from the first wait, since the player may have left the menu
  // in the meantime; then nothing is called.
  if (ModeMenuController* const menu = FindOfType<ModeMenuController>()) then(*menu);
}

void BattlesTrial::OnDisconnected() {
  if (isLogin() && IsInFront()) login->GiveUp("312");
}

void BattlesTrial::OnFrame() {
  // A call under way goes before the login, so the text can read "On the way" although isLogin()
  // is already true. The user's name is read only when logged in.
  std::string text = login->callInThisScript ? "On the way" : isLogin() ? "Logged in" : "Not connected";
  if (isLogin()) text += " as " + battleSession().CurrentBattleUser->user_name;
  if (Room()) {
    text += "\n\nRoom " + Room()->unique_id + ", " + std::to_string(Room()->status);
    // A room can be there before its song is, and then has no line for it.
    if (Room()->songData) text += "\n" + Room()->songData->songName;
    for (const auto& player : Room()->list_player_view) {
      text += "\n" + std::to_string(player->rank) + "  " + player->user_name + "  " +
              std::to_string(player->score);
    }
  }
  // The label is set only when the text differs from the last one. shown_ starts empty and the
  // text never is, so the first frame always writes.
  if (text != shown_) room->SetPlainText(shown_ = text);
}
