/*
 * Runs one online match from the parsed song to the result. OnSongParsed reports ready,
 * OnRoomReadyToPlay starts the countdown, and Begin starts the field; from then on OnFrame sends
 * the score while pushes refresh the places. The match ends for this player by an own loss,
 * through ReportLoss and OnMeDie, or by OnRoomFinish, which reaches End directly or after the win
 * celebration; the second may follow the first. The flags isReady_, hasBegun_, isOut_ and
 * isRoomFinish, with IsLeaving from the base, decide which late events still count.
 */
#include "online/match/online_handle_manager.h"

#include "ads/ads_v2.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "gameplay/scene/play_cosmetics.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "online/lobby/lobby_message.h"
#include "online/lobby/online_analytic_helper.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Mutiplayer;
using Analytics = OnlineAnalyticHelper;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(OnlineHandleManager) {
  using Match = OnlineHandleManager;
  field("waittingPlayerCtrl", &Match::waittingPlayerCtrl).Required();
  field("countdown", &Match::countdown).Required();
  field("ingameCtrl", &Match::ingameCtrl).Required();
  field("result", &Match::result).Required();
  field("winEffect", &Match::winEffect).Required();
  field("effects", &Match::effects).Required();
  field("backBtn", &Match::backBtn).Required();
  field("emoticonBtn", &Match::emoticonBtn).Required();
  field("emoChoices", &Match::emoChoices).Required();
  method("ShowEmoticon", &Match::ShowEmoticon);
  method("SendEmoticon", &Match::SendEmoticon);
  method("BackToResult", &Match::BackToResult);
  method("ShowSample", &Match::ShowSample);
  method("ShowSampleWaiting", &Match::ShowSampleWaiting);
  method("ShowSampleCounting", &Match::ShowSampleCounting);
  method("ShowSampleTwo", &Match::ShowSampleTwo);
  method("ShowSampleLong", &Match::ShowSampleLong);
  method("ShowSampleWatching", &Match::ShowSampleWatching);
  method("ShowSampleWon", &Match::ShowSampleWon);
}

namespace {

constexpr double kLossReport = 0.5, kWinTime = 3;  // seconds
constexpr float kHiddenChange = 2;
constexpr int kBrightest = 4;  // phase of the room

AnalyticsHelper& Reports() {
  return AnalyticsHelper::Instance();
}

}  // namespace

// ---- Opening

void OnlineHandleManager::OnEnabled() {
  MatchLink::OnEnabled();
  SubscribeMessage();
  startSendingSync = false;
  Reports().LogNormalAnalytic("Battle Mode click");
  preferences().SetInt("PLAY_ONLINE_MODE", 0);
  // As if the interval had already passed, so the first send doesn't have to wait for it.
  lastSync = MAX_TIME_SYNC_SCORE;
  waittingPlayerCtrl->roomIsGone.Add(this, &OnlineHandleManager::LoseRoom);
  result->leaving.Add(this, &OnlineHandleManager::Leave);
}

void OnlineHandleManager::OnDisabled() {
  MatchLink::OnDisabled();
  UnsubscribeMessage();
}

void OnlineHandleManager::SubscribeMessage() {
  MessageBus::Subscribe(MessageBusType::OnMeDieOnline, this, &OnlineHandleManager::OnMeDie);
  IncreaseScoreInGame::OnScoreChange().Add(this, &OnlineHandleManager::OnScoreChange);
  GamePlayLoseLogic::OnGameLose().Add(this, &OnlineHandleManager::ProgressWhenGameLose);
}
// Reached from the loss, the finish and the ways out, and again from OnDisabled, so it has to bear
// repeated calls. It clears startSendingSync too, or OnFrame could still send a score.
void OnlineHandleManager::UnsubscribeMessage() {
  MessageBus::Unsubscribe(MessageBusType::OnMeDieOnline, this, &OnlineHandleManager::OnMeDie);
  IncreaseScoreInGame::OnScoreChange().Remove(this, &OnlineHandleManager::OnScoreChange);
  GamePlayLoseLogic::OnGameLose().Remove(this, &OnlineHandleManager::ProgressWhenGameLose);
  startSendingSync = false;
}

// ---- Until the song begins

void OnlineHandleManager::OnSongParsed() {
  // The song may be parsed only after a message leads away or the room has finished; the server
  // must not be told of it then.
  if (IsLeaving() || isRoomFinish) return;
  isReady_ = true;
  Reports().LogOnline("MP Player Song Ready");
  Reports().LogOnline("MP Player Ready Play");
  Ready2Play();
  Reports().LogTimeMoveToGPToReadySong();
  waittingPlayerCtrl->RefreshSyncUI();
}

void OnlineHandleManager::OnRoomSyncStatus(RoomServerData&) {
  if (isReady_ && !hasBegun_) waittingPlayerCtrl->RefreshSyncUI();
}

