#pragma once

#include "game.h"

// Stands among the services as soon as lines of the log are kept for the viewer in the game.
class LogReporter : public Component {};

namespace NORQ {

// Writes a line for each of the phone's services that has started, with its version and what it says of
// itself. What is told before the log's viewer is there waits for it.
class SDKLogger : public Component {
 public:
  using Lines = std::vector<std::string>;

  // Known names get the version that the game was built with, in front.
  void ShowLog(const std::string& sdkName, Lines description);
  void ShowSDKLog(const std::string& sdkName, const Lines& description);
  void ShowLog(std::string message);

  void OnFirstFrame() override;

 private:
  Routine ShowLogCR(std::string message);
};

}  // namespace NORQ
