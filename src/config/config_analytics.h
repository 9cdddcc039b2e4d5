#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

// What the configuration tells the statistics. They fill this in at the start.
struct ConfigAnalytics {
  using Parameters = std::vector<std::pair<std::string, std::string>>;
  std::function<void(const std::string& event, const Parameters& parameters)> SendEvent = [](auto&&...) {};
  std::function<void(const std::string& name, const std::string& value)> SetUserProperty = [](auto&&...) {};
};

// Those of this run.
ConfigAnalytics& configAnalytics();
