/*
 * Loads the game's settings from JSON resources into one shared GameConfigManager and keeps the
 * isDevMode switch of buildsetting.json. Shared makes and initialises the manager on first use,
 * and ValidateProjectConfig fills in the parts that are still missing. IsDevMode and SetIsDevMode
 * work on a cached value backed by the file.
 */
#include "config/framework/game_config_manager.h"

#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"

using Norq::GameConfig::GameConfigManager;

DESCRIBE(GameConfigManager) {
  field("_gameInfo", &GameConfigManager::GameInfo);
  field("_featureConfig", &GameConfigManager::FeatureConfig);
  field("_sdkInfo", &GameConfigManager::SDKInfoSO);
  field("_actionPhraseSoundSO", &GameConfigManager::ActionPhraseSoundSO);
}

namespace Norq::GameConfig {

namespace {

// True means that this very call loaded the settings. Settings already present are kept and give
// false; a missing or unreadable resource also gives false and leaves the pointer null.
template <class T>
bool LoadSettings(const char* name, std::shared_ptr<T>& settings) {
  if (settings) return false;
  const Ref<TextAsset> text = LoadResource<TextAsset>(name);
  auto read = std::make_shared<T>();
  if (!text || !ReadJsonText(FillSettings(text->text), *read, {.ignoreCase = true})) return false;
  settings = std::move(read);
  return true;
}

std::string BuildSettingPath() {
  return ContentFolder() + "/Resources/buildsetting.json";
}

}  // namespace

// Null if the resource can't be read; Shared then goes on with a default-made manager.
std::shared_ptr<GameConfigManager> GameConfigManager::LoadFromResource() {
  std::shared_ptr<GameConfigManager> manager;
  LoadSettings("GameConfigManager", manager);
  return manager;
}

GameConfigManager& GameConfigManager::Shared() {
  struct Loaded {
    std::shared_ptr<GameConfigManager> manager;
  };
  std::shared_ptr<GameConfigManager>& manager = PerRun<Loaded>().manager;
  if (!manager) {
    manager = LoadFromResource();
    if (!manager) manager = std::make_shared<GameConfigManager>();
    manager->Init();
  }
  return *manager;
}

// Returns whether anything was loaded now, so a call with everything in place returns false.
// GameInfo and FeatureConfig are never null afterwards, but AdSdk, SDKInfoSO and
// ActionPhraseSoundSO can be.
bool GameConfigManager::ValidateProjectConfig() {
  bool loaded = LoadSettings("GameInfo", GameInfo);
  // The |= runs each load regardless; with || the rest would be skipped once one had succeeded.
  loaded |= LoadSettings("FeatureConfig", FeatureConfig);
  if (!AdSdk) {
    const Ref<TextAsset> text = LoadResource<TextAsset>("AdSdk");
    if (text) AdSdk = SpinOff::Runtime::ReadAdSdk(text->text);
    loaded |= AdSdk != nullptr;
  }
  loaded |= LoadSettings("SDKInfo", SDKInfoSO);
  loaded |= LoadSettings("ActionPhraseSoundSO", ActionPhraseSoundSO);

  if (!GameInfo) GameInfo = std::make_shared<GameConfig::GameInfo>();
  if (!FeatureConfig) FeatureConfig = std::make_shared<GameConfig::FeatureConfig>();
  // Reads through GameInfo, so it has to come after the fallback above.
  for (const std::string& secret : {GameInfo->IronSourceAppKey, GameInfo->AppsFlyerDevKey,
                                    GameInfo->AppOpenAdKey, GameInfo->FacebookClientToken}) {
    HideInLog(secret);
  }
  return loaded;
}

bool GameConfigManager::IsDevMode() {
  if (isDevMode_) return *isDevMode_;
  // Set before the file is read, so a failure counts as false and is neither retried nor logged
  // again.
  isDevMode_ = false;
  const auto text = ReadFile(BuildSettingPath());
  const Json::Parsed json = text ? Json::Parse(*text) : Json::Parsed{.error = "there is no such file"};
  if (!json) {
    LogError("[GameConfigManager] Reading buildsetting.json failed - error: " + json.error);
  } else if (json.value["isDevMode"].kind() != Json::Kind::Bool) {
    LogError("[GameConfigManager] Unable to get isDevMode property value from buildsetting.json !!!");
  } else {
    isDevMode_ = json.value["isDevMode"].AsBool();
  }
  return *isDevMode_;
}

// The cached value changes first and holds for this run even if the file can't be written. The
// file is read before it is written so that its other keys stay; one that is missing or holds no
// object is logged and left alone.
void GameConfigManager::SetIsDevMode(bool isDevMode) {
  isDevMode_ = isDevMode;
  const auto text = ReadFile(BuildSettingPath());
  Json::Parsed json = text ? Json::Parse(*text) : Json::Parsed{.error = "there is no such file"};
  if (json && !json.value.IsObject()) json = {.error = "it holds no object"};
  if (json) {
    json.value.Set("isDevMode", isDevMode);
    if (WriteFile(BuildSettingPath(), json.value.Dump(2))) return;
    json.error = "it can't be written";
  }
  LogError("[GameConfigManager] Writing to buildsetting.json failed - error: " + json.error);
}

}  // namespace Norq::GameConfig
