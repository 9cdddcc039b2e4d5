/*
 * Prepares settings, remote configuration and ads by handing the work to singletons, and notes the
 * outcome as a number in the preferences. The object itself does two of these jobs on its first
 * frame and then destroys itself; the other functions are static and need no instance. InitAdsV2
 * later reads and deletes one of these notes.
 */
#include "startup/game_preinitializer.h"

#include "ads/ads_helper_v2.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "services/device.h"
#include "services/remote_source.h"

DESCRIBE(GamePreinitializer) {}

namespace {

using Initial = GameSettingInitial;

void Note(const char* preparation, bool isDone = true) {
  preferences().SetInt(preparation, isDone);
}

}  // namespace

// Destroy comes last, since it leads to OnDestroyed, whose Save then covers both notes.
void GamePreinitializer::OnFirstFrame() {
  LoadLocalGameVersions();
  LoadDefaultFirebaseConfig();
  Destroy(object());
}

void GamePreinitializer::OnDestroyed() {
  preferences().Save();
}

void GamePreinitializer::LoadLocalGameVersions() {
  Initial::Instance()->LoadLocalGameVersions();
  Note(Initial::isLoadLocalGameVersions);
}

void GamePreinitializer::LoadDefaultFirebaseConfig() {
  FireBaseConfigManager::Instance()->InitDefaultData();
  Note(Initial::isLoadDefaultFirebaseConfig);
}

bool GamePreinitializer::CheckFreeSpace() {
  return device().freeMegabytes() >= Initial::hardLimitMB;
}
void GamePreinitializer::DoCheckFreeSpace() {
  Note(Initial::isCheckFreeSpace, CheckFreeSpace());
}

void GamePreinitializer::LoadLocalFirst() {
  Initial::Instance()->LoadLocalFirst();
  Note(Initial::isLoadLocalFirst);
}

void GamePreinitializer::RefreshGameVersionsData() {
  Note(Initial::isRefreshGameVersionsData, false);
  Initial::Instance()->LoadLocalGameVersionsData([] {}, [](const std::string&) {});
}

void GamePreinitializer::RefreshGameConfigData() {
  // One lambda serves both callbacks, so a failure writes 0 over an older 1.
  const auto note = [](bool isRefreshed) { Note(Initial::isRefreshGameConfigData, isRefreshed); };
  Initial::Instance()->RefreshGameConfigData(note, [note](const std::string&) { note(false); });
}

void GamePreinitializer::FetchFirebaseConfig() {
  remoteSource().Fetch([] {
    Note(Initial::isRemoteConfigFetched);
    // A failed fetch still leaves isRemoteConfigFetched at 1; isRemoteConfigActivated then keeps
    // its former value.
    if (!remoteSource().LastFetchSucceeded()) return;
    remoteSource().Activate();
    Note(Initial::isRemoteConfigActivated);
  });
}

void GamePreinitializer::AdInit() {
  AdsHelperV2::Instance()->Init();
  Note(Initial::isAdInit);
}
