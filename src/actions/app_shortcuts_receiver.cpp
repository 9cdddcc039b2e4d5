/*
 * Picks up the shortcut that the game was opened with, reports it and shows the ad for it. Fetch
 * stores the id and its analytic value in the two members, which Report and Handle then read, so
 * it has to come first. During the start FollowStart spreads these steps over the loading;
 * afterwards OnFocused does them in one go whenever the game comes back to the front.
 */
#include "actions/app_shortcuts_receiver.h"

#include "actions/action_questions.h"
#include "config/config_analytics.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "services/app_shortcuts.h"

DESCRIBE(AppShortcutsReceiver) {}

namespace {

// How far the game's start must have come for each step.
constexpr float kFetchAt = 0.05f, kReportAt = 0.4f;

// The shortcut's id, then the value that is reported for it: "fake_uninstall" is sent as
// "uninstall".
constexpr std::pair<std::string_view, const char*> kAnalyticValues[] = {
    {"get_free_songs", "claim_free_songs"},
    {"daily_rewards", "daily_rewards"},
    {"comeback_gifts", "comeback_gifts"},
    {"fake_uninstall", "uninstall"},
};

}  // namespace

void AppShortcutsReceiver::OnFirstFrame() {
  StartRoutine(FollowStart());
}

Routine AppShortcutsReceiver::FollowStart() {
  const auto hasBegun = [] { return AskedByActions().startProgress() >= kFetchAt; };
  co_await Until(hasBegun);
  if (!Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->AppShortcuts.IsEnabled()) co_return;
  Fetch();
  co_await NextFrame();
  appShortcuts().AddDynamicShortcut();
  const auto hasComeFar = [] { return AskedByActions().startProgress() >= kReportAt; };
  co_await Until(hasComeFar);
  Report();
  const auto isLoaded = [] { return AskedByActions().isGameLoaded(); };
  co_await Until(isLoaded);
  Handle();
}

void AppShortcutsReceiver::OnFocused(bool focused) {
  // Until the game is loaded, FollowStart alone deals with the shortcut. Losing focus in that time
  // must not clear the id that it still has to handle.
  if (!AskedByActions().isGameLoaded()) return;
  if (focused) {
    if (!Fetch()) return;
    Report();
    Handle();
  } else {
    // Fetch turns down an id equal to the current one. Forgetting it here lets the same shortcut
    // count again on the next return.
    currentShortcutID.clear();
    shortcutAnalyticValue.clear();
  }
}

bool AppShortcutsReceiver::Fetch() {
  const std::string id = appShortcuts().GetPendingShortcut();
  if (id.empty() || id == currentShortcutID) return false;
  currentShortcutID = id;
  const auto known = std::find_if(std::begin(kAnalyticValues), std::end(kAnalyticValues),
                                  [&id](const auto& row) { return row.first == id; });
  // An id missing from the table is still new, so Fetch answers true and Handle goes on with it.
  // While the analytic value is empty, Report sends nothing.
  if (known != std::end(kAnalyticValues)) {
    shortcutAnalyticValue = known->second;
  } else {
    LogInfo("Unknown shortcuts: " + id);
  }
  return true;
}

void AppShortcutsReceiver::Report() const {
  if (shortcutAnalyticValue.empty()) return;
  LogInfo("Shortcut <b>analytic</b> value: " + shortcutAnalyticValue);
  configAnalytics().SendEvent("click_quick_action", {{"click", shortcutAnalyticValue}});
}

void AppShortcutsReceiver::Handle() const {
  if (currentShortcutID.empty()) return;
  LogInfo("Processing shortcut: " + currentShortcutID);
  // Players who are still in the tutorial get no ad, though their shortcut has been reported by
  // now.
  if (!PlayerDataService::Instance()->isTutorialDone()) return;
  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::app_shortcuts);
  AskedByActions().showShortcutAd();
}
