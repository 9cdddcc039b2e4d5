/*
 * Takes the game from its first frame to the first screen by running a list of steps in order,
 * each a routine that is awaited. OnFirstFrame checks the free space, BeginAt starts
 * GoThroughSteps, and OnFrame meanwhile moves the bar and watches the time limit. The flag
 * isStepping_ ties them together: it is set for each step, and a step that clears it ends the run.
 * An exception or a timeout ends in Fail, which offers a retry.
 */
#include "startup/game_initializer.h"

#include "actions/action_questions.h"
#include "analytics/analytics_helper.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_application.h"
#include "services/device.h"
#include "startup/splash_scene_ugui.h"
#include "startup/start_frames.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Params;

DESCRIBE(GameInitializer) {
  field("splashScreen", &GameInitializer::splashScreen);
  method("RetryLastInitialization", &GameInitializer::RetryLastInitialization);
}

namespace {

constexpr int kWidth = 640, kUsualHeight = 1136;  // pixels that are drawn
// While a step is waiting the bar gains one unit in so many frames, which shows that the game is
// alive.
constexpr int kFramesPerProgress = 21;
constexpr int kUnitsAtEnd = 5;  // in a frame
// A retry skips the step at place 0, Init, and begins with the feature flags.
constexpr size_t kFirstOfRetry = 1;

// Kept outside the component, so the static accessors work without an instance and a retry finds
// the progress made so far.
struct Started {
  int dataStep = 0;
  bool accessGame = false;
  // An empty name means that no event is logged for the step. The number is the share of the bar
  // that may fill while the step is waiting, so 0.4 lets it creep up to 40 percent.
  std::vector<StartupStep> steps = {
      {"", &GameInitializer::Init},
      {"", &GameInitializer::FetchFeatureFlags},
      {"FN_loading_step1", &GameInitializer::WaitingGeoLocationAndFirebaseRemoteConfig, 0.4f},
      {"FN_loading_step2", &GameInitializer::StepPlaylistIcons},
      {"FN_loading_step3", &GameInitializer::Step_InitializeLocalization},
      {"FN_loading_step4", &GameInitializer::LoadCSV_Localize},
      {"FN_loading_step5", &GameInitializer::InitAdsV2},
      {"FN_loading_step6", &GameInitializer::LoadConfigTutorialSong},
      {"FN_loading_step7", &GameInitializer::OnStepDownloadSongConfig, 0.85f},
      {"FN_loading_step8", &GameInitializer::StepLoadConfigUserLevel},
      {"FN_loading_step9", &GameInitializer::StepLoadConfigSongPack},
      {"FN_loading_step10", &GameInitializer::StepDownloadConfigOnlineSongs},
      {"FN_loading_step11", &GameInitializer::StepArtistDiscoveryConfig},
      {"FN_loading_step12", &GameInitializer::OnStep6Routine},
      {"FN_loading_step14", &GameInitializer::FinalStep},
      {"FN_loading_step15", &GameInitializer::AccessGame},
  };
};

[[maybe_unused]] const bool startToldToActions = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByActions().startProgress = GameInitializer::dataProgress;
  AskedByActions().isGameLoaded = GameInitializer::accessGame;
});

// A phone that draws fewer pixels stays cool for the songs.
void FitRenderSize() {
  const int width = int(ScreenSize().x);
  if (width <= kWidth) return;
  // Multiplied before dividing, to lose little to whole numbers. A screen of 1080 by 1920 gives
  // 1137, which is within 2 of the usual height and becomes 1136; one of 1440 by 3040 gives 1351
  // and stays so.
  int height = int(ScreenSize().y) * kWidth / width;
  if (std::abs(height - kUsualHeight) <= 2) height = kUsualHeight;
  SetRenderSize(kWidth, height);
  LogInfo("Reset Resolution:" + std::to_string(kWidth) + "," + std::to_string(height));
}

}  // namespace

std::vector<StartupStep>& StartupSteps() {
  return PerRun<Started>().steps;
}

// ---- Progress

int& GameInitializer::dataStep() {
  return PerRun<Started>().dataStep;
}
bool& GameInitializer::accessGame() {
  return PerRun<Started>().accessGame;
}

