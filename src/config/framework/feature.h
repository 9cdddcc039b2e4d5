#pragma once

#include <memory>
#include <string>

#include "engine/data/value_type.h"

namespace Norq::Gdk::FeatureFlag {

// What flags of all settings types share.
class AnyFeature {
 public:
  bool IsEnabled() const;
  const std::string& key() const { return key_; }

  // The flag's authored values; those that are left out stay.
  bool Read(const engine::Json& authored);
  engine::Json Write() const;

 protected:
  AnyFeature(std::string key, bool preferDefaultValue, bool defaultIsEnabledValue,
             const engine::ValueType& configType)
      : key_(std::move(key)),
        preferDefaultValue_(preferDefaultValue),
        defaultIsEnabledValue_(defaultIsEnabledValue),
        configType_(&configType),
        defaultConfigValue_(engine::MakeValue(configType)) {}
  std::shared_ptr<const void> ConfigValue() const;

 private:
  std::string key_;
  bool preferDefaultValue_, defaultIsEnabledValue_;
  const engine::ValueType* configType_;
  std::shared_ptr<void> defaultConfigValue_;  // shared with copies, never changed by them
};

// Switches one feature of the game on or off, and carries its settings: an entry of the remote configuration,
//   "feature_song_request": {"is_enabled": true, "config": {...}}
// unless the flag prefers its own values.
template <class T>
class Feature : public AnyFeature {
 public:
  explicit Feature(std::string key, bool preferDefaultValue = false, bool defaultIsEnabledValue = false)
      : AnyFeature(std::move(key), preferDefaultValue, defaultIsEnabledValue, engine::kValueType<T>) {}
  // Always a record: with defaults where nothing else is known.
  std::shared_ptr<const T> Config() const { return std::static_pointer_cast<const T>(ConfigValue()); }
};

extern const engine::ValueType::Other kFeatureValue;

}  // namespace Norq::Gdk::FeatureFlag

namespace engine {
template <class T>
inline constexpr auto kOther<Norq::Gdk::FeatureFlag::Feature<T>> = &Norq::Gdk::FeatureFlag::kFeatureValue;
}  // namespace engine