void OnlineHandleManager::OnRoomReadyToPlay() {
  if (!isReady_) return;
  // From here on RefreshSyncUI is no longer called, as ingameCtrl takes over the places from the
  // waiting view.
  hasBegun_ = true;
  ingameCtrl->TakePlaces(*waittingPlayerCtrl);
  countdown->StartCountDown(
      [self = Ref(this)] {
        // The countdown can end after this object is gone or a message has led away; the song must
        // not start then.
        if (self && !self->IsLeaving()) self->Begin();
      },
      true);
  Analytics::SetCurrentLocation(Analytics::LOCATION::actionphase);
  Analytics::LogWaitingTime();
  Reports().LogOnline("MP Player Battle Start");
  if (Room() && Room()->songData) Reports().LogBattlePlayerInfo(Profile().Level(), Room()->songData->songId);
}

void OnlineHandleManager::Begin() {
  TellSongBegins();
  GamePlayCore::Instance()->StartGame();
  Analytics::LogEventOnlineWithType(Analytics::ONLINEMODE_SONGSTART, IsCustomRoom());
  Reports().LogEventWithNumber(
      Analytics::ONLINEMODE_SONGSTART, Analytics::PREF_ONLINEMODE_SONGSTART_COUNTER,
      Analytics::LOG_ONLINEMODE_SONGSTART_LIST,
      {{Analytics::TYPEMODE, IsCustomRoom() ? Analytics::CUSTOMMATCH : Analytics::QUICKMATCH}});
}

// ---- The score

void OnlineHandleManager::OnFrame() {
  // A send needs both a request and a full interval. Subtracting instead of setting to zero keeps
  // the excess time: 1.02 intervals leave 0.02.
  if (startSendingSync && lastSync >= MAX_TIME_SYNC_SCORE) {
    startSendingSync = false;
    lastSync -= MAX_TIME_SYNC_SCORE;
    SyncScore(counter().score);
  } else {
    lastSync += Time().DeltaTime();
  }
}

void OnlineHandleManager::OnRoomSyncBehavior(RoomServerData&) {
  ingameCtrl->Refresh();
  if (result->IsSetup() && result->object().IsActive()) result->RefreshUI();
}

// ---- The player's own loss

void OnlineHandleManager::ProgressWhenGameLose() {
  // Unsubscribes itself first, so a loss is handled once. Later score changes are not followed
  // either; the last score goes out with PlayerDie.
  GamePlayLoseLogic::OnGameLose().Remove(this, &OnlineHandleManager::ProgressWhenGameLose);
  IncreaseScoreInGame::OnScoreChange().Remove(this, &OnlineHandleManager::OnScoreChange);
  startSendingSync = false;
  isOut_ = true;
  Reports().LogSongFail(GlobalService::Instance()->CurrentSongPlay(), false,
                        GamePlayCore::Instance()->reasonGameLose, RulesOf(GAME_PLAY_MODE::ONLINE).reportedAs,
                        "single");
  StartRoutine(ReportLoss());
}

Routine OnlineHandleManager::ReportLoss() {
  co_await RealSeconds(kLossReport);
  // If the room finishes during the delay, OnRoomFinish has already taken over, and neither the
  // server nor OnMeDie is to hear of the loss.
  if (isRoomFinish) co_return;
  PlayerDie(counter().score);
  // Comes back to OnMeDie through this object's own subscription, which therefore has to last
  // until now.
  MessageBus::Announce(Message(MessageBusType::OnMeDieOnline));
}

void OnlineHandleManager::OnMeDie(Message&) {
  MessageBus::Announce(Message(MessageBusType::StopAllEmotes));
  // Emotes stop in any case, but the result is opened and the loss reported only once.
  if (result->IsSetup()) return;
  result->Setup();
  TellLoss();
  UnsubscribeMessage();
  ShowAfterRun();
}

void OnlineHandleManager::TellLoss() {
  Reports().LogOnline("MP Player die");
  // Counterpart of the start that GamePlayOnlineCtrl::SetupGame reports for a new user.
  if (IsNewUser()) Reports().LogNormalAnalytic("FN Song End All", "From", "Online");
  if (IsCustomRoom()) Reports().LogOnline("MP_Custom_finish");
  Reports().AddFirebaseSegmentTimeEnd();
}

// Below the result: they are seen while another player is watched.
void OnlineHandleManager::ShowAfterRun() {
  backBtn->SetActive(true);
  emoticonBtn->SetActive(!isRoomFinish && ABTestManager::Instance()->ABTestNextEvolution().isUsingEmoticon);
}

// ---- The finish

