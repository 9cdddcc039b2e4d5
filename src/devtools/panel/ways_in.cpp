/*
 * Four ways lead to the developers' tools: taps on a hidden place, a drawn circle, the Space key,
 * and F2 for the console. The first three end in a CheckShowGM, which hands a password and a flag
 * of this run to AskForPassword; that stays shut, opens at once, or puts PasswordPopup in between.
 * DeveloperDoors is asked again at each event, so listeners stay registered and a change of the
 * settings counts from the next touch on.
 */
#include "devtools/panel/ways_in.h"

#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/console/console_window.h"
#include "devtools/console/remote_console.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/password_popup.h"
#include "engine/data/describe.h"
#include "engine/draw/screen.h"
#include "engine/files/settings.h"
#include "engine/ui/controls.h"
#include "navigation/main_scene_manager.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(GMOpenFlow) {
  field("useGesture", &GMOpenFlow::useGesture);
  method("OnButtonClick", &GMOpenFlow::OnButtonClick);
}
DESCRIBE(GMApprovalProcessFlow) {
  method("OnButtonClick", &GMApprovalProcessFlow::OnButtonClick);
}

namespace {

constexpr int kTaps = 10;

// One flag for each panel, so the password of one doesn't open the other. They live in PerRun
// because the popup's callback writes to them long after CheckShowGM has returned.
struct PasswordsGiven {
  bool panel = false, approval = false;
};

// Null until the config manager and its remote settings are there. The callers take null for a
// shut door.
const OrvGlobalConfig* GlobalConfig() {
  const Ref<ConfigManager> config = ConfigManager::Instance();
  return config && config->configsFrb ? &config->configsFrb->globalConfig : nullptr;
}

// Who types a command means no more than that, also after a popup has taken the line's focus.
bool IsTyping() {
  if (ConsoleWindow::IsInstanceValid() &&
      ConsoleWindow::Instance()->showMode() != ConsoleWindow::ShowMode::Hide)
    return true;
  return std::ranges::any_of(FindAllOfType<InputField>(),
                             [](const InputField* field) { return field->IsFocused(); });
}

// Null when another kind of scene manager runs; ShowGM and the approval panel then do nothing.
Cantrels::DururIviroduzoSceneManager* Root() {
  return dynamic_cast<Cantrels::DururIviroduzoSceneManager*>(SSSceneManager::Instance().Get());
}

}  // namespace

bool DeveloperDoors::IsDeveloper() {
  const Ref<GameSettingInitial> build = GameSettingInitial::Instance();
  return build && build->bDevMode;
}
bool DeveloperDoors::MayTap() {
  return GlobalConfig() && GlobalConfig()->enableFlowOpenGM;
}
// With a password set, others than developers can only tap their way in. MayTap has to stand
// first: it proves that GlobalConfig() isn't null.
bool DeveloperDoors::MayDraw() {
  return IsDeveloper() || (MayTap() && GlobalConfig()->passwordGM == "");
}

// ---- Taps

void HiddenTaps::Reset() {
  // One step that needs ten taps, not ten steps: the braces assign a list with a single element.
  points_ = {kTaps};
  curIndex_ = 0;
}

void HiddenTaps::OnButtonClick(int index) {
  // Before the first Reset the list is empty, so even index 0 is turned away here.
  if (index < 0 || !DeveloperDoors::MayTap() || index >= int(points_.size())) return;
  // A tap out of turn starts the count anew and isn't counted itself.
  if (index != curIndex_) return Reset();
  curIndex_ = (index + 1) % int(points_.size());
  --points_[size_t(index)];
  // The tenth tap brings the step from 1 to 0 and knocks. The count then goes below zero, so each
  // further tap knocks again until the next Reset.
  if (std::ranges::any_of(points_, [](int left) { return left > 0; })) return;
  LogInfo("open GM");
  Knock();
}

void HiddenTaps::AskForPassword(const std::optional<std::string>& password, bool& alreadySuccess,
                                std::function<void()> open) {
  if (!password) return LogInfo("The developers' tools stay shut: no password was set");
  // A given password isn't asked for again in this run.
  if (password->empty() || alreadySuccess) return open();
  const auto check = [password = *password, &alreadySuccess,
                      open = std::move(open)](const std::string& entered) {
    // Closed first for a right and a wrong password alike, before the message or the tools come
    // up.
    SV_Root::Instance()->Close();
    if (entered != password) {
      return SV_Root::Instance()->LoadPopup(
          "MessagePopup",
          MessagePopup::MessagePopupData{
              .type = MessagePopup::MessagePopupType::Ok, .title = "ERROR!", .content = "Wrong password!"});
    }
    // Set only here, so after a wrong password the next knock asks again.
    alreadySuccess = true;
    open();
  };
  SV_Root::Instance()->LoadPopup(
      "PasswordPopup", PasswordPopup::PasswordPopupData{.title = "PASSWORD REQUIRED!", .OnSubmit = check});
}

// ---- The panel

void GMOpenFlow::CheckShowGM() {
  if (const OrvGlobalConfig* const global = GlobalConfig())
    AskForPassword(global->passwordGM, PerRun<PasswordsGiven>().panel, [] { ShowGM(true); });
}

void GMOpenFlow::ShowGM(bool show) {
  if (Cantrels::DururIviroduzoSceneManager* const root = Root()) root->ShowGM(show);
}

void GMOpenFlow::OnCreated() {
  // Without the flag the component still counts taps. Several listeners would each answer the same
  // circle or key.
  if (!useGesture) return;
  inputEvents().fingerPressed.Add(this, &GMOpenFlow::OnFinger);
  inputEvents().fingerMoved.Add(this, &GMOpenFlow::OnFinger);
  inputEvents().fingerReleased.Add(this, &GMOpenFlow::OnFinger);
  inputEvents().key.Add(this, &GMOpenFlow::OnKey);
  if (DeveloperDoors::IsDeveloper()) RemoteConsole::Begin();
}

void GMOpenFlow::OnFinger(const Finger& finger) {
  if (!DeveloperDoors::MayDraw()) return;
  const auto isDown = [](const Finger& other) {
    return other.phase != FingerPhase::Released && other.phase != FingerPhase::Cancelled;
  };
  // A second finger down spoils the drawing, so pinches and chords never count as a circle.
  if (std::ranges::count_if(Fingers(), isDown) > 1) return gesture_.Forget();
  if (finger.phase != FingerPhase::Moved) return gesture_.Begin();
  // Move stands first, so the gesture follows the finger even while the panel is shown or somebody
  // types; only the opening is held back.
  if (gesture_.Move(finger.position, ScreenSize()) && !GMTool::IsShown() && !IsTyping()) CheckShowGM();
}

void GMOpenFlow::OnKey(std::string_view key) {
  if (key == "F2" && DeveloperDoors::IsDeveloper()) ConsoleWindow::Instance()->ToogleShow(false);
  if (key == "Space" && DeveloperDoors::MayDraw() && !GMTool::IsShown() && !IsTyping()) CheckShowGM();
}

// ---- The approval panel

void GMApprovalProcessFlow::CheckShowGM() {
  const std::string password = Setting("passwordApproval");
  // An empty setting becomes "never set", so this panel stays shut without a password, whereas an
  // empty one opens the developer panel.
  AskForPassword(password.empty() ? std::nullopt : std::optional(password), PerRun<PasswordsGiven>().approval,
                 [] {
                   if (Cantrels::DururIviroduzoSceneManager* const root = Root())
                     root->ShowGMApprovalProcess();
                 });
}
