#include "config/config_analytics.h"

#include "core/logging/log_v2.h"

ConfigAnalytics::ConfigAnalytics()
    : SendEvent([](const std::string& event, const Parameters& parameters) {
        std::string line = event;
        for (const auto& [name, value] : parameters) line += " " + name + "=" + value;
        LogV2::Log(LogV2Type::EVENT_ANALYTICS, line);
      }),
      SetUserProperty([](const std::string& name, const std::string& value) {
        LogV2::Log(LogV2Type::EVENT_ANALYTICS, "user " + name + "=" + value);
      }) {}

ConfigAnalytics& configAnalytics() {
  return PerRun<ConfigAnalytics>();
}
