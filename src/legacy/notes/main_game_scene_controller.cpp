/*
 * Runs the scene of a play in the older engine, from the request that opens it to the booking of
 * its result. OnSet settles song and mode; after that the game logic's events, heard while the
 * scene is enabled, begin the record and decide whether a lost play may go on or ends. hasBegun_
 * lets the opening steps run once, and isOver_, shared by End and OnTrialOver, lets a run be
 * booked once. The samples at the bottom drive the same scene, and those that go through
 * PlaySample are kept out of the records of begun songs.
 */
#include "legacy/notes/main_game_scene_controller.h"

#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/continue_popup.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/run_booking.h"
#include "legacy/notes/continue_pop_up_controller.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/own_best.h"
#include "session/play_request.h"
#include "session/run_news.h"
#include "session/theme_choice.h"

using Orvane::Cantrels::MainGameSceneControllerSyncOp3;

DESCRIBE(MainGameSceneControllerSyncOp3) {
  using Scene = MainGameSceneControllerSyncOp3;
  base<Orvane::Cantrels::SongScreen>();
  method("ShowSample", &Scene::ShowSample);
  method("ShowSampleLoss", &Scene::ShowSampleLoss);
  method("ShowSampleHeld", &Scene::ShowSampleHeld);
  method("ShowSampleStart", &Scene::ShowSampleStart);
  method("ShowSampleTheme", &Scene::ShowSampleTheme);
  method("ShowSampleStars", &Scene::ShowSampleStars);
  method("ShowSamplePlain", &Scene::ShowSamplePlain);
}

