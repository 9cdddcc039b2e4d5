/*
 * Leads the player through the storage permission and runs the opener's action once that is
 * settled. The button leads to Request, whose answer CompletedRequest sorts: go on, ask again or
 * show the way to the settings. Each path that goes on ends in GoOn, which closes before it acts.
 * Callbacks that come later hold a Ref and test it, since the popup may be gone by then.
 */
#include "startup/permission_prompts.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "services/permissions.h"

using Action = std::function<void()>;

// CompletedRequest turns the answer's text into a value through these names. A name that no longer
// matches the text counts as OTHER.
DESCRIBE_ENUM(ResultCodePermission) {
  value("OLDER_SDK", ResultCodePermission::OLDER_SDK);
  value("PERMISSION_NOT_EXITS", ResultCodePermission::PERMISSION_NOT_EXITS);
  value("PERMISSION_ACTIVE_ALL", ResultCodePermission::PERMISSION_ACTIVE_ALL);
  value("USER_RESPONSE_YES", ResultCodePermission::USER_RESPONSE_YES);
  value("USER_RESPONSE_NO", ResultCodePermission::USER_RESPONSE_NO);
  value("NEVER_ASK_ACTIVATED", ResultCodePermission::NEVER_ASK_ACTIVATED);
  value("OTHER", ResultCodePermission::OTHER);
}
DESCRIBE(ComfirmPermission) {
  base<SSController>();
  method("ComfirmGoToRequestPermission", &ComfirmPermission::ComfirmGoToRequestPermission);
}
DESCRIBE(GotoSettingApp) {
  base<SSController>();
  method("ExitTap", &GotoSettingApp::ExitTap);
  method("GoAppSetting", &GotoSettingApp::GoAppSetting);
}

void ComfirmPermission::OnSet(const Any& data) {
  onCompletedRequest = data.Or(Action());
}

void ComfirmPermission::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) showPopupContinue();
}

void ComfirmPermission::ComfirmGoToRequestPermission() {
  permissions().isAnswered ? GoOn() : Request();
}

void ComfirmPermission::Request() {
  permissions().request("WRITE_EXTERNAL_STORAGE", [self = Ref<ComfirmPermission>(this)](const auto& result) {
    if (self) self->CompletedRequest(result);
  });
}

void ComfirmPermission::CompletedRequest(const std::string& result) {
  // Text that names no value counts as OTHER, so an unknown answer leads to the settings rather
  // than on.
  switch (EnumValue<ResultCodePermission>(result).value_or(ResultCodePermission::OTHER)) {
    case ResultCodePermission::USER_RESPONSE_NO: return showPopupContinue();
    case ResultCodePermission::NEVER_ASK_ACTIVATED:
    case ResultCodePermission::OTHER: {
      // A further answer leaves a settings popup that is already open as it is, instead of
      // stacking a second one.
      if (FindOfType<GotoSettingApp>()) return;
      const Action onExit = [self = Ref<ComfirmPermission>(this)] {
        if (self) self->OnExitAppSetting();
      };
      return Cantrels::SceneManager::Instance()->OpenPopup(Scenes::GotoPermissionSetting, onExit);
    }
    default: GoOn();
  }
}

void ComfirmPermission::showPopupContinue() {
  const Ref<ComfirmPermission> self = this;
  const Action askAgain = [self] {
    if (self) self->Request();
  };
  const Action goOnWithout = [self] {
    if (!self) return;
    permissions().isAnswered = true;
    self->GoOn();
  };
  MessageBoxDataModel question(Localization::Get("655"), Localization::Get("264"), askAgain,
                               Localization::Get("265"));
  question.OnNoButtonComplete = goOnWithout;  // the box is closed by then, and this popup the top one again
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopup, question);
}

void ComfirmPermission::GoOn() {
  // The way to the settings may still lie over this popup.
  if (FindOfType<GotoSettingApp>()) Cantrels::SceneManager::Instance()->CloseScene();
  // This popup closes before the action runs. CloseScene names no scene, so one that the action
  // had opened first could be closed in its place.
  Cantrels::SceneManager::Instance()->CloseScene();
  ActiveAction();
}

void ComfirmPermission::ActiveAction() {
  // The field is emptied before the call, so a second GoOn finds nothing to run.
  if (const Action action = std::exchange(onCompletedRequest, {})) action();
}

void GotoSettingApp::OnSet(const Any& data) {
  onCompleted = data.Or(Action());
}

void GotoSettingApp::ExitTap() {
  // This popup stays open here. The question comes over it, and GoOn closes both if the player
  // goes on without.
  if (onCompleted) onCompleted();
}

void GotoSettingApp::GoAppSetting() {
  // The popup beneath stays, so its button can ask again after the settings.
  Cantrels::SceneManager::Instance()->CloseScene();
  permissions().openAppSettings();
}
