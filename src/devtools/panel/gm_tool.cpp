/*
 * Holds the developers' panel and runs console commands. Panel makes the panel when it is first
 * needed and lets it answer the back button; ShowGM opens or closes it, and closing never makes
 * one. Command is static and works without the panel.
 */
#include "devtools/panel/gm_tool.h"

#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "devtools/console/console_commands.h"
#include "devtools/console/console_log.h"
#include "devtools/pages/test_configs.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "navigation/navigation_questions.h"

DESCRIBE(GMTool) {
  method("ShowGM", &GMTool::ShowGM);
}

void GMTool::OnCreated() {
  Framework::AddGameCommands();
  testConfigs = MakeTestConfigs();
}

bool GMTool::IsShown() {
  return IsInstanceValid() && Instance()->panel_ && Instance()->panel_->IsActing();
}

DeveloperPanel& GMTool::Panel() {
  if (panel_) return *panel_;
  SceneObject& made = Instantiate(*LoadResource<Template>("templates/devtools/Panel"), &object());
  panel_ = made.Get<DeveloperPanel>();
  // The handler set before is kept and asked first; the panel gets the back press only if that one
  // declines. The panel may be gone by then, hence the check.
  const auto before = AskedByNavigation().takesBack;
  AskedByNavigation().takesBack = [before, panel = panel_] {
    return before() || (panel && panel->TakeBack());
  };
  return *panel_;
}

void GMTool::ShowGM(bool show) {
  if (show) Panel().Open();
  else if (panel_) panel_->Close();
}

std::string GMTool::Command(const std::string& line) {
  const bool isOn = ConfigManager::Instance()->configs->IS_USE_GM;
  if (!isOn || line.empty()) {
    const char* const why = isOn ? "Input command are empty" : "gm is ignore";
    LogV2::Log(why);
    return why;
  }
  // A command can come before OnCreated has added them.
  Framework::AddGameCommands();
  // Throws away what was printed earlier, so that the text taken below belongs to this command.
  Framework::TakePrinted();
  const std::string answer = Framework::ConsoleCommands::ExecuteCommand(line);
  LogV2::LogWarning(answer);
  const std::string printed = Framework::TakePrinted();
  // A line break is put in only between two texts that aren't empty: "a" and "b" give "a", a
  // break, "b".
  return printed.empty() || answer.empty() ? printed + answer : printed + "\n" + answer;
}

bool GMTool::IsShowIronSourceTest() {
  return preferences().GetInt(PreferenceKey::kShowsAdTests) == 1;
}
void GMTool::SetShowIronSourceTest(bool isOn) {
  preferences().SetInt(PreferenceKey::kShowsAdTests, isOn);
  preferences().Save();
}
