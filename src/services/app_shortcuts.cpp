/*
 * Keeps the shortcut that the program was started with until somebody asks for it.
 */
#include "services/app_shortcuts.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/files/settings.h"

AppShortcuts& appShortcuts() {
  return engine::PerRun<AppShortcuts>();
}

AppShortcuts::AppShortcuts() : pending_(engine::Setting("shortcut")) {}

void AppShortcuts::AddDynamicShortcut() {
  engine::LogInfo("a phone would show the game's shortcuts now");
}

std::string AppShortcuts::GetPendingShortcut() {
  // Leaves an empty text behind, so that a second call gets nothing.
  return std::exchange(pending_, "");
}
