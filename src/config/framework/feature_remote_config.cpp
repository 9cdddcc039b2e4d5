/*
 * Keeps the flag entries of the remote source as parsed JSON and turns an entry's "config" into a
 * typed record when it is first asked for. The shipped values fill the map first, and a completed
 * fetch that yields values replaces it whole.
 */
#include "config/framework/feature_remote_config.h"

#include <stdexcept>

#include "config/remote/remote_config_manager.h"
#include "engine/data/describe.h"

namespace Norq::Gdk::FeatureFlag {

FeatureRemoteConfig::FeatureRemoteConfig() {
  if (const auto shipped = RemoteSource::BuiltIn()) Replace(*shipped);
  // The fetch's own result is ignored; what counts is whether there are values. The callback holds
  // a bare this, so the object must live as long as the manager may call it.
  RemoteConfigManager::Instance()->OnFetchComplete([this](bool) {
    if (const auto values = RemoteConfigManager::Instance()->Values()) Replace(*values);
  });
}

void FeatureRemoteConfig::Replace(const OrderedMap<std::string, std::string>& values) {
  // This also drops the cached records; callers that hold one keep it alive through their
  // shared_ptr.
  flags_.clear();
  for (const auto& [key, text] : values) {
    // The other keys of the source are no flags; what isn't an object reads as switched off.
    const bool maybe = key.starts_with("feature_") || text.find("is_enabled") != text.npos;
    flags_[key].value = maybe ? Json::Parse(text).value : Json();
  }
}

bool FeatureRemoteConfig::IsEnabled(std::string_view key) const {
  const auto flag = flags_.find(std::string(key));
  return flag != flags_.end() && flag->second.value["is_enabled"].AsBool();
}

std::shared_ptr<const void> FeatureRemoteConfig::GetConfig(std::string_view key, const ValueType& type) {
  const std::string name(key);
  const auto found = flags_.find(name);
  if (found == flags_.end()) throw std::runtime_error("Key '" + name + "' not found in remote config.");
  Flag& flag = found->second;
  // The type's address tells whether the cached record fits. Asking with another type reads the
  // JSON anew and replaces the cache.
  if (flag.type == &type) return flag.config;
  const Json* config = flag.value.Find("config");
  if (!config) throw std::runtime_error("'config' key not found in " + name + ".");
  const std::shared_ptr<void> record = MakeValue(type);
  ReadJson(*config, type, record.get(), {.ignoreCase = true});
  // Stored only after the read, so an exception leaves the cache as it was.
  flag.type = &type;
  flag.config = record;
  return flag.config;
}

}  // namespace Norq::Gdk::FeatureFlag
