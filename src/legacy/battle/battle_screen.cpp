/*
 * Runs a battle in an online room from loading to result, driven by messages about the room.
 * OnSongReady reports this player ready, OnRoomReadyToPlay starts the countdown, and
 * CountDownCompleted starts the play. OnRoomFinish ends it, for a winner who is still playing
 * after a short scene. The flags isReady_, hasBegun_ and isOver_ mark these stages, and the
 * handlers test them because messages and delayed calls can come late or twice. Every way out of
 * the play goes through StopPlay.
 */
#include "legacy/battle/battle_screen.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "base/game_const.h"
#include "charts/cantrel_gameplay_data.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "online/match/made_room.h"
#include "playerdata/player_data_service.h"
#include "results/ordering/vrax_analytics.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Orvane::Cantrels::Online;

DESCRIBE(BattleScreen) {
  base<Orvane::Cantrels::SongScreen>();
  field("news", &BattleScreen::news).Required();
  field("waitForPlayer", &BattleScreen::waitForPlayer).Required();
  field("countdown", &BattleScreen::countdown).Required();
  field("inGamePlayerControll", &BattleScreen::inGamePlayerControll).Required();
  field("result", &BattleScreen::result).Required();
  field("winnerPanel", &BattleScreen::winnerPanel).Required();
  method("ShowSample", &BattleScreen::ShowSample);
  method("ShowSamplePlaying", &BattleScreen::ShowSamplePlaying);
  method("ShowSampleWon", &BattleScreen::ShowSampleWon);
}
DESCRIBE(OnlMainGameControllerSyncOp3) {
  base<BattleScreen>();
}
DESCRIBE(OnlMainGameController) {
  base<BattleScreen>();
}

