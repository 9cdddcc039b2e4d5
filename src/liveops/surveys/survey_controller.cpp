#include "liveops/surveys/survey_controller.h"

#include "base/util/helpers.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "liveops/surveys/survey_payment_popup.h"
#include "navigation/scene_manager.h"

ConfigSurveyPayment& SurveyController::Config() {
  std::shared_ptr<ConfigSurveyPayment>& config = ConfigManager::Instance()->configSurveyPopup;
  if (!config) config = std::make_shared<ConfigSurveyPayment>();
  return *config;
}

std::string SurveyController::FindDue() {
  if (ABTestManager::Instance()->IsInKidMode()) return "";
  for (const auto& [key, survey] : Config().Items()) {
    if (Config().CheckCondition(key)) return key;
  }
  return "";
}

void SurveyController::CheckShowSurvey(std::function<void()> onCloseSurvey) {
  const std::string due = FindDue();
  if (due.empty()) return Helpers::Callback(onCloseSurvey);
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::SurveyPaymentPopup, SurveyPaymentPopup::NewSurveyData{due, std::move(onCloseSurvey)});
}
