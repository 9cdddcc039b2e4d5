/*
 * Runs the preparations of the start and notes their outcome in the preferences, under a key for
 * each. On the first frame it loads the local versions and the default configuration, then
 * destroys its own object, whose end saves the preferences. The other steps are separate calls,
 * and some note their result later, from a callback.
 */
#include "core/startup/game_preinitializer.h"

#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "core/startup/startup_questions.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "services/device.h"
#include "services/remote_source.h"

DESCRIBE(GamePreinitializer) {}

namespace {

using Settings = GameSettingInitial;

void Note(const char* preparation, bool isDone = true) {
  preferences().SetInt(preparation, isDone);
}

}  // namespace

void GamePreinitializer::OnFirstFrame() {
  LoadLocalGameVersions();
  LoadDefaultFirebaseConfig();
  // Last, since OnDestroyed saves the preferences and both notes should be in them by then.
  Destroy(object());
}

void GamePreinitializer::OnDestroyed() {
  preferences().Save();
}

void GamePreinitializer::LoadLocalGameVersions() {
  Settings::Instance()->LoadLocalGameVersions();
  Note(Settings::isLoadLocalGameVersions);
}

void GamePreinitializer::LoadDefaultFirebaseConfig() {
  FireBaseConfigManager::Instance()->InitDefaultData();
  Note(Settings::isLoadDefaultFirebaseConfig);
}

bool GamePreinitializer::CheckFreeSpace() {
  // Exactly the limit is still enough.
  return device().freeMegabytes() >= Settings::hardLimitMB;
}
void GamePreinitializer::DoCheckFreeSpace() {
  Note(Settings::isCheckFreeSpace, CheckFreeSpace());
}

void GamePreinitializer::LoadLocalFirst() {
  Settings::Instance()->LoadLocalFirst();
  Note(Settings::isLoadLocalFirst);
}

void GamePreinitializer::RefreshGameVersionsData() {
  // Cleared before the loading starts, so a note from an earlier run can't pass for this one.
  Note(Settings::isRefreshGameVersionsData, false);
  Settings::Instance()->LoadLocalGameVersionsData([] {}, [](const std::string&) {});
}

void GamePreinitializer::RefreshGameConfigData() {
  const auto note = [](bool isRefreshed) { Note(Settings::isRefreshGameConfigData, isRefreshed); };
  // Both callbacks hold note by value, so they still work after this method has returned.
  Settings::Instance()->RefreshGameConfigData(note, [note](const std::string&) { note(false); });
}

void GamePreinitializer::FetchFirebaseConfig() {
  remoteSource().Fetch([] {
    // Noted when the fetch has ended, even without success. The values are activated, and that
    // noted, just when it succeeded.
    Note(Settings::isRemoteConfigFetched);
    if (!remoteSource().LastFetchSucceeded()) return;
    remoteSource().Activate();
    Note(Settings::isRemoteConfigActivated);
  });
}

void GamePreinitializer::AdInit() {
  AskedByStartup().initAds();
  Note(Settings::isAdInit);
}