namespace Orvane::Cantrels::Online {

using GameState = DururIviroduzoGamePlaySyncOp3::GameState;
using Utils::AnalyticsHelper;

// ---- Opening

void BattleScreen::OnEnabled() {
  SongScreen::OnEnabled();
  using enum Utils::MessageBus::MessageBusType;
  MessageBus::Hear(Evt_Room_Sync_Status, this, &BattleScreen::OnRoomSyncStatus);
  MessageBus::Hear(Evt_Room_Ready_To_Play, this, &BattleScreen::OnRoomReadyToPlay);
  MessageBus::Hear(Evt_SyncBehaviorToRoom, this, &BattleScreen::OnRoomSyncBehavior);
  MessageBus::Hear(Evt_Room_Finish, this, &BattleScreen::OnRoomFinish);
  MessageBus::Hear(OnMeDieOnline, this, &BattleScreen::OnMeDie);
  MessageBus::Hear(Evt_Online_Disconnect, this, &BattleScreen::OnServerDisconnect);
  MessageBus::Hear(ReleaseGameplayCore, this, &BattleScreen::OnReleaseGameplay);
  // The parts are joined here: the waiting list and the result pass their wish to leave to `news`,
  // and `news` has this screen stop before it leaves.
  waitForPlayer->roomIsGone.Add(news.Get(), &RoomNews::LoseRoom);
  result->leaving.Add(news.Get(), &RoomNews::Leave);
  news->leavingAway.Add(this, &BattleScreen::StopHere);
  AnalyticsHelper::Instance().LogNormalAnalytic("Battle Mode click");
}

void BattleScreen::OnDisabled() {
  SongScreen::OnDisabled();
  // song_ is empty if the screen is disabled before OnSet has chosen a song.
  if (song_) Mutiplayer::DataSongInfor::ForgetFiles(*song_);
}

void BattleScreen::OnSet(const Any&) {
  song_ = GlobalService::Instance()->CurrentSongPlay();
  OpenSong();
}

void OnlMainGameControllerSyncOp3::OnSet(const Any& data) {
  BattleScreen::OnSet(data);
  preferences().SetInt("ONBOARDING_ONLINE", 1);
  preferences().SetInt("PLAY_ONLINE_MODE", 0);
}

// ---- Until the song begins

void BattleScreen::OnSongReady() {
  // Loading may end after the player has begun to leave or the room has finished; then this player
  // must not be reported ready.
  if (news->IsLeaving() || isOver_) return;
  // From here on the room's messages are heeded; OnRoomSyncStatus and OnRoomReadyToPlay do nothing
  // before it.
  isReady_ = true;
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  events.LogOnline("MP Player Song Ready");
  events.LogOnline("MP Player Ready Play");
  news->Ready2Play();
  events.LogTimeMoveToGPToReadySong();
  progressbar->object().SetActive(false);
  lbMessage->SetText("");
  levelLoader->Hide();
  waitForPlayer->RefreshSyncUI();
}

void BattleScreen::OnRoomSyncStatus(News&) {
  if (isReady_ && CurrentState() != UIState::TransitioningToGamePlay) waitForPlayer->RefreshSyncUI();
}

void BattleScreen::OnRoomReadyToPlay(News&) {
  // Once the change to the play is under way, a repeated message must not start a second game and
  // countdown.
  if (!isReady_ || CurrentState() == UIState::TransitioningToGamePlay) return;
  inGamePlayerControll->TakePlaces(*waitForPlayer);
  StartNewGame();
  countdown->StartCountDown(
      [self = Ref(this)] {
        if (self) self->CountDownCompleted();
      },
      true);
  AnalyticsHelper::Instance().LogOnline("MP Player Battle Start");
  AnalyticsHelper::Instance().LogNormalAnalytic("Battle Mode play");
}

void OnlMainGameController::OnNewGame() {
  VRAXAnalytics::SetBattleModePlay();
}

void BattleScreen::CountDownCompleted() {
  // The exchange stands last, so hasBegun_ is set only when the other tests let the song begin. A
  // second call finds it set and returns.
  if (news->IsLeaving() || isOver_ || IsOut() || std::exchange(hasBegun_, true)) return;
  news->TellSongBegins();
  gamelogic->OnStartGame(true);
}

// ---- The play

bool BattleScreen::IsOut() const {
  return gamelogic->CurrentState() == GameState::GameOver;
}

void BattleScreen::OnRoomSyncBehavior(News&) {
  inGamePlayerControll->Refresh();
  // The result has nothing to refresh until OnMeDie has set it up or the battle has ended.
  if (result->IsSetup()) result->RefreshUI();
}

// After the background a touch is needed to go on.
void BattleScreen::OnPaused(bool paused) {
  const bool isHeld = gamelogic->CurrentState() == GameState::Paused;
  // Only the return from the background matters, and only in a battle that has begun, is held and
  // isn't over.
  if (!paused && hasBegun_ && isHeld && !isOver_ && !news->IsLeaving()) ContinueGame(true);
}

void BattleScreen::OnMeDie(News&) {
  // A second message of the same loss would set up the result and count the events again.
  if (result->IsSetup() || news->IsLeaving()) return;
  counter().time_played = CantrelGameplayData::Instance()->timeInGamePlay;
  result->Setup();
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  events.LogOnline("MP Player die");
  events.LogNormalAnalytic("FN Song End All", "From", "Online");
  if (news->IsCustomRoom()) events.LogOnline("MP_Custom_finish");
  events.AddFirebaseSegmentTimeEnd();
}

// ---- The end

void BattleScreen::OnRoomFinish(News&) {
  // Only the first finish counts. The same flag keeps a late countdown, a late loaded song and a
  // return from the background from starting the play again.
  if (std::exchange(isOver_, true)) return;
  result->TakeFinish();
  countdown->object().SetActive(false);
  MessageBus::Announce(Message(MessageBusType::StopAllEmotes));
  inGamePlayerControll->Refresh();
  const auto mine = news->GetCurrentPlayer();
  const int position = news->PositionOfMine();
  // A player without a score gets neither a reward nor the winner's scene, even in position 0.
  if (!mine || mine->score < 1) return EndBattle(position);
  news->RewardShard(*result, position);
  // Position 0 is the first place. With a score of 50 and the play still going, the winner's scene
  // follows; with the same score but already out, the result comes at once.
  if (position > 0 || IsOut()) return EndBattle(position);
  StartRoutine(IEFinishGame());
}

// The music goes on, and no touch counts any more.
Routine BattleScreen::IEFinishGame() {
  constexpr double kWinTime = 3;  // seconds
  // Taken away before the scene begins, so a touch during these seconds can't lose the battle that
  // is already won.
  Field().canTouch = false;
  gamelogic->isListenThisSong = true;
  gamelogic->StopAllRoutines();
  if (!gamelogic->IsRunning()) gamelogic->PauseGame();  // no touch is waited for
  AudioEffectManager::Instance()->PlayOnlineWin();
  winnerPanel->SetActive(true);
  // StopHere stops this screen's routines, so a player who leaves during the wait gets no result
  // afterwards.
  co_await Seconds(kWinTime);
  EndBattle(0);
}

void BattleScreen::EndBattle(int position) {
  StopPlay();
  counter().time_played = CantrelGameplayData::Instance()->timeInGamePlay;
  result->OnFinish(position);
}

void BattleScreen::StopPlay() {
  // Called at any stage, so both the countdown and the winner's panel are hidden, whichever is
  // showing.
  countdown->object().SetActive(false);
  winnerPanel->SetActive(false);
  Field().canTouch = false;
  Field().StopAllRoutines();  // no next round, no loss
  Field().ForceStopSound();
  // The field and the game logic run routines of their own; stopping those of the screen wouldn't
  // end them.
  gamelogic->StopAllRoutines();
  gamelogic->PauseGame();
}

// ---- Ways out

void BattleScreen::OnServerDisconnect(News&) {
  LogInfo("OnServerDisconnect:1");
  StopHere();
}

void BattleScreen::StopHere() {
  // This includes a winner's scene that is still waiting to call EndBattle.
  StopAllRoutines();
  // A song still loading would otherwise go on after the battle was given up.
  levelLoader->StopAllRoutines();
  StopPlay();
}

void BattleScreen::OnHomeButtonClicked() {
  // The room is left first, before the general handling takes the player away from this screen.
  LeaveRoom();
  SongScreen::OnHomeButtonClicked();
}

void BattleScreen::OnKeyBack() {
  const auto stack = SSSceneManager::Instance();
  // Without a scene manager nothing counts as busy.
  const bool isBusy = stack && (stack->M_IsBusy() || stack->GetIsLoadingShield());
  // Back works only on a result that allows it. During the play and the countdown it does nothing,
  // so a battle isn't left by accident.
  if (!isBusy && !news->IsLeaving() && result->object().IsActive() && result->CanBack())
    result->CloseResult();
}

// ---- For pictures

void BattleScreen::ShowSample() {
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  ShowMadeRoom(4);
  // Play mode, room and song are set up before OpenSong, which takes the place of OnSet here.
  ChooseSampleSong();
  Field().startObj->ResetForNewGame();
  OpenSong();
}
void BattleScreen::ShowSamplePlaying() {
  StartRoutine(PlayMadeRoom());
}
void BattleScreen::ShowSampleWon() {
  ShowSamplePlaying();
  CallLater(9,
            [this] {
              // The made room first gets its last score, then the finish goes through `news`, the
              // same way as in a real battle.
              PlayOnInMadeRoom(9000);
              news->OnRoomFinish(*news->Room());
            },
            {.owner = this});
}

Routine BattleScreen::PlayMadeRoom() {
  const auto isReady = [this] { return isReady_; };
  // Goes through the same stages as a real battle: first the loaded song, then the end of the
  // countdown, which sets hasBegun_.
  co_await Until(isReady);
  PlayOnInMadeRoom(0);
  news->OnRoomReadyToPlay();
  const auto begins = [this] { return hasBegun_; };
  co_await Until(begins);
  GameConst::Now().isPlayAuto = true;
  for (;;) {
    co_await Seconds(0.35);
    // Tested after the wait, since the room may have finished during it and must not be played on.
    if (isOver_) co_return;
    // The others in the made room are moved on with the player's own score about three times a
    // second.
    PlayOnInMadeRoom(counter().score);
    news->OnRoomSyncBehavior(*news->Room());
  }
}

}  // namespace Orvane::Cantrels::Online
