#pragma once

#include <functional>
#include <string>
#include <vector>

// What the statistics ask of services that stand above them; each fills in its part when the game starts.
struct AnalyticsQuestions {
  // For the developer's overview of the phone's services.
  std::function<void(const std::string& service, const std::vector<std::string>& lines)> showServiceLog =
      [](auto&&...) {};
  std::function<std::string()> advertiseId = [] { return ""; };
  std::function<void()> startMessages = [] {};  // those that are pushed to the phone
  // Follows an action's document, like {"type": "PlaySong", "param": {"songID": "12"}}.
  std::function<void(const std::string& action)> followDeepLink = [](auto&&...) {};
};

// Those of this run.
AnalyticsQuestions& AskedByAnalytics();
