#pragma once

#include "online/match/count_down_controller.h"
#include "online/match/emotions.h"
#include "online/match/match_result.h"
#include "online/match/player_in_game.h"
#include "online/match/waiting_panel.h"

class PlayBackground;

// Runs a match on the field of its screen: everybody ready, the count-down, the score that travels, the
// player's loss, the finish. Whatever leads away from here is one message: after it nothing is sent, shown or
// started.
class OnlineHandleManager : public Mutiplayer::ClientHandler {
  DESCRIBED;

 public:
  static constexpr float MAX_TIME_SYNC_SCORE = 0.35f;  // seconds of credit that a score takes

  Ref<PlayBackground> room;  // or none; the screen tells which

  void OnSongParsed();  // the field is ready to be played
  void ShowResult(bool shown);
  void ShowEmoticon();
  void SendEmoticon(int type);
  void BackToResult();
  void OnKeyBack();
  void CloseConnection();
  void GoHome();
  Mutiplayer::ROOM_TYPE GetRoomType() const { return roomType; }
  bool IsLeaving() const { return isLeaving_; }
  Event<> leavingAway;  // a message leads away from here

  void OnRoomSyncStatus(Mutiplayer::RoomServerData&) override;
  void OnRoomReadyToPlay() override;
  void OnRoomSyncBehavior(Mutiplayer::RoomServerData&) override;
  void OnRoomFinish(Mutiplayer::RoomServerData&) override;
  void OnPlayerWasKicked(Mutiplayer::ReasonKickOut reason) override;
  void OnRoomErrorToPlay() override;
  void OnServerMaintain() override;
  void OnDisconnected() override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;

  void ShowSample();
  void ShowSampleWaiting();
  void ShowSampleCounting();
  void ShowSampleTwo();
  void ShowSampleLong();
  void ShowSampleWatching();
  void ShowSampleWon();

 private:
  void SubscribeMessage();
  void UnsubscribeMessage();
  bool IsCustomRoom() const { return roomType == Mutiplayer::ROOM_TYPE::NORMAL; }

  void Begin();
  void OnScoreChange(int) { startSendingSync = true; }
  void ProgressWhenGameLose();
  Routine ReportLoss();
  void OnMeDie(Message&);
  void TellLoss();
  void ShowAfterRun();

  int PositionOfMine() const;
  Routine IEFinishGameWin();
  void LetFieldPlayOn();
  void StopWatching();
  void End(int position);
  void RewardShard(int position);

  // A message, and what its OK does; the first one alone.
  void LeadAway(const char* text, std::function<void()> then);
  void Leave(bool closes);
  bool StopHere();
  bool CanBackupRuby() const;
  const char* TextForLost();

  Routine PlayMadeRoom();

  Ref<WaittingPanelControll> waittingPlayerCtrl;
  Ref<CountDownController> countdown;
  Ref<PlayerInGameController> ingameCtrl;
  Ref<MatchResult> result;
  Ref<SceneObject> winEffect, effects, backBtn, emoticonBtn, emoChoices;

  Mutiplayer::ROOM_TYPE roomType = Mutiplayer::ROOM_TYPE::RANK;
  float lastSync = 0;  // seconds of credit
  bool startSendingSync = false;
  bool isReady_ = false, isRoomFinish = false, isAppHasPause = false, isWinning = false;
  bool hasBegun_ = false;  // nobody waits for the others any more
  bool isOut_ = false;  // the player's own run is over
  bool isLeaving_ = false;
};
