/*
 * Opens the child's settings and passes its choices on: tutorial, language and thanks lead
 * elsewhere, while the sound switch adds an analytics event here. Show makes the panel ready at
 * each opening, since going back merely hides it.
 */
#include "home/kids/kid_mode_setting_popup.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "home/settings/first_lesson.h"
#include "navigation/scene_manager.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(KidModeSettingPopup) {
  base<SoundAndTouch>();
  field("tutorial", &KidModeSettingPopup::tutorial).Required();
  method("ButtonBack_OnClick", &KidModeSettingPopup::ButtonBack_OnClick);
  method("OnTutorialClicked", &KidModeSettingPopup::OnTutorialClicked);
  method("OnChooseLanuageClicked", &KidModeSettingPopup::OnChooseLanuageClicked);
  method("OnClickSpeicalThankPopup", &KidModeSettingPopup::OnClickSpeicalThankPopup);
}

void KidModeSettingPopup::Show() {
  object().SetActive(true);
  // Decided anew at each opening; a true CheckOffTutorial hides the entry.
  tutorial->SetActive(!ABTestManager::CheckOffTutorial());
  ResetContentScrollView();
  ShowSwitches();
}
void KidModeSettingPopup::OnSoundSwitched(bool isOn) {
  // Logged as muting, the reverse of isOn: sound turned on gives "Mute sound: False".
  AnalyticsHelper::Instance().LogClickItem(std::string("Mute sound: ") + (isOn ? "False" : "True"));
}
void KidModeSettingPopup::OnTutorialClicked() {
  PlayFirstLessonAgain("setting");
}
void KidModeSettingPopup::OnChooseLanuageClicked() {
  AnalyticsHelper::Instance().LogClickItem("ChooseLanguage");
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ChooseLanguagePopUp);
}
void KidModeSettingPopup::OnClickSpeicalThankPopup() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::SpecialThankPopup);
}
