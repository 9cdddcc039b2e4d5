// The scene "Surveys": each of them at once, as often as one likes.

#include "actions/home_questions.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "liveops/surveys/in_app_survey.h"
#include "liveops/surveys/survey_controller.h"
#include "liveops/surveys/survey_payment_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "playerdata/player_data_service.h"

// There are three ways to a survey: Ask() goes through home's own question, AskFromDocument()
// opens one from the config directly, and AskOne() opens the plain popup without touching any
// stored marks.
class SurveysTrial : public Component {
 public:
  void OnCreated() override;
  void OnConfigured(Message&) { AbtestController::Instance()->RunAbSystem(true); }
  void AskNewPlayer() { Ask(true); }
  void AskPlayer() { Ask(false); }
  void AskFromDocument();
  void AskOne() { SSSceneManager::Instance()->PopUp("SurveyPopup"); }

 private:
  static void Ask(bool isNew);
};

DESCRIBE(SurveysTrial) {
  method("AskNewPlayer", &SurveysTrial::AskNewPlayer);
  method("AskPlayer", &SurveysTrial::AskPlayer);
  method("AskFromDocument", &SurveysTrial::AskFromDocument);
  method("AskOne", &SurveysTrial::AskOne);
}

// What the start of the game would have done.
void SurveysTrial::OnCreated() {
  MessageBus::Instance()->Initialize();
  // Subscribed before Firebase starts, so that the fetched config is sure to reach OnConfigured.
  MessageBus::Subscribe(MessageBusType::RemoteConfigFetched, this, &SurveysTrial::OnConfigured);
  FireBaseConfigManager::Instance()->InitializeFirebase();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
}

void SurveysTrial::Ask(bool isNew) {
  // Both marks of an earlier survey are removed each time, or home's question could be answered
  // only once.
  preferences().Delete(PreferenceKey::kIsSurveyDone);
  preferences().Delete(InAppSurvey::SHOWN_WELCOME);
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // The tutorial counts as done in both cases; this flag alone tells the new player from the
  // other.
  PlayerDataService::Instance()->forceTutorial = isNew;
  if (!AskedByHome().beginSurvey())
    LogWarning("Nobody is to be asked: begin with --remote tools/remote/surveys.json");
}

void SurveysTrial::AskFromDocument() {
  const auto& surveys = SurveyController::Config().Items();
  // Tested first because the first entry is read below, and an empty collection has none.
  if (surveys.empty())
    return LogWarning("No document has a survey: begin with --remote tools/remote/surveys.json");
  // The key of the first survey is what the popup gets; further ones in the config are not opened
  // from here.
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::SurveyPaymentPopup, SurveyPaymentPopup::NewSurveyData{surveys.begin()->first, {}});
}
