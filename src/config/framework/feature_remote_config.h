#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/bus/singletons.h"
#include "engine/data/json.h"
#include "engine/data/ordered_map.h"
#include "engine/data/value_type.h"

namespace Norq::Gdk::FeatureFlag {

// The feature flags as the remote source sent them. Each is parsed when it arrives, so that reading one costs
// a look-up.
class FeatureRemoteConfig : public Cantrel::Singleton<FeatureRemoteConfig> {
 public:
  FeatureRemoteConfig();  // begins with those that ship with the game
  // Takes the place of all that it knew.
  void Replace(const OrderedMap<std::string, std::string>& values);

  bool HasKey(std::string_view key) const { return flags_.contains(std::string(key)); }
  bool IsEnabled(std::string_view key) const;
  // Throws where the key or its settings are missing.
  std::shared_ptr<const void> GetConfig(std::string_view key, const ValueType& type);
  template <class T>
  std::shared_ptr<const T> GetConfig(std::string_view key) {
    return std::static_pointer_cast<const T>(GetConfig(key, kValueType<T>));
  }

 private:
  struct Flag {
    Json value;
    const ValueType* type = nullptr;  // of `config`
    std::shared_ptr<const void> config;
  };
  std::unordered_map<std::string, Flag> flags_;
};

}  // namespace Norq::Gdk::FeatureFlag
