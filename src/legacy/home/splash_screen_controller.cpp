/*
 * Runs the splash screen from loading to the first scene. While loading, it shows the animation
 * or, in its place, a message or a retry button. EnterGame then fades the logo out, and Finish
 * opens the main scene for players who are done with the tutorial and the onboarding for the
 * others.
 */
#include "legacy/home/splash_screen_controller.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "ui/effects/fade_group.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SplashScreenController) {
  using Splash = SplashScreenController;
  base<SSController>();
  field("logoFadeOutTween1", &Splash::logoFadeOutTween1).Required();
  field("lbMessage", &Splash::lbMessage).Required();
  field("retryButton", &Splash::retryButton).Required();
  field("loadingAnimation", &Splash::loadingAnimation).Required();
  field("durationFadeIn", &Splash::durationFadeIn);
  field("durationFadeOut", &Splash::durationFadeOut);
  method("ShowSample", &Splash::ShowSample);
  method("ShowSampleFailed", &Splash::ShowSampleFailed);
}

void SplashScreenController::Initialize() {
  lbMessage->object().SetActive(false);
  retryButton->object().SetActive(false);
  loadingAnimation->SetActive(false);
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->OffBG();
}

void SplashScreenController::ShowMessage(std::string_view text) {
  lbMessage->SetText(text);
  lbMessage->object().SetActive(true);
  // Set to zero before the fade, so a message shown a second time fades in again and doesn't just
  // stand there.
  lbMessage->colour.a = 0;
  TweenAlpha(*lbMessage, 1, durationFadeIn);
  HideLoading();
}
void SplashScreenController::HideMessage() {
  // The label stays active and merely becomes transparent. The loading animation doesn't come back
  // here, as it does in HideRetryButton.
  TweenAlpha(*lbMessage, 0, durationFadeOut);
}

void SplashScreenController::ShowRetryButton() {
  retryButton->object().SetActive(true);
  retryButton->alpha = 0;
  FadeGroup(*retryButton, 1, durationFadeIn);
  HideLoading();
}
void SplashScreenController::HideRetryButton() {
  // Gone at once, without a fade, so it can't be pressed again while loading goes on.
  retryButton->object().SetActive(false);
  ShowLoading();
}

// ---- Into the game

void SplashScreenController::EnterGame() {
  constexpr float kLeaves = 0.3f;  // seconds
  // Finish waits for the end of the fade, so the scene doesn't change while the logo is still
  // visible.
  FadeGroup(*logoFadeOutTween1, 0, kLeaves).OnComplete([this] { Finish(); });
}

void SplashScreenController::Finish() {
  CheckSession();
  SmoothSwichScene::Instance()->Show(true);
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  const auto scenes = Cantrels::SceneManager::Instance();
  events.LogNormalAnalytic("FN Loading End");
  scenes->LoadMenuFirst({});
  // Either condition is enough: a returning player who never finished the tutorial also gets the
  // onboarding and is logged as new.
  const bool isNew = IsNewUser() || !PlayerDataService::Instance()->isTutorialDone();
  if (isNew) events.LogNormalAnalytic("FN New User");
  events.LogNormalAnalytic("FN Game Start");
  if (!isNew) return scenes->OpenScene(Scenes::MergeSceneUI_3);
  // Written before the onboarding scene opens. With a value of 1 nothing is written, and whatever
  // the preference held stays.
  if (ABTestManager::Instance()->ABTestingOnboardingVideo() != 1)
    preferences().SetText("ABOnboadingType", "B");
  scenes->OpenScene(Scenes::OnBoarding);
}

// ---- To be looked at

void SplashScreenController::ShowSample() {
  Initialize();
  // Has to follow Initialize, which switches the animation off.
  ShowLoading();
}
void SplashScreenController::ShowSampleFailed() {
  Initialize();
  ShowMessage("No internet connection. Please check your internet connection and try again.");
  ShowRetryButton();
}
