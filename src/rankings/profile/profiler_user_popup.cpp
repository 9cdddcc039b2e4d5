/*
 * Keeps two panes in one popup, with one of them active at a time. OnSet picks the first pane from
 * the data given at opening, builds the profile panel when it is first needed and decides whether
 * to ask for a visit to the fan page. After that the buttons, the back key and three messages
 * switch panes or close the popup. How it was opened is kept in showSetting_, while the pane now
 * showing is read from settings->IsActive().
 */
#include "actions/actions.h"
#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/profile/user_profile_ugui.h"

using Orvane::Utils::AnalyticsHelper;

// The player's own popup: the profile, and behind it the settings. Opened with `true` it is the settings
// alone.
class ProfilerUserPopup : public SVView {
 public:
  static constexpr const char* LIKE_FANPAGE_BR3 = "LIKE_FANPAGE_BR3";  // how often the page was opened

  Ref<SceneObject> profile, settings;  // the panes
  Ref<SceneObject> profilePlace;       // in the first
  Ref<SceneObject> settingScene;
  Ref<SceneObject> fanpageObj;  // asks for a visit there

  void OnEnabled() override;
  void OnDisabled() override;
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnBeforeHide() override;
  void OnKeyBack() override;
  void OnBtnCloseClicked();
  void OnBtnSettingClicked();
  void OnBtnLikeFanPage();

  void ShowSample() { OnSet(false); }
  void ShowSampleSettings() { OnSet(true); }

 private:
  void ShowPane(bool isSettings);
  void ShowFanPage();
  void Leave(Message&) { OnClose(); }
  void OnSettingsClose(Message&) {
    // Without this check the message would run OnKeyBack with the profile showing, which closes
    // the whole popup.
    if (settings->IsActive()) OnKeyBack();
  }

  // Written in OnSet alone. OnBtnSettingClicked leaves it false, so that back leads to the profile
  // again instead of closing.
  bool showSetting_ = false;
};

DESCRIBE(ProfilerUserPopup) {
  base<SVView>();
  field("profile", &ProfilerUserPopup::profile).Required();
  field("settings", &ProfilerUserPopup::settings).Required();
  field("profilePlace", &ProfilerUserPopup::profilePlace).Required();
  field("settingScene", &ProfilerUserPopup::settingScene).Required();
  field("fanpageObj", &ProfilerUserPopup::fanpageObj).Required();
  method("OnBtnCloseClicked", &ProfilerUserPopup::OnBtnCloseClicked);
  method("OnBtnSettingClicked", &ProfilerUserPopup::OnBtnSettingClicked);
  method("OnBtnLikeFanPage", &ProfilerUserPopup::OnBtnLikeFanPage);
  method("ShowSample", &ProfilerUserPopup::ShowSample);
  method("ShowSampleSettings", &ProfilerUserPopup::ShowSampleSettings);
}

namespace {
constexpr const char* kSettings = "settings";  // the pane, as events name it
}  // namespace

void ProfilerUserPopup::OnEnabled() {
  SVView::OnEnabled();
  ConfigManager::Instance()->IsOpenUserProfile = true;
  for (const MessageBusType end : {MessageBusType::UserProfileClose, MessageBusType::JumpToDiscovery})
    MessageBus::Hear(end, this, &ProfilerUserPopup::Leave);
  MessageBus::Hear(MessageBusType::ProfileSettingClose, this, &ProfilerUserPopup::OnSettingsClose);
}
void ProfilerUserPopup::OnDisabled() {
  // Unlike in OnEnabled, a missing ConfigManager is put up with here: there is no flag left to
  // clear then.
  if (const auto tables = ConfigManager::Instance()) tables->IsOpenUserProfile = false;
}

void ProfilerUserPopup::OnSet(const Any& data) {
  showSetting_ = data.Or(false);
  // The panel is made only if the profile is wanted and its place is empty, so a second OnSet
  // doesn't put another one beside it.
  if (!showSetting_ && profilePlace->children().empty()) {
    const SceneObject& panel =
        Instantiate(*LoadResource<Template>("templates/rankings/ProfilePanel"), profilePlace.Get());
    Destroy(panel.Get<UserProfileUGUI>()->closeButton->object());  // the popup has its own
  }
  ShowPane(showSetting_);
  ShowFanPage();
}

void ProfilerUserPopup::OnAfterShow() {
  SVView::OnAfterShow();
  // This is for settings shown from the start; those reached by the button are stored in
  // OnBtnSettingClicked.
  if (showSetting_) ScenePopupTracking::StoreCurrentPopup(kSettings);
}
// Also where the popup closes with the settings open.
void ProfilerUserPopup::OnBeforeHide() {
  ScenePopupTracking::RemoveCurrentPopup(kSettings);
  SVView::OnBeforeHide();
}

void ProfilerUserPopup::ShowPane(bool isSettings) {
  profile->SetActive(!isSettings);
  settings->SetActive(isSettings);
  // The settings are told to reset each time they come up, but not on the way back to the profile.
  if (isSettings) settingScene->Broadcast("ResetContentScrollView");
}

void ProfilerUserPopup::OnKeyBack() {
  // Settings opened alone have no profile behind them, so back closes the popup. With the profile
  // showing, back counts as the close button, its event included. Only settings opened from the
  // profile lead back to it.
  if (showSetting_) return OnClose();
  if (!settings->IsActive()) return OnBtnCloseClicked();
  // The popup stays open on this path, so the removal in OnBeforeHide wouldn't come until later.
  ScenePopupTracking::RemoveCurrentPopup(kSettings);
  ShowPane(false);
}
void ProfilerUserPopup::OnBtnCloseClicked() {
  AnalyticsHelper::Instance().LogNormalAnalytic("profile_back_home");
  OnClose();
}
void ProfilerUserPopup::OnBtnSettingClicked() {
  AnalyticsHelper::Instance().LogNormalAnalytic("setting_click");
  ScenePopupTracking::StoreCurrentPopup(kSettings);
  ShowPane(true);
}

// ---- The game's page

void ProfilerUserPopup::ShowFanPage() {
  const ConfigManager& config = *ConfigManager::Instance();
  // A page never opened counts as -1, so a fanpageClick of 0 still asks once. With a fanpageClick
  // of 2 the object shows at -1 and at 1, and is gone at 2.
  fanpageObj->SetActive(!config.configsFrb->FAN_PAGE_URL.empty() &&
                        preferences().GetInt(LIKE_FANPAGE_BR3, -1) < config.configs->fanpageClick);
}

void ProfilerUserPopup::OnBtnLikeFanPage() {
  // The -1 of a missing entry is raised to 0 before the count, so the first click writes 1.
  preferences().SetInt(LIKE_FANPAGE_BR3, std::max(preferences().GetInt(LIKE_FANPAGE_BR3, -1), 0) + 1);
  // Saved before the page opens, because the player may leave the game for it and not come back.
  preferences().Save();
  Orvane::ActionSystem::OpenPage(ConfigManager::Instance()->configsFrb->FAN_PAGE_URL);
  // The count may just have reached its limit, so the object is weighed again at once.
  ShowFanPage();
  AnalyticsHelper::Instance().LogNormalAnalytic("fb_like_click");
}
