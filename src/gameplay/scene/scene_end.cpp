/*
 * Takes a run from the offer of another round to the result. ShowEndlessPopup starts a routine
 * that may have to wait for an ad, and canShowPopupAskEndless is the flag by which the ad's
 * callbacks let it go on. EndGame stops the field, books the run and opens the result screen.
 * These paths share isOver_: whichever sets it first ends the run, and those that come later
 * return. A trial is handed to trialCtrl instead and booked in OnTrialEnded.
 */
#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "ads/policy/ad_after_loss.h"
#include "analytics/analytics_helper.h"
#include "analytics/fps_tracker.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "catalogue/assets/image_factory.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/run_booking.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "rewards/ads/progression_fs_reward.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/run_news.h"

using Orvane::Utils::AnalyticsHelper;

// The offer after the first round, and the way to the result.

using orv::AdsEventType;

namespace {

constexpr const char* kPlacement = "gameplay";

// What the reasons mean that are counted with the song.
RunEnding EndingFor(std::string_view reason) {
  if (reason == "end_tutorial" || reason == "end_autoplay" || reason == "user_quit")
    return RunEnding::Finished;
  // So "saga_failed" and "user_failed" are lost, while "leave_lesson" and the "no_reason" of a
  // message without text count as left.
  return reason.ends_with("_failed") ? RunEnding::Lost : RunEnding::Left;
}

}  // namespace

// ---- A trial

void GamePlaySceneController::BeginTrial() {
  // RegisterEvents has added this handler already. It comes off so that a loss in a trial doesn't
  // lead to the revive offer.
  GamePlayLoseLogic::OnGameLose().Remove(this, &GamePlaySceneController::ProgressWhenGameLose);
  trialCtrl->OnEnded.Add(this, &GamePlaySceneController::OnTrialEnded);
  trialCtrl->ActiveTrialTheme();
}

void GamePlaySceneController::OnTrialEnded() {
  // Reads the old flag and sets it in one step, so a second report books nothing.
  if (std::exchange(isOver_, true)) return;
  FPSTracker::DisableTracker();
  BookRun(ResultOfRun(RunEnding::TrialOver));
}

// ---- The offer

void GamePlaySceneController::ShowEndlessPopup(const EndlessAnswers& answers) {
  if (IsTrial()) return trialCtrl->OnSongOver();
  StartRoutine(AskEndless(answers));
}

// The answers are taken by value, because the routine outlives the call that handed them over by
// reference.
Routine GamePlaySceneController::AskEndless(EndlessAnswers answers) {
  co_await EndOfFrame();
  // Has to be set before the ad is asked for: an ad that answers at once sets the flag to true,
  // and a later assignment would undo that and leave the routine waiting.
  canShowPopupAskEndless = !GlobalService::Instance()->Rules().hasAdBeforeRounds || IsAdAfterLossTooSoon();
  if (!canShowPopupAskEndless) ShowEndlessModeAd();
  const auto isAdOver = [this] { return canShowPopupAskEndless; };
  co_await Until(isAdOver);
  // Taken off again so that later ads don't reach the handler. The run may have ended during the
  // wait, which is why isOver_ is tested before the popup opens.
  orv::AdsV2::eventHook().Remove(this, &GamePlaySceneController::HandleEventAdsWhenShowEndlessPopup);
  if (isOver_) co_return;
  if (answers.afterAd) answers.afterAd();
  uiEndLessModePopup->object().SetActive(true);
  uiEndLessModePopup->Show(answers.yes, answers.no, answers.timeOut);
}

void GamePlaySceneController::ShowEndlessModeAd() {
  if (ConfigManager::Instance()->configsFrb->fs_commercial_break_new_ui) {
    // The answer may come when this controller is gone, so the lambda holds a Ref and tests it.
    // The ad is noted in both cases.
    const auto goOn = [self = Ref(this)] {
      if (self) self->canShowPopupAskEndless = true;
      NoteAdAfterLoss();
    };
    return ProgressionFSReward::ShowProgressionFS({true, false, "fs_progression_endless", "endless", goOn});
  }
  // This ad can report through the event hook or through the callback below, and either one frees
  // the routine. The hook covers an ad that fails or isn't ready.
  Event<orv::AdsEvent>& news = orv::AdsV2::eventHook();
  // Removing it first keeps the handler from being on the hook twice.
  news.Remove(this, &GamePlaySceneController::HandleEventAdsWhenShowEndlessPopup);
  news.Add(this, &GamePlaySceneController::HandleEventAdsWhenShowEndlessPopup);
  AnalyticsHelper::Instance().LogScreenView("endless_mode");
  AdHelper::Instance()->StartCoroutine_ShowFullAds({}, kPlacement, [self = Ref(this)] {
    if (self) self->canShowPopupAskEndless = true;
  });
}

