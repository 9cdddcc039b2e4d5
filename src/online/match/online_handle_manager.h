#pragma once

#include "online/match/count_down_controller.h"
#include "online/match/emotions.h"
#include "online/match/match_link.h"
#include "online/match/match_result.h"
#include "online/match/player_in_game.h"
#include "online/match/waiting_panel.h"

class PlayBackground;

// Runs a match on the field of its screen: everybody ready, the count-down, the score that travels, the
// player's loss, the finish.
class OnlineHandleManager : public MatchLink {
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
  void CloseConnection() override;

  void OnRoomSyncStatus(Mutiplayer::RoomServerData&) override;
  void OnRoomReadyToPlay() override;
  void OnRoomSyncBehavior(Mutiplayer::RoomServerData&) override;
  void OnRoomFinish(Mutiplayer::RoomServerData&) override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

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

  void Begin();
  void OnScoreChange(int) { startSendingSync = true; }
  void ProgressWhenGameLose();
  Routine ReportLoss();
  void OnMeDie(Message&);
  void TellLoss();
  void ShowAfterRun();

  Routine IEFinishGameWin();
  void LetFieldPlayOn();
  void StopWatching();
  void End(int position);

  void StopMatch() override;

  Routine PlayMadeRoom();

  Ref<WaittingPanelControll> waittingPlayerCtrl;
  Ref<CountDownController> countdown;
  Ref<PlayerInGameController> ingameCtrl;
  Ref<MatchResult> result;
  Ref<SceneObject> winEffect, effects, backBtn, emoticonBtn, emoChoices;

  float lastSync = 0;  // seconds of credit
  bool startSendingSync = false;
  bool isReady_ = false, isWinning = false;
  bool hasBegun_ = false;  // nobody waits for the others any more
  bool isOut_ = false;     // the player's own run is over
};
