/*
 * Keeps track of the start screen now in view, removes the Entrance object when that screen hides,
 * and logs the start of a new session. The session's start is saved as text in the preferences, in
 * whole seconds of local time.
 */
#include "navigation/start_screen.h"

#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"

namespace {

struct PresentStart {
  Ref<StartScreen> screen;
};

}  // namespace

Ref<StartScreen>& StartScreen::Present() {
  return PerRun<PresentStart>().screen;
}

void StartScreen::OnCreated() {
  SSController::OnCreated();
  IsCache = false;
  Present() = this;
}

void StartScreen::OnHide() {
  SSController::OnHide();
  // What was seen until this screen came isn't needed behind the others.
  if (SceneObject* const entrance = FindObject("Entrance")) Destroy(*entrance);
}

void StartScreen::CheckSession() {
  constexpr const char* kStart = "sessionTime";
  const int64_t now = (Time().LocalNow().ticks - kUnixEpochTicks) / kTicksPerSecond;
  const int64_t start = ParseInt(preferences().GetText(kStart, "0")).value_or(0);
  // sessionTime is in minutes: 30 gives 1800 seconds. A missing or unreadable start counts as 0,
  // so a new session begins.
  if (start >= 1 && !IsDayOver(start, now, int64_t(ConfigManager::Instance()->configs->sessionTime) * 60))
    return;
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("game started");
  preferences().SetText(kStart, std::to_string(now));
  preferences().Save();
}