namespace Orvane::Cantrels {

using Utils::AnalyticsHelper;

// ---- Opening

void MainGameSceneControllerSyncOp3::OnEnabled() {
  SongScreen::OnEnabled();
  gamelogic->OnGameStart.Add(this, &MainGameSceneControllerSyncOp3::OnGameStart);
  gamelogic->OnGameOver.Add(this, &MainGameSceneControllerSyncOp3::OnGameOver);
  Field().OnTrialOver.Add(this, &MainGameSceneControllerSyncOp3::OnTrialOver);
}

void MainGameSceneControllerSyncOp3::OnDisabled() {
  SongScreen::OnDisabled();
  // The game logic or its field may already be gone when the scene is disabled, so each is checked
  // before its events are let go. OnEnabled has no such check and needs both.
  if (!gamelogic) return;
  gamelogic->OnGameStart.Remove(this, &MainGameSceneControllerSyncOp3::OnGameStart);
  gamelogic->OnGameOver.Remove(this, &MainGameSceneControllerSyncOp3::OnGameOver);
  if (gamelogic->field)
    gamelogic->field->OnTrialOver.Remove(this, &MainGameSceneControllerSyncOp3::OnTrialOver);
}

// The text "continue" resumes the open play as after a pause and loads nothing. A PlayRequest
// first puts its song and mode into the session; with any other data the session's present song
// and mode are opened.
void MainGameSceneControllerSyncOp3::OnSet(const Any& data) {
  if (data.Or(std::string()) == "continue") return ContinueGame(true);
  GlobalService& session = *GlobalService::Instance();
  if (const PlayRequest* const request = data.As<PlayRequest>()) {
    session.SetCurrentSongPlay(request->song);
    session.playmode = request->mode;
  }
  OpenSong();
}

Routine MainGameSceneControllerSyncOp3::waitStartGame() {
  co_await EndOfFrame();
  co_await Seconds(0.2);
  StartNewGame();
}

void MainGameSceneControllerSyncOp3::OnNewGame() {
  GamePlaySceneController::KeepUnlocked(*GlobalService::Instance()->CurrentSongPlay());
}

// ---- The play

void MainGameSceneControllerSyncOp3::OnGameStart() {
  // The exchange sets the flag on the first start and answers true on later ones, which end here.
  // For a sample it isn't reached, so the flag stays as it was.
  if (isSample_ || std::exchange(hasBegun_, true)) return;
  const GlobalService& session = *GlobalService::Instance();
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  runNews().songBegins(*song);
  SongStarts::AddPlayedInDay();
  // The news and the day's count are told in every mode, while a record is begun only where the
  // mode's rules count the play.
  if (session.Rules().countsAsPlayed) BeginRecord(*song, false);
}

void MainGameSceneControllerSyncOp3::OnGameOver() {
  constexpr const char* kOffersToGoOn = "OFF_ADS_TUTORIAL";
  // A trial of a theme gets neither the offer to go on nor End from here. Its run is booked when
  // the field fires OnTrialOver.
  if (GlobalService::Instance()->playmode == GAME_PLAY_MODE::TRIALTHEMES)
    return Field().EffectStopTrialThemes();
  // The offer needs all four: the song isn't merely listened to, the game logic allows another
  // try, the stored setting is 1, and this is no challenge. Going by this test, 1 allows the
  // offer, whatever the key's name suggests, and it is also the default when nothing is stored.
  const bool mayGoOn = !gamelogic->isListenThisSong && gamelogic->CanContinue() &&
                       preferences().GetInt(kOffersToGoOn, 1) == 1 &&
                       !CantrelGameplayData::Instance()->IsChallengeMode();
  if (mayGoOn) return OfferToGoOn();
  Field().gameStarted = false;
  EndGame();
}

void MainGameSceneControllerSyncOp3::OfferToGoOn() {
  // The popup may answer after the scene has gone, so the reference is checked before it is used.
  // Yes resumes without the after-pause flag, no ends the run.
  const auto answer = [self = Ref(this)](bool isContinue) {
    if (self) isContinue ? self->ContinueGame(false) : self->EndGame();
  };
  const int numContinue = gamelogic->GetNumContinue();
  // Both popups get the same answer callback and number of continues. The older one is also handed
  // the price, stars, score, best score and the notes left to the next star.
  if (!ConfigManager::Instance()->configs->useBackupGamePlay)
    return ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ContinuePopupABApr1,
                                                           ProgressLose{answer, numContinue, nullptr});
  const CantrelGameplayData& play = *CantrelGameplayData::Instance();
  ContinuePopUpControllerSyncOp3::Offer offer;
  offer.callback = answer;
  offer.numContinue = numContinue;
  offer.price = gamelogic->GetPriceForContinuePlaying();
  offer.stars = play.Star();
  offer.score = counter().score;
  offer.best = ScoreOf(OwnBestOfPlay());
  offer.notesToStar = play.GetNumTileTillNextStar();
  SV_Root::Instance()->LoadPopup("OlderContinuePopup", offer);
}

void MainGameSceneControllerSyncOp3::ContinueGame(bool afterPause) {
  ::Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::gameplay);
  // Touches are let in again before the base class resumes, both after a pause and after a loss.
  Field().canTouch = true;
  SongScreen::ContinueGame(afterPause);
}

// ---- The end

void MainGameSceneControllerSyncOp3::OnTrialOver() {
  // Once this has booked the run, a later End returns at its first line, so it neither books again
  // nor opens the result scene.
  if (!std::exchange(isOver_, true)) BookRun(ResultOfRun(RunEnding::TrialOver));
}

void MainGameSceneControllerSyncOp3::End(RunEnding ending) {
  if (std::exchange(isOver_, true)) return;
  GlobalService& session = *GlobalService::Instance();
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  if (PlayerDataService::Instance()->IsLearning()) {
    events.LogNormalAnalytic("FN Song End Tutorial");
  } else {
    // Reads the flag and clears it in one go, so that the next song isn't reported as coming from
    // the chart list too. While the player is learning it is left untouched.
    const bool isInChart = std::exchange(session.isInChartList, false);
    events.LogNormalAnalytic("FN Song End All", "From", isInChart ? "ChartList" : "Single");
  }
  events.AddFirebaseSegmentTimeEnd();
  // ResultOfRun reads the game logic and the running counters, so the run is booked before the
  // scene is left for ResultUI.
  BookRun(ResultOfRun(ending));
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(true, 0.2f);
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
}

