#pragma once

#include <string>
#include <vector>

#include "base/logging/log_v2.h"

// The log as the panel shows it: what was written since it was first opened.
class GMLogs {
 public:
  enum class LogInfoFilter : int32_t { VERBOSE = 0, INFO = 1, WARNING = 2, ERROR = 3, EXCEPTION = 4 };
  struct LogInfo {
    std::string logString, logTrace;
    LogType logType = LogType::Log;
  };

  std::vector<LogInfo> listLog;  // the oldest first
  LogInfoFilter logInfo = LogInfoFilter::VERBOSE;
  bool isShowLogFull = false;
  int limitLog = 20;

  void Begin();  // from the first call on lines are captured
  // The entries as they are shown, the newest first: one more than the limit.
  std::vector<std::string> Entries() const;
  std::string TextOf(const LogInfo& line) const;

 private:
  bool Passes(LogType type) const;
  bool isBegun_ = false;
};
GMLogs& gmLogs();  // those of this run

// Files of records that ad networks and the start leave in the player's folder.
struct GMLogFiles {
  static std::vector<std::string> ReadlogFileIrons();  // the newest record first
  static std::string ReadlogFileLoadingStep();
  static void AppendLogFileLoadingStep(const std::string& line);  // into a file that each run begins anew
};

// Dumps into the log.
void PrintRemoteConfig();
void PrintORVID();
void CheckAdsNetwork();