void OnlineHandleManager::OnRoomFinish(RoomServerData& finished) {
  if (std::exchange(isRoomFinish, true)) return;
  startSendingSync = false;
  result->TakeFinish();
  countdown->object().SetActive(false);
  MessageBus::Announce(Message(MessageBusType::StopAllEmotes));
  ingameCtrl->Refresh();
  // Keeps the place within the list: a player missing among four gives 4, which becomes 3, and an
  // empty list gives 0.
  const int position = std::min(PositionOfMine(), std::max(int(finished.list_player_view.size()) - 1, 0));
  const auto mine = GetCurrentPlayer();
  // Without a point there are neither shards nor a celebration, even in place 0.
  if (!mine || mine->score < 1) return End(position);
  RewardShard(*result, position);
  if (position > 0) return End(position);
  // The field may play on during the celebration, and a loss in it must no longer be reported.
  GamePlayLoseLogic::OnGameLose().Remove(this, &OnlineHandleManager::ProgressWhenGameLose);
  StartRoutine(IEFinishGameWin());
}

void OnlineHandleManager::StopWatching() {
  if (const auto watching = dynamic_cast<SpectatorMode*>(GamePlayCore::Instance()->spectator.Get()))
    watching->End();
}

void OnlineHandleManager::End(int position) {
  // Watching ends before the field stops, and both before the result opens. Since isRoomFinish is
  // set by now, ShowAfterRun keeps the emoticon button off.
  StopWatching();
  GamePlayCore::Instance()->Stop();
  result->OnFinish(position);
  UnsubscribeMessage();
  ShowAfterRun();
}

Routine OnlineHandleManager::IEFinishGameWin() {
  isWinning = true;
  // Someone who is out can still win by score; the field is then left as it is.
  if (!isOut_) LetFieldPlayOn();
  AudioEffectManager::Instance()->PlayOnlineWin();
  if (room) room->RunPhase(kBrightest);
  winEffect->SetActive(true);
  effects->SetActive(false);  // the streak's place is taken
  co_await Seconds(kWinTime);
  winEffect->SetActive(false);
  isWinning = false;
  End(0);
}

// The music goes on, and neither a touch nor a miss counts any more.
void OnlineHandleManager::LetFieldPlayOn() {
  GamePlayCore& field = *GamePlayCore::Instance();
  field.lockTap = true;
  field.SetAutoplay(true);
  field.object().Get<NoteHitPrecisionLogic>()->SetEnabled(false);
  Destroy(*field.object().Get<IncreaseScoreInGame>());
  // Loops over a copy, since a hit may change activeTiles. Tiles marked reachedSync but not yet
  // hit are hit here, so they aren't left open now that touches are locked; red ones are left out.
  for (const Ref<TileBase>& tile : std::vector(field.activeTiles)) {
    if (tile && tile->reachedSync && !tile->isHit && !tile->IsRed()) tile->Hit(tile->object().Position());
  }
  if (!field.isPlaying && !field.isEnded) field.Resume();
}

// ---- Result and watching

void OnlineHandleManager::ShowResult(bool shown) {
  if (!result->IsSetup() || IsLeaving()) return;
  // Only on the way back to the result while the match still runs; a finished one needs no cover
  // for a change of player.
  if (const auto watching = dynamic_cast<SpectatorMode*>(GamePlayCore::Instance()->spectator.Get());
      watching && shown && !isRoomFinish)
    watching->StartFakeLoading(kHiddenChange, false);
  result->object().SetActive(shown);
  emoChoices->SetActive(false);
  if (!shown) ingameCtrl->BringToFront();
}

void OnlineHandleManager::BackToResult() {
  // Goes over the bus to GamePlayOnlineCtrl::OnHideOnlineResult, which calls ShowResult(true);
  // hiding takes the same way.
  MessageBus::Announce(Message(MessageBusType::HideOnlineResult, false));
}

void OnlineHandleManager::ShowEmoticon() {
  emoChoices->SetActive(!emoChoices->IsActive());
}
void OnlineHandleManager::SendEmoticon(int type) {
  emoChoices->SetActive(false);
  ShowEmo(type);
}

void OnlineHandleManager::OnKeyBack() {
  const auto stack = SSSceneManager::Instance();
  // Back does nothing until the result is set up, so it can't end a running game. After that, one
  // press brings a hidden result back, and the next closes it if CanBack allows.
  if (IsLeaving() || !result->IsSetup() || (stack && (stack->M_IsBusy() || stack->GetIsLoadingShield())))
    return;
  if (!result->object().IsActive()) return BackToResult();
  if (result->CanBack()) result->CloseResult();
}

// ---- Ways out

void OnlineHandleManager::CloseConnection() {
  // Before Close, so that a late change of score or a loss doesn't ask for a send on a closed
  // connection.
  UnsubscribeMessage();
  Close();
}

void OnlineHandleManager::StopMatch() {
  UnsubscribeMessage();
  // Ends a pending ReportLoss or IEFinishGameWin. The latter would have hidden winEffect itself,
  // so that is done here.
  StopAllRoutines();
  countdown->object().SetActive(false);
  winEffect->SetActive(false);
  StopWatching();
  GamePlayCore::Instance()->ForcePause();
}
