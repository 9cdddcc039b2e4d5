#pragma once

#include <string>
#include <vector>

#include "base/bus/question.h"

// What the statistics ask of services that stand above them; each fills in its part when the game starts.
struct AnalyticsQuestions {
  // For the developer's overview of the phone's services.
  Question<void(const std::string& service, const std::vector<std::string>& lines)> showServiceLog =
      [](auto&&...) {};
  Question<std::string()> advertiseId = [] { return ""; };
  Question<void()> startMessages = [] {};  // those that are pushed to the phone
  // Follows an action's document, like {"type": "PlaySong", "param": {"songID": "12"}}.
  Question<void(const std::string& action)> followDeepLink = [](auto&&...) {};
  Question<void(const std::string& id)> openSharedPlaylist = [](auto&&...) {};
};

// Those of this run.
AnalyticsQuestions& AskedByAnalytics();
