/*
 * Shows the settings and passes each tap on to a popup, a page or an action. OnEnabled decides
 * again at every showing which rows are visible, from the configuration, the cross promotion and
 * developer mode, and notes the analytics location that OnDisabled puts back. The sync row is
 * decided once, in OnCreated. Handlers mostly log an event and then open something through
 * SceneManager or SV_Root; only ClearApply changes stored data here.
 */
#include "home/settings/setting_scene_merge.h"

#include "actions/actions.h"
#include "ads/cross_promotion/cross_promotion.h"
#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/language_names.h"
#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "home/settings/feedback_popup.h"
#include "home/settings/first_lesson.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"

using Orvane::Cantrels::SettingSceneMerge;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SettingSceneMerge) {
  base<SoundAndTouch>();
  field("syncAudioObj", &SettingSceneMerge::syncAudioObj).Required();
  field("fanPage", &SettingSceneMerge::fanPage).Required();
  field("letters", &SettingSceneMerge::letters);
  field("perfectLineSetting", &SettingSceneMerge::perfectLineSetting).Required();
  field("clearApply", &SettingSceneMerge::clearApply).Required();
  field("moreGames", &SettingSceneMerge::moreGames).Required();
  field("languageName", &SettingSceneMerge::languageName).Required();
  method("OnMusicSyncClicked", &SettingSceneMerge::OnMusicSyncClicked);
  method("OnChooseLanguageClicked", &SettingSceneMerge::OnChooseLanguageClicked);
  method("OnTutorialClicked", &SettingSceneMerge::OnTutorialClicked);
  method("OnFeedbackButtonClicked", &SettingSceneMerge::OnFeedbackButtonClicked);
  method("OnRequestButtonClicked", &SettingSceneMerge::OnRequestButtonClicked);
  method("LikeFanpage", &SettingSceneMerge::LikeFanpage);
  method("OnClickThankPopUp", &SettingSceneMerge::OnClickThankPopUp);
  method("OnClickSpecialThankPopup", &SettingSceneMerge::OnClickSpecialThankPopup);
  method("OnAboutOrvane", &SettingSceneMerge::OnAboutOrvane);
  method("OnPerfectAreaSetting", &SettingSceneMerge::OnPerfectAreaSetting);
  method("ClearApply", &SettingSceneMerge::ClearApply);
  method("CloseScene", &SettingSceneMerge::CloseScene);
  method("OnLocalize", &SettingSceneMerge::OnLocalize);
  method("ShowSample", &SettingSceneMerge::ShowSample);
}

namespace Orvane::Cantrels {
namespace {

bool IsForDevelopers() {
  return GameSettingInitial::Instance()->bDevMode;
}
// Hands out a reference into the configuration, so callers use it at once and don't keep it.
const std::string& FanPage() {
  return ConfigManager::Instance()->configsFrb->FAN_PAGE_URL;
}

}  // namespace

void SettingSceneMerge::OnCreated() {
  // Option 0 shows the row as well; only a negative one hides it.
  syncAudioObj->SetActive(AbtestController::Instance()->GetOptionAb(ABName::AB_SYNC_MUSIC) >= 0);
}

void SettingSceneMerge::OnEnabled() {
  ::Cantrels::SceneManager& screens = *::Cantrels::SceneManager::Instance();
  // Has to be read before the next line overwrites it, or OnDisabled would put back the settings
  // themselves.
  lastScreen_ = screens.SceneLocation();
  screens.SetSceneLocation(SceneLocationForAnalytics::setting);
  ShowSwitches();
  OnLocalize();
  fanPage->SetActive(!FanPage().empty());
  // The same popup serves feedback and song requests, so without an address for it these rows go
  // together.
  for (const Ref<SceneObject>& row : letters) row->SetActive(FeedbackPopupController::HasReceiver());
  // Asked once for all the rows, which therefore show or hide as one.
  const bool hasGames = !crossPM().GetNewDataCross().empty();
  for (const Ref<SceneObject>& row : moreGames) row->SetActive(hasGames);
  // Needs both developer mode and the popup's template, as a build without the template would have
  // nothing to open.
  perfectLineSetting->SetActive(IsForDevelopers() &&
                                HasResource("templates/StateView/Popups/PerfectAreaSettingPopup"));
  clearApply->SetActive(IsForDevelopers());
}
void SettingSceneMerge::OnDisabled() {
  // The manager may be null by now, for example while the game shuts down; then there is no
  // location to restore.
  if (const auto screens = ::Cantrels::SceneManager::Instance()) screens->SetSceneLocation(lastScreen_);
}

void SettingSceneMerge::OnLocalize() {
  // Uses the language's name for itself, as the rows of the language popup do.
  languageName->SetText(OwnNameOf(Localization::language()));
}

// ---- Sound and touch

void SettingSceneMerge::OnSoundSwitched(bool isOn) {
  // Only reports the switch; nothing about the sound changes here.
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate("music_setting_click",
                                                             {{"sound", isOn ? "on" : "off"}});
}
void SettingSceneMerge::OnHapticSwitched(bool isOn) {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate("haptic_setting_click",
                                                             {{"haptic", isOn ? "on" : "off"}});
}
void SettingSceneMerge::OnMusicSyncClicked() {
  SV_Root::Instance()->LoadPopup("SyncMusicPopup");
}

// ---- The game

void SettingSceneMerge::OnChooseLanguageClicked() {
  AnalyticsHelper::Instance().LogNormalAnalytic("language_setting_show");
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ChooseLanguagePopUp);
}
void SettingSceneMerge::OnTutorialClicked() {
  AnalyticsHelper::Instance().LogNormalAnalytic("tutorial_setting_click");
  // The name travels on as the play type and as the origin in the play request.
  PlayFirstLessonAgain("tutorial_setting");
}

