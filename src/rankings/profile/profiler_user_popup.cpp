#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_view.h"

// The player's own popup. It has one pane yet, the settings.
class ProfilerUserPopup : public SVView {
 public:
  Ref<SceneObject> settingScene;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnSet(const Any&) override { settingScene->Broadcast("ResetContentScrollView"); }
  void OnBtnCloseClicked() { OnClose(); }

 private:
  void Leave(Message&) { OnClose(); }
};

DESCRIBE(ProfilerUserPopup) {
  base<SVView>();
  field("settingScene", &ProfilerUserPopup::settingScene).Required();
  method("OnBtnCloseClicked", &ProfilerUserPopup::OnBtnCloseClicked);
}

namespace {

constexpr MessageBusType kEndsOfProfile[] = {MessageBusType::ProfileSettingClose, MessageBusType::UserProfileClose,
                                             MessageBusType::JumpToDiscovery};

}  // namespace

void ProfilerUserPopup::OnEnabled() {
  SVView::OnEnabled();
  ConfigManager::Instance()->IsOpenUserProfile = true;
  for (const MessageBusType end : kEndsOfProfile) MessageBus::Hear(end, this, &ProfilerUserPopup::Leave);
}
void ProfilerUserPopup::OnDisabled() {
  if (const auto tables = ConfigManager::Instance()) tables->IsOpenUserProfile = false;
}
