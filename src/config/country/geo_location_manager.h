#pragma once

#include <string>
#include <string_view>

#include "base/bus/singletons.h"

namespace Orvane::Utils {

// What the service that finds a device's place answers.
struct CountryCodeModel {
  std::string status, country, countryCode, region, regionName, city;
  float lat = 0, lon = 0;
  std::string timezone, isp, org, query;
};

// The player's country: asked once a run, remembered for starts without a network.
class GeoLocationManager : public MonoSingleton<GeoLocationManager> {
 public:
  static constexpr const char* GEOLOCATION_KEY = "geolocation";      // the last good answer
  static constexpr const char* BACKUP_CODE = "backup_country_code";  // the last found code
  static constexpr const char* kForced = "gm_tool_force_country";    // from the developer panel

  // In lower case, "" when nothing tells it. "us" while the answer is awaited.
  static std::string GetCountryCode();
  const CountryCodeModel& CountryCode();
  bool waitingRequest() const { return waitingRequest_; }

  void OnCreated() override { Initialize(); }
  void Initialize();
  // An older way to ask: gives up after three seconds in which nothing comes.
  void IEGetGeoLocation() { StartRoutine(AskWithPatience()); }

 private:
  void Ask();
  Routine AskWithPatience();
  void OnCompletedRequest(bool success, std::string_view text);

  CountryCodeModel countryCode_;
  bool waitingRequest_ = false;
};

}  // namespace Orvane::Utils

using Orvane::Utils::GeoLocationManager;
