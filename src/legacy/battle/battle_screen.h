#pragma once

#include "legacy/battle/room_news.h"
#include "legacy/notes/song_screen.h"
#include "online/match/count_down_controller.h"
#include "online/match/match_result.h"
#include "online/match/player_in_game.h"

namespace Orvane::Cantrels::Online {

// A battle on the older engine: everybody waits for the others, a count, the play with all places above it,
// and its end on the panel of the screen.
class BattleScreen : public SongScreen {
 public:
  Ref<RoomNews> news;
  Ref<WaittingPanelControll> waitForPlayer;
  Ref<CountDownController> countdown;
  Ref<PlayerInGameController> inGamePlayerControll;
  Ref<MatchResult> result;
  Ref<SceneObject> winnerPanel;

  void LeaveRoom() { news->Leave(true); }
  void CountDownCompleted();
  void OnHomeButtonClicked() override;

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnKeyBack() override;
  void OnPaused(bool paused) override;

  // A made room that waits; one that plays, one that is won.
  void ShowSample();
  void ShowSamplePlaying();
  void ShowSampleWon();

 private:
  using News = Utils::MessageBus::Message;
  void OnSongReady() override;
  void OnRoomSyncStatus(News&);
  void OnRoomReadyToPlay(News&);
  void OnRoomSyncBehavior(News&);
  void OnRoomFinish(News&);
  void OnMeDie(News&);
  void OnServerDisconnect(News&);
  void OnReleaseGameplay(News&) { LeaveRoom(); }

  bool IsOut() const;
  Routine IEFinishGame();
  void StopPlay();
  void StopHere();
  void EndBattle(int position);  // from 0
  Routine PlayMadeRoom();

  LevelLoader::SongRow song_;  // of this battle
  bool isReady_ = false, hasBegun_ = false, isOver_ = false;
};

class OnlMainGameControllerSyncOp3 : public BattleScreen {
 public:
  void OnSet(const Any& data) override;
};

// That of the generation before.
class OnlMainGameController : public BattleScreen {
  void OnNewGame() override;
};

}  // namespace Orvane::Cantrels::Online
