#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Norq {

// Which versions of the phone's services the build contains, for the testers' screen.
struct SDKInfoSO {
  std::string AndroidAPI, FirebaseSDKVersion, MaxSDKVersion, IronSourceSDKVersion, AdQualitySDKVersion;
};

}  // namespace Norq

namespace Norq::SpinOff::Runtime {

// Which service shows the ads. Its template stands among the game's own; an empty name means that there is
// none.
class BaseAdSdk {
 public:
  virtual ~BaseAdSdk() = default;
  virtual std::string PrefabName() const = 0;
  virtual std::vector<std::string> ScriptingDefineSymbols() const { return {}; }
};

class NoOpAdSdk : public BaseAdSdk {
 public:
  std::string PrefabName() const override { return ""; }
};

class IronSourceAdSdk : public BaseAdSdk {
 public:
  std::string PrefabName() const override { return _prefabName; }
  std::vector<std::string> ScriptingDefineSymbols() const override { return _scriptingDefineSymbols; }

  std::string _prefabName;
  std::vector<std::string> _scriptingDefineSymbols = {"ADS_IRON_SOURCE"};
};

class MaxAdSdk : public BaseAdSdk {
 public:
  std::string PrefabName() const override { return _prefabName; }

  std::string _prefabName;
};

// From {"class": "MaxAdSdk", "_prefabName": ...}; none for a class that is unknown, which is logged.
std::shared_ptr<BaseAdSdk> ReadAdSdk(const std::string& text);

}  // namespace Norq::SpinOff::Runtime