void GameInitializer::UpdateStepProgress() {
  // The count goes up even when no splash is present to draw it.
  ++dataStep();
  if (const Ref<StartScreen> splash = StartScreen::Present()) splash->CalculateLoadingProgress();
}

// ---- Life

void GameInitializer::OnCreated() {
  // Captures nothing and looks the splash up at each call, so it can outlive this object.
  SSApplication::onProgress().Add(this, [](const std::string& scene) {
    if (const Ref<SplashSceneUGUI> splash = SplashSceneUGUI::me()) splash->sceneNameUsing = scene;
    if (const Ref<StartScreen> splash = StartScreen::Present()) splash->CalculateLoadingProgress();
  });
}

void GameInitializer::OnFirstFrame() {
  startTime_ = Time().RealTime();
  FitRenderSize();
  start_ = Time().RealTime();
  splashScreen->Initialize();
  splashScreen->ShowLoading();
  // Where the program began without a scene, the splash is only looked at.
  if (!App::Current()->options().firstScene.empty()) CheckFreeSpace();
}

void GameInitializer::OnDisabled() {
  StartFrames::End();  // another screen has come
}

void GameInitializer::CheckFreeSpace() {
  const int free = device().freeMegabytes();
  // Three cases: from the soft limit up the start goes on, between the limits the popup can be
  // skipped, and below the hard limit the player can only check again, which measures anew.
  if (free >= GameSettingInitial::softLimitMB) return BeginInit();
  ShowOutOfSpacePopup(free, free >= GameSettingInitial::hardLimitMB);
}

void GameInitializer::ShowOutOfSpacePopup(int freeMegabytes, bool canSkip) {
  // Texts are loaded later.
  const std::string text = Localization::Get("792",
                                             "Your device is almost out of space!\nPlease clean up your "
                                             "storage to have at least 40MB to continue.",
                                             false, false) +
                           "\n\nFree space: " + std::to_string(freeMegabytes) + " MB";
  MessageBoxDataModel box(text, "CHECK AGAIN", [this] { CheckFreeSpace(); });
  if (canSkip) {
    box.messageNo = "SKIP";
    box.OnNoButtonClicked = [this] { BeginInit(); };
  }
  box.keyBack = [] {};  // there is nothing to go back to
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopup, std::move(box));
}

void GameInitializer::ShowPopUpStorage() {
  GameSettingInitial::Instance()->ShowPopUpStorage([self = Ref<GameInitializer>(this)](const std::string&) {
    if (self) self->OnStorageFailed("Your device is out of Storage now!");
  });
}

void GameInitializer::OnStorageFailed(const std::string& text) {
  LogInfo("OnStorageFailed: " + text);
  splashScreen->ShowMessage(text);
  splashScreen->ShowRetryButton();
}

void GameInitializer::BeginInit() {
  BeginAt(0);
}
void GameInitializer::InitializeGame() {
  BeginAt(kFirstOfRetry);
}

void GameInitializer::RetryLastInitialization() {
  // A press while the steps are running must not restart them; Fail clears the flag before it
  // shows the button.
  if (isStepping_) return;
  splashScreen->HideMessage();
  splashScreen->HideRetryButton();
  splashScreen->ShowLoading();
  InitializeGame();
}

void GameInitializer::BeginAt(size_t step) {
  // At most one run of the steps may exist, or two would share the same counters and flags.
  StopAllRoutines();
  StartRoutine(GoThroughSteps(step));
}

Routine GameInitializer::GoThroughSteps(size_t first) {
  // Only the text of a StartFailed is meant for the player. Other exceptions leave message empty:
  // their text goes to the log and the analytics, and the player reads a general one.
  std::string error, message;
  try {
    for (size_t place = first; place < StartupSteps().size(); ++place) {
      // A copy, so the step stays valid during the wait even if the list is changed.
      const StartupStep step = StartupSteps()[place];
      if (!step.event.empty()) CheckAndLogFN(step.event);
      loadingState = step.event;
      StartFrames::SetStep(step.event.empty() ? "step " + std::to_string(place) : step.event);
      fillsTo_ = step.fillsTo;
      // Starts again with each step, so the time limit holds for one step and not for the whole
      // start.
      waited_ = 0;
      framesSinceProgress_ = 0;
      isStepping_ = true;
      co_await step.work(*this);
      if (!isStepping_) co_return;  // it was the last one
    }
    isStepping_ = false;
    co_return;
  } catch (const StartFailed& failure) {
    error = message = failure.what();
  } catch (const std::exception& failure) {
    error = failure.what();
  }
  Fail(error, message);
}