void GamePlaySceneController::HandleEventAdsWhenShowEndlessPopup(const orv::AdsEvent& event) {
  if (event.type == AdsEventType::INTER_SHOW_FAILED || event.type == AdsEventType::INTER_CLOSE ||
      event.type == AdsEventType::INTER_SHOW_NOTREADY)
    canShowPopupAskEndless = true;
}

// ---- The end

void GamePlaySceneController::EndGame(const std::string& reason, bool isRestartFlow) {
  if (!GamePlayCore::GetInstance(false) || isOver_) return;
  // Handed over before isOver_ is set: OnTrialEnded would take a true flag for a run already ended
  // and not book it.
  if (IsTrial()) return trialCtrl->OnSongOver();
  isOver_ = true;
  uiEndLessModePopup->object().SetActive(false);
  ImageFactory::FlushMemory();
  ReleaseUnused();
  coreGamePlay->Stop();
  AudioEffectManager::Instance()->PlayBetweenSongs();
  FPSTracker::DisableTracker();
  PlayerDataService& player = *PlayerDataService::Instance();
  GlobalService& session = *GlobalService::Instance();
  // A forced lesson leaves here, ahead of the quests, the play time and BookRun, so none of them
  // count it.
  if (player.forceTutorial) {
    preferences().SetInt(PreferenceKey::kIsLessonForced, 0);
    preferences().Save();
    return Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  }

  runNews().countQuest("AchieveScore", float(counter().score));
  runNews().countQuest("PerfectStreak", float(counter().perfect_streak));
  if (coreGamePlay->session) coreGamePlay->session->Stop(reason);
  const bool isNew = IsNewUser();
  const char* from = "Tutorial";
  if (player.isTutorialDone()) {
    from = session.isInChartList ? "ChartList" : "Single";
  } else {
    if (isNew) AnalyticsHelper::Instance().LogNormalAnalytic("FN Song End Tutorial");
    // Stops the timed events of OnFrame, which returns on a negative time as well as on an empty
    // queue.
    songPlayTime = -1;
    timeEventQueue.clear();
  }
  if (isNew) AnalyticsHelper::Instance().LogNormalAnalytic("FN Song End All", "From", from);

  AnalyticsHelper::Instance().AddFirebaseSegmentTimeEnd();

  constexpr const char* kWordHuntTime = "WordHunt_Duration";
  // A running sum over songs: 100 seconds stored and 45 played make 145.
  preferences().SetFloat(kWordHuntTime, preferences().GetFloat(kWordHuntTime) + counter().time_played);
  TriggerEndGameEvent();
  // A restart outweighs the reason: HandleRestartGame passes "user_failed", which by itself would
  // be booked as lost.
  BookRun(ResultOfRun(isRestartFlow ? RunEnding::Restarted : EndingFor(reason)));
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(true, 0.2f);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
}

void GamePlaySceneController::TriggerEndGameEvent() const {
  constexpr float kShortPlay = 15;  // seconds
  AnalyticsHelper::Instance().LogSongResult(request_.song, "normal");
  // Exactly 15 seconds still counts as short and sends just the first event.
  if (counter().time_played <= kShortPlay) return;
  AnalyticsHelper::Instance().Log_Me_Result(request_.song, counter().score, coreGamePlay->PercentHit(), 0,
                                            "normal");
}

RunResult GamePlaySceneController::ResultOfRun(RunEnding end) const {
  const Counter& count = counter();
  RunResult run;
  run.song = request_.song;
  run.mode = request_.mode;
  run.end = end;
  run.score = count.score;
  run.stars = std::min(count.star, 3);
  // What goes beyond three stars is crowns: a count of 5 gives 3 stars and 2 crowns, a count of 2
  // gives 2 and 0.
  run.crowns = count.star - run.stars;
  run.perfect = count.perfect;
  run.great = count.great;
  run.good = count.good;
  run.bad = count.bad;
  run.accuracy = coreGamePlay->PercentHit();
  run.longestStreak = count.perfect_streak;
  // Raised in GoOn, so losses that were forgiven are in it too, unlike the counter's
  // continue_count, which is set when an offer is shown.
  run.continues = timesContinued_;
  run.coins = count.coin_collected;
  run.diamonds = count.diamond_collected;
  run.boxes = count.boxEventInGame;
  run.seconds = count.time_played;
  run.isEndlessRefused = count.user_not_play_endless;
  return run;
}

void GamePlaySceneController::OnEndGame(Message& message) {
  EndGame(message.data.Or(std::string("no_reason")));
  AdsHelperV2::HideBanner(true);
}

void GamePlaySceneController::HandleRestartGame() {
  // No callback is passed, so EndGame doesn't wait for the ad.
  AdHelper::Instance()->StartCoroutine_ShowFullAds({}, kPlacement);
  EndGame("user_failed", true);
}
