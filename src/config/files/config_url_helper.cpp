/*
 * Asks a service where the remote configuration lies and keeps the last good answer for the next
 * run. Current() gives the built-in addresses until Init or a request puts others in their place.
 * Listeners hear of the result through OnRequestConfigCompleted.
 */
#include "config/files/config_url_helper.h"

#include "base/game_const.h"
#include "config/files/link_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"

DESCRIBE(ConfigUrl) {
  field("url", &ConfigUrl::url);
  field("meta", &ConfigUrl::meta);
}

namespace {
constexpr const char* kCached = "remote_config_url_cached";
}

ConfigUrl::ConfigUrl()
    : url(CdnFile("ConfigGenenal/RemoteConfig/remote_config_china_android.txt")),
      meta(CdnFile("ConfigGenenal/RemoteConfig/remote_config_china_meta_remote.txt")) {}

// A kept answer does not count as requested, so ShouldWaitRequest() stays true after it.
void ConfigUrlHelper::Init() {
  if (const std::string cached = preferences().GetText(kCached); !cached.empty()) Take(cached);
}

// Reads into a separate object, so a bad answer leaves the current addresses as they were.
bool ConfigUrlHelper::Take(const std::string& answer) {
  ConfigUrl read;
  if (!ReadJson(Json::Parse(answer).value, read)) return false;
  current_ = std::move(read);
  return true;
}

std::string ConfigUrlHelper::CreateRequestConfigUrl() {
  Norq::GameConfig::GameConfigManager settings;
  settings.Init();
  return Setting("configUrlService") + "/configUrl?package=" + EscapeUrl(settings.GameInfo->BundleId) +
         "&platform=android&version=" + EscapeUrl(GameConst::VERSION());
}

HttpCall ConfigUrlHelper::CreateRequest() {
  return {.url = CreateRequestConfigUrl(), .headers = {{"access-key", Setting("configUrlAccessKey")}}};
}

// A call during a request sends nothing and shares its event. After a success the event comes at
// once, within the call; after a failure the next call asks again.
void ConfigUrlHelper::RequestConfig() {
  if (isRequesting_) return;
  if (isRequested_) return TriggerComplete(true);
  isRequesting_ = true;
  SendHttp(CreateRequest(), [this](HttpRequest& request) {
    // Cleared before the event, so a listener may ask again from within it.
    isRequesting_ = false;
    const bool success = request.error() == HttpError::None && Take(request.body());
    if (success) {
      isRequested_ = true;
      preferences().SetText(kCached, request.body());
      preferences().Save();
    }
    TriggerComplete(success);
  });
}
