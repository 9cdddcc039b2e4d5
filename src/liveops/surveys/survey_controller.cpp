/*
 * Finds the first survey that is due for a grown-up player and opens it in the payment popup. The
 * surveys and their conditions live in ConfigManager's shared document, which Config() creates
 * empty when there is none yet.
 */
#include "liveops/surveys/survey_controller.h"

#include "base/util/helpers.h"
#include "config/config_manager.h"
#include "liveops/surveys/survey_payment_popup.h"
#include "navigation/scene_manager.h"
#include "playerdata/who_plays.h"

ConfigSurveyPayment& SurveyController::Config() {
  std::shared_ptr<ConfigSurveyPayment>& config = ConfigManager::Instance()->configSurveyPopup;
  if (!config) config = std::make_shared<ConfigSurveyPayment>();
  return *config;
}

std::string SurveyController::FindDue() {
  if (!whoPlays().IsGrownUp()) return "";
  for (const auto& [key, survey] : Config().Items()) {
    if (Config().CheckCondition(key)) return key;
  }
  return "";
}

// The close callback is called exactly here when nothing is due; otherwise it travels with the
// popup's data.
void SurveyController::CheckShowSurvey(std::function<void()> onCloseSurvey) {
  const std::string due = FindDue();
  if (due.empty()) return Helpers::Callback(onCloseSurvey);
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::SurveyPaymentPopup, SurveyPaymentPopup::NewSurveyData{due, std::move(onCloseSurvey)});
}
