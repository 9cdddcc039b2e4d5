/*
 * Answers whether a flag is on and which settings it carries, from its authored values or from the
 * FeatureRemoteConfig singleton. A flag that prefers its own values never touches the singleton;
 * otherwise an absent key is logged and the authored value stands in. Read and Write move the
 * authored part from and to JSON.
 */
#include "config/framework/feature.h"

#include <stdexcept>

#include "config/framework/feature_remote_config.h"
#include "engine/data/describe.h"

namespace Norq::Gdk::FeatureFlag {

bool AnyFeature::IsEnabled() const {
  if (preferDefaultValue_) return defaultIsEnabledValue_;
  const FeatureRemoteConfig& remote = *FeatureRemoteConfig::Instance();
  if (remote.HasKey(key_)) return remote.IsEnabled(key_);
  LogError("Feature " + key_ + " is not found in remote config.");
  return defaultIsEnabledValue_;
}

std::shared_ptr<const void> AnyFeature::ConfigValue() const {
  if (preferDefaultValue_) return defaultConfigValue_;
  FeatureRemoteConfig& remote = *FeatureRemoteConfig::Instance();
  if (!remote.HasKey(key_)) {
    LogError("Feature " + key_ + " is not found in remote config.");
    return defaultConfigValue_;
  }
  // GetConfig throws if the entry has no "config", so a flag can be switched on remotely and still
  // use its authored settings.
  try {
    return remote.GetConfig(key_, *configType_);
  } catch (const std::exception& error) {
    LogError(error.what());
    return defaultConfigValue_;
  }
}

bool AnyFeature::Read(const Json& authored) {
  if (!authored.IsObject()) return false;
  key_ = authored["_key"].AsText(key_);
  preferDefaultValue_ = authored["_preferDefaultValue"].AsBool(preferDefaultValue_);
  defaultIsEnabledValue_ = authored["_defaultIsEnabledValue"].AsBool(defaultIsEnabledValue_);
  if (const Json* config = authored.Find("_defaultConfigValue")) {
    // A fresh record, not the current one: copies of this flag share the old one and must not see
    // it change.
    const std::shared_ptr<void> read = MakeValue(*configType_);
    ReadJson(*config, *configType_, read.get(), {.ignoreCase = true});
    defaultConfigValue_ = read;
  }
  return true;
}

Json AnyFeature::Write() const {
  return Json::Object({{"_key", key_},
                       {"_preferDefaultValue", preferDefaultValue_},
                       {"_defaultIsEnabledValue", defaultIsEnabledValue_},
                       {"_defaultConfigValue", WriteJson(*configType_, defaultConfigValue_.get())}});
}

// The casts from void rely on AnyFeature being the only base of Feature<T>, which adds no data.
const ValueType::Other kFeatureValue{
    [](const Json& json, void* value) { return static_cast<AnyFeature*>(value)->Read(json); },
    [](const void* value) { return static_cast<const AnyFeature*>(value)->Write(); }};

}  // namespace Norq::Gdk::FeatureFlag
