#include "base/files/file_utilities.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/secrets.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "services/device.h"

// How GameSettingInitial gets newer configuration files from the server.

namespace {

void LogConfig(const std::string& text) {
  LogV2::Log(LogV2Type::LOG_CONFIG, text);
}

void Fetch(std::string url, double seconds, int retries, std::function<void(HttpRequest&)> done,
           Ref<Component> owner) {
  SendHttp(
      {.url = url, .limits = {.whole = seconds}},
      [=](HttpRequest& request) {
        if (request.error() == HttpError::None || retries == 0) return done(request);
        Fetch(url, seconds, retries - 1, done, owner);
      },
      owner);
}

struct Prompting {
  std::function<void(const GameSettingInitial::StoragePrompt&)> show =
      [](const GameSettingInitial::StoragePrompt& prompt) { LogWarning(prompt.message); };
};

}  // namespace

std::function<void(const GameSettingInitial::StoragePrompt&)>& GameSettingInitial::ShowPrompt() {
  return PerRun<Prompting>().show;
}

void GameSettingInitial::RefreshGameConfigData(std::function<void(bool)> completed, Failed failed) {
  const bool hasCopy = LoadGameConfigDataFromLocal();
  const std::shared_ptr<GameVersionModel> versions = ConfigManager::Instance()->versionsData;
  if (hasCopy && versions && preferences().GetInt(GameConst::PREF_CONFIG_GAME_MODEL) == versions->config) {
    LogConfig("FILE CONFIG: Config Model is same Version not need to download new: ");
    return completed(true);
  }
  if (NetworkReachability() == Reachability::None) {
    LogConfig("FILE CONFIG: Fail to load configuration file");
    return failed("Fail to load configuration file");
  }
  LogConfig("FILE CONFIG: download with url: " + configPIURL);
  const auto take = [=, this](HttpRequest& request) {
    if (request.error() == HttpError::None) return TakeConfig(request.body(), completed, failed);
    LogConfig("FILE CONFIG: Failed to download game data from the Internet, using local game config");
    completed(false);
  };
  Fetch(configPIURL + "?t=" + std::to_string(UnixSeconds(Time().UtcNow())), 10, 3, take, this);
}

void GameSettingInitial::TakeConfig(const std::string& text, const std::function<void(bool)>& completed,
                                    const Failed& failed) {
  const Ref<ConfigManager> holder = ConfigManager::Instance();
  const auto configs = std::make_shared<GameConfigModel>();
  const bool isRead = ReadJsonText(text, *configs);
  HideSecretsOf(text);
  LogConfig("Successfully Downloaded gameconfig: " + text);
  if (isRead) {
    holder->configs = configs;
    if (configs->IS_CHECK_HARDDISK && device().freeMegabytes() <= configs->freeStorageForContinue / 1024) {
      return ShowPopUpStorage(failed);
    }
    LogConfig("FILE CONFIG: Save file susscess:");
    SaveGameConfigData();
    // Only a copy that was written is up to date at the next start.
    if (holder->versionsData) {
      preferences().SetInt(GameConst::PREF_CONFIG_GAME_MODEL, holder->versionsData->config);
    }
  } else {
    LogConfig("FILE CONFIG: Could not de-serialize game data downloaded from server:");
    LogConfig("FILE CONFIG: Failed to download game data from the Internet, using local game config");
  }
  preferences().SetText(PreferenceKey::kGameConfigAddress, configPIURL);
  completed(isRead);
}

void GameSettingInitial::RefreshGameVersionsData(Completed completed, Failed failed) {
  const bool needed = !ConfigManager::Instance()->versionsData;
  if (NetworkReachability() == Reachability::None) {
    if (needed) {
      LogConfig("FILE VERSION: Fail to initial game version file");
      return failed("Fail to initial game version file");
    }
    completed();
    return LogConfig("FILE VERSION: Can not connect to the Internet, using local game version data");
  }
  LogConfig("FILE VERSION: url link: " + gameVersionPIURL);
  const auto take = [=, this](HttpRequest& request) {
    if (request.error() == HttpError::None) return TakeVersions(request.body(), needed, completed, failed);
    if (needed) {
      LogConfig("FILE VERSION: Error trying to download game versions data " + request.errorText());
      return failed("Error trying to download game versions data \n " + request.errorText());
    }
    LogConfig("FILE VERSION: Failed to download game versions data from the Internet, using local");
    completed();
  };
  Fetch(gameVersionPIURL, 15, 0, take, this);
}

void GameSettingInitial::TakeVersions(const std::string& text, bool needed, const Completed& completed,
                                      const Failed& failed) {
  // The first start goes on at once; it hears of the end a second time.
  if (!preferences().Has(isRefreshGameVersionsData)) completed();
  LogConfig("FILE VERSION: Successfully download game versions from the internet");
  const auto versions = std::make_shared<GameVersionModel>();
  if (ReadJsonText(text, *versions)) {
    ConfigManager::Instance()->versionsData = versions;
    LogConfig("FILE VERSION: Save file version data: " + std::to_string(versions->config));
    SaveGameVersionsData();
    return completed();
  }
  LogInfo("Could not de-serialize game version data downloaded from server");
  if (needed) return failed("Error trying to parse game version data \n ");
  LogInfo("Failed to download game version data from the Internet, using local game version");
  completed();
}

void GameSettingInitial::LoadLocalGameVersionsData(const Completed& completed, const Failed&) {
  auto versions = FileUtilities::DeserializeObjectFromResourceWithoutDictionary<GameVersionModel>(
      "Android_cantrel_config_2018May2");
  if (versions) ConfigManager::Instance()->versionsData = std::move(versions);
  if (completed) completed();
}

void GameSettingInitial::ShowPopUpStorage(Failed failed) {
  configAnalytics().SendEvent("Loadconfig_fulldisk_popup", {});
  ShowPrompt()({.title = Localization::Get("NOTICE"),
                .message = Localization::Get("StorageFull"),
                .yes = Localization::Get("Exit"),
                .no = Localization::Get("SettingApp"),
                .onYes = [] { Quit(); },
                .onNo =
                    [failed, self = Ref<GameSettingInitial>(this)] {
                      if (failed) failed(Localization::Get("354"));
                      if (self) self->GoAndroidSetting();
                    }});
}

void GameSettingInitial::GoAndroidSetting() {
  device().openSettings();
}
