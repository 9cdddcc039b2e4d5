#pragma once

#include "catalogue/assets/styles/button_bg_style.h"
#include "online/chat/chat_char_controller.h"
#include "online/lobby/battle_mode_login.h"
#include "online/lobby/choose_song_box.h"
#include "online/lobby/lobby_auto_start.h"
#include "online/lobby/lobby_lights.h"
#include "ui/visual_state/visual_state.h"

// Where the players of a room wait for their match: found by the server, or in a room of their own, whose
// host starts it.
class LobbySceneHandler : public Mutiplayer::ClientHandler {
 public:
  using ROOM_TYPE = Mutiplayer::ROOM_TYPE;

  Ref<SceneObject> customBaner, normalBaner;  // what only a room has, and only a search
  Ref<SceneObject> layOut;                    // the seats
  std::vector<Ref<MutilItemView>> listItemView;
  Ref<LobbyLights> lights;
  Ref<SceneObject> back, connecting;
  Ref<Button> playOnlineBtn;
  Ref<BtnStyleLoader> playOnlineStyle;
  Ref<TextOrv> startTxt;
  Ref<TextOrv> lbRoomId, lbMessage;           // of a room
  Ref<TextOrv> lbCountDownTour, lbSearching;  // of a search: its clock, and what goes on
  Ref<TextOrv> lbShowRubyForOnline;
  Ref<BattleModeLogin> modeLogin;
  Ref<AutoStartModeController> autoModeController;
  Ref<SceneObject> autoMode;  // it, with what it is called
  Ref<ChatCharController> chatCharacter;
  Ref<SongItemChoose> songItem;
  bool needCheckSongApplicable = false;  // whether everybody in the room can play its song
  Ref<VisualState> page;                 // "Room" and "Chat"

  void SetupUI(ROOM_TYPE kind);
  void OnPlayBtnClicked();
  void SetAutoPlayGame();
  void SetOnOffAutoMode();
  void OnBackKeyAndroid();
  void GoBackToRoomList();
  void GoBackToMainMenu();
  bool IsPlay() const { return _isPlay; }  // a start is under way: nobody starts again, or leaves

  void HideChat() { chatCharacter->HideChatHistory(); }
  void OnChatMoved(bool isShown);  // the seats make room for it

  void OnFrame() override;
  void OnDisabled() override;
  void OnDisconnected() override;
  void OnRoomInfoStatus(Mutiplayer::RoomServerData& room) override;
  void OnRoomChangedMode(Mutiplayer::RoomServerData& room) override;
  void OnRoomMove2GamePlay(Mutiplayer::RoomServerData& room) override;
  void OnPlayerWasKicked(Mutiplayer::ReasonKickOut reason) override;
  void OnServerMaintain() override;
  void OnRoomResetSong() override;
  void OnRoomChat(const std::string& sid, const std::string& text) override;
  void OnReported() override { HideChat(); }

  void ShowSample();  // a search
  void ShowSampleFound();
  void ShowSampleRoom();
  void ShowSampleLong();
  void ShowSampleEmpty();  // a room in which one waits alone

 private:
  void ResetUIData();
  void Search();
  void ShowNormalLobby();
  void UpdatePlayerLobbyStatus();
  void ShowStart();
  void ShowWaitingLine();
  void ShowReward();
  size_t Members() const { return Room() ? Room()->list_player_view.size() : 0; }
  bool IsRoomLobby() const { return type == ROOM_TYPE::NORMAL; }

  void SetIsPlay(bool isPlay);
  Routine UnlockPlay();
  Routine CheckSong();
  Routine StartByItself();
  Routine GoToFoundMatch();
  void GoToGameplayScene();

  void LeadAway();
  void Fail(const char* reason, const char* text = "870");
  void FailToLeave();

  ROOM_TYPE type = ROOM_TYPE::RANK;
  bool _isPlay = false;
  bool isSearching_ = false;  // the clock runs
  bool isStarting_ = false;   // by itself
  double openedAt_ = 0;       // in real time
  int shownSecond_ = -1;
  RoutineHandle unlock_, toMatch_;
};
