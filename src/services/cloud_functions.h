#pragma once

#include <functional>
#include <optional>
#include <string>

// The functions of the game's own back end, at the address "cloudBaseUrl" of the settings.
struct CloudAnswer {
  std::optional<std::string> text;  // none without an answer
  std::string error;                // why there is none
};
// Sends a JSON object. Answers in a later frame, after half a minute at most.
void CallCloudFunction(const std::string& name, std::string json,
                       std::function<void(const CloudAnswer&)> done);
// For a closing app: holds it up until the last call is answered.
void WaitForCloud(double seconds);