void GameInitializer::OnFrame() {
  if (needFillProgress_) {
    // All is there: the rest of the bar holds nobody up.
    for (int unit = 0; unit < kUnitsAtEnd && dataStep() < totalSteps; ++unit) UpdateStepProgress();
    // Read by AccessGame, which waits for it. At most five units are added in a frame, so 12 that
    // are left take three frames.
    progressFullFilled_ = dataStep() >= totalSteps;
  }
  if (!isStepping_) return;
  waited_ += Time().DeltaTime();
  if (waited_ > ConfigManager::Instance()->configs->timeOutLoading) return Fail("No answer");
  // Frames are counted only below the step's mark. If totalSteps were 100, a mark of 0.4 would
  // stop the creeping at 40, and the units up to there would come 21 frames apart.
  if (float(dataStep()) < fillsTo_ * totalSteps && ++framesSinceProgress_ >= kFramesPerProgress) {
    framesSinceProgress_ = 0;
    UpdateStepProgress();
  }
}

void GameInitializer::OnPaused(bool paused) {
  if (paused) FireEventStuckLoadingGame();
}

// ---- Failures

// What the step still waits for is no longer heard.
void GameInitializer::Fail(const std::string& error, const std::string& message) {
  // Comes first, so that a late answer can't carry on with a step that was given up.
  StopAllRoutines();
  LogGameOpenError(loadingState, error);
  OnInitFailed(error, message);
}

void GameInitializer::OnInitFailed(const std::string& error, std::string message) {
  // Stops the time limit, and lets RetryLastInitialization through again.
  isStepping_ = false;
  LogError("The start ended in " + loadingState + ": " + error);
  splashScreen->HideLoading();
  // The built-in text is handed over as well, since the start may have failed before the texts
  // were loaded.
  splashScreen->ShowMessage(message.empty() ? Localization::Get("122", kFailedToLoad, false, false)
                                            : message);
  splashScreen->ShowRetryButton();
  AnalyticsHelper::Instance().LogLoadingResult(AnalyticsHelper::LoadingType::initial_loading, "init_loading",
                                               "init_loading", Time().RealTime() - start_, "fail");
}

// ---- Events

void GameInitializer::CheckAndLogFN(const std::string& eventName, bool isFinalStep) {
  // The duration sent with an event is that of the step before it: if step 1 begins at 2.0 and
  // step 2 at 3.5, the event of step 2 carries 1.5. A name repeated by a retry, or the final step,
  // sends 0.
  const double now = Time().GameTime();
  double duration = 0;
  if (eventName != lastStep_) {
    if (!isFinalStep) duration = now - lastTime_;
    LogV2::LogAppend(lastStep_ + ": " + ToText(now - lastTime_));
    lastStep_ = eventName;
    lastTime_ = now;
  }
  Params values = {{"time", now}, {"duration", duration}};
  std::string name = eventName;
  if (!IsNewUser()) {
    // Both prefixes have three characters and mark new players: for others FN_loading_step3
    // becomes loading_step3, and the session number is put in front of the values.
    if (name.starts_with("FN_") || name.starts_with("FN ")) name.erase(0, 3);
    values.insert(values.begin(), {"session_id", preferences().GetInt(PreferenceKey::kSessions, 2)});
  }
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(name, values);
}

void GameInitializer::LogGameOpenError(const std::string& loadingStep, const std::string& error) {
  // Follows the same naming by hand, as this event doesn't pass through CheckAndLogFN.
  const char* const name = IsNewUser() ? "FN_open_game_error" : "open_game_error";
  AnalyticsHelper::Instance().LogOpenGameError(name, {{"error", error}, {"loading_step", loadingStep}});
}

void GameInitializer::FireEventStuckLoadingGame() {
  // Names the step that was reached when the player put the game aside; it is empty during the
  // first two steps.
  AnalyticsHelper::Instance().LogNormalAnalytic("loading_stuck", "step", loadingState);
}
