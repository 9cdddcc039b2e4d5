/*
 * Shows the invitation to a first battle and hands the answer to the callback it was opened with.
 * OnSet keeps that callback and clears the latest answer; the yes and no buttons log their event
 * and go through Answer, which closes the popup and calls back. The latest answer lives in per-run
 * state, where the home screen's questions can read it after the popup has gone.
 */
#include "online/lobby/onboarding_online.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "online/lobby/online_analytic_helper.h"

DESCRIBE(OnboardingOnlineController) {
  base<SVView>();
  method("OnYesBtn", &OnboardingOnlineController::OnYesBtn);
  method("OnNoBtn", &OnboardingOnlineController::OnNoBtn);
  method("ShowSample", &OnboardingOnlineController::ShowSample);
}

namespace {

struct LatestInvitation {
  bool isAccepted = false;
};

void CountInvitation() {
  constexpr const char* kShown = "GetTotalShowPopupSuggestOnline";
  preferences().SetInt(kShown, preferences().GetInt(kShown) + 1);
}
void TellOfInvitation(const std::string& event) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event);
}

// The constant exists for its initializer, which registers the step before the game starts its
// stages.
[[maybe_unused]] const bool tellsOfAnswer = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByHome().isBattleAccepted = [] { return OnboardingOnlineController::isClickYesBtn(); };
});

}  // namespace

bool& OnboardingOnlineController::isClickYesBtn() {
  return PerRun<LatestInvitation>().isAccepted;
}

void OnboardingOnlineController::OnSet(const Any& data) {
  const auto* answered = data.As<IsComplete>();
  if (!data.IsEmpty()) TellOfInvitation("MP_Onboarding_Showpopup");
  // With no callback there is nobody to answer, so it closes before the count goes up or the
  // latest answer is reset.
  if (!answered) return OnClose();
  isComplete = *answered;
  CountInvitation();
  isClickYesBtn() = false;
}

void OnboardingOnlineController::OnYesBtn() {
  if (!isComplete) return;
  // This class doesn't lift the block again.
  Cantrels::SceneManager::Instance()->blockBackBtn = true;
  // Set before Answer, so that the callback already finds the yes when it asks isClickYesBtn.
  isClickYesBtn() = true;
  TellOfInvitation("MP_Onboarding_Showpopup_Yes");
  Answer(true);
  CountInvitation();
  OnlineAnalyticHelper::LogEventOnlineNormal(OnlineAnalyticHelper::ONLINEMODE_CLICK, {{"from", "popup"}});
}

void OnboardingOnlineController::OnNoBtn() {
  if (!isComplete) return;
  TellOfInvitation("MP_Onboarding_Showpopup_No");
  Answer(false);
}

// Once: a second press finds nobody who waits.
void OnboardingOnlineController::Answer(bool isYes) {
  // Emptied before closing and calling, so a press that arrives during either finds nothing to
  // call; the local copy keeps the function alive until it returns.
  const IsComplete answered = std::exchange(isComplete, {});
  OnClose();
  answered(isYes);
}

void OnboardingOnlineController::ShowSample() {
  // Does nothing, but lets the buttons get past their check for a callback.
  isComplete = [](bool) {};
}