// ---- What they say

void SettingSceneMerge::OnFeedbackButtonClicked() {
  AnalyticsHelper::Instance().LogNormalAnalytic("feedback_click");
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::FeedbackPopup, FeedbackDataModel::OfFeedback());
}
void SettingSceneMerge::OnRequestButtonClicked() {
  // Opens the same popup as feedback does, with a model whose type hides the reasons. Going from
  // one kind to the other empties the form.
  AnalyticsHelper::Instance().LogClickItem("Request in SETTING");
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::FeedbackPopup, FeedbackDataModel::OfSongRequest());
}

// ---- Who made it

void SettingSceneMerge::LikeFanpage() {
  AnalyticsHelper::Instance().LogNormalAnalytic("fb_like_click");
  // An empty address doesn't normally get here, as OnEnabled hides the row for it. A page that
  // won't open leaves just a warning in the log.
  if (!ActionSystem::OpenPage(FanPage())) LogWarning("The fan page can't be opened: " + FanPage());
}
void SettingSceneMerge::OnClickThankPopUp() {
  SV_Root::Instance()->LoadPopup("ThanksPopUp");
}
void SettingSceneMerge::OnClickSpecialThankPopup() {
  AnalyticsHelper::Instance().LogNormalAnalytic("special_thanks_popup_show");
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::SpecialThankPopup);
}
void SettingSceneMerge::OnAboutOrvane() {
  AnalyticsHelper::Instance().LogNormalAnalytic("about_orv_popup_show");
  // The texts are looked up at the tap, so they follow a language changed since the screen opened.
  SV_Root::Instance()->LoadPopup("MessagePopup",
                                 MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                                .title = Localization::Get("1043"),
                                                                .content = Localization::Get("1042")});
}

// ---- Developers

void SettingSceneMerge::OnPerfectAreaSetting() {
  SV_Root::Instance()->LoadScreen("PerfectAreaSettingPopup");
}
void SettingSceneMerge::ClearApply() {
  // The button is hidden outside developer mode, but the method can also be reached by its
  // described name, so the check is repeated.
  if (!IsForDevelopers()) return;
  // Deleting comes first, since a flag set before it would be wiped too. Saving has to come before
  // Quit, so that the emptied preferences and the new flag are written.
  preferences().DeleteAll();
  FireBaseConfigManager::Instance()->GM_SaveCurrentConfig();
  preferences().SetInt(PreferenceKey::kHasChosenOptions, 1);
  preferences().Save();
  Quit();
}

void SettingSceneMerge::CloseScene() {
  // Closes nothing itself; that is left to whoever listens for the message.
  MessageBus::Announce(Message(MessageBusType::ProfileSettingClose));
}

void SettingSceneMerge::ShowSample() {
  // Shows the sync row whatever the test option says.
  syncAudioObj->SetActive(true);
}

}  // namespace Orvane::Cantrels