RunResult MainGameSceneControllerSyncOp3::ResultOfRun(RunEnding ending) const {
  const CantrelGameplayData& play = *CantrelGameplayData::Instance();
  const GlobalService& session = *GlobalService::Instance();
  const Counter& count = counter();
  RunResult run;
  run.song = GlobalService::Instance()->CurrentSongPlay();
  run.mode = session.playmode;
  run.end = ending;
  run.score = count.score;
  // Star() counts on past three, and what lies above becomes crowns: 5 gives 3 stars and 2 crowns,
  // 2 gives 2 stars and none.
  run.stars = std::min(play.Star(), 3);
  run.crowns = play.Star() - run.stars;
  run.perfect = count.perfect;
  run.good = count.good;
  run.bad = count.bad;
  // The share of notes pressed, in percent: 150 of 200 gives 75. More presses than notes, say 210
  // of 200, would give 105 and are held at 100. Without notes the division is skipped and accuracy
  // keeps its initial value.
  if (!play.notesData.empty())
    run.accuracy = std::min(100 * float(play.InGamePointPress) / float(play.notesData.size()), 100.0f);
  run.continues = gamelogic->GetNumContinue();
  run.boxes = count.boxEventInGame;
  run.seconds = play.timeInGamePlay;
  return run;
}

// ---- For pictures

Routine MainGameSceneControllerSyncOp3::PlaySample(std::function<void()> then) {
  // Set before anything is loaded, so that OnGameStart already finds it and leaves the news and
  // records alone.
  isSample_ = true;
  ChooseSampleSong();
  co_await NextFrame();  // another sample may choose the room
  DownloadAndParseLevel();
  // `then` runs only once the load has brought the scene to this state, so it may count on the
  // song being there.
  const auto isReady = [this] { return CurrentState() == UIState::TransitioningToGamePlay; };
  co_await Until(isReady);
  then();
}

void MainGameSceneControllerSyncOp3::ShowSample() {
  StartRoutine(PlaySample([this] { Field().PlayAutoGame(); }));
}
void MainGameSceneControllerSyncOp3::ShowSampleLoss() {
  // Starts no sample of its own. After six seconds of game time it turns off listening, which also
  // lifts that bar to the offer in OnGameOver.
  CallLater(6, [this] { gamelogic->isListenThisSong = false; }, {.owner = this, .gameTime = true});
}
void MainGameSceneControllerSyncOp3::ShowSampleHeld() {
  CantrelGameplayData& play = *CantrelGameplayData::Instance();
  const auto hasNotes = [&play] { return !play.notesData.empty(); };
  // Waits for notes to be in the play's data, then makes every third one a long note: of seven,
  // those at 0, 3 and 6. The list holds pointers, so the play's own notes change.
  CallWhen(hasNotes, [&play] {
    for (size_t i = 0; i < play.notesData.size(); i += 3) {
      play.notesData[i]->type = Cantrel::NoteDataType::Multi;
      play.notesData[i]->duration = 1.2f;
    }
  });
}
void MainGameSceneControllerSyncOp3::ShowSampleStart() {
  // Ends a PlaySample that is still waiting, so that its PlayAutoGame isn't called and the song
  // doesn't start playing itself.
  StopAllRoutines();
  StartRoutine(PlaySample([this] { gamelogic->infoTile->SetSongInfo(SampleTexts::kLongTitle, 480); }));
}

void MainGameSceneControllerSyncOp3::ShowSampleTheme(const std::string& theme) {
  // PlaySample waits a frame before it loads, so a theme set in the same frame is in place by
  // then.
  GlobalService::Instance()->actionPhaseThemes = theme;
}
void MainGameSceneControllerSyncOp3::ShowSampleStars() {
  // The star's number is also its delay, so the three announcements come one after another and in
  // order.
  for (const int star : {1, 2, 3})
    CallLater(star, [star] { MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, star)); });
}
void MainGameSceneControllerSyncOp3::ShowSamplePlain() {
  SetTileStyle(GlobalService::Instance()->actionPhaseThemes, 0);
}

}  // namespace Orvane::Cantrels
