#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/app/code_place.h"

namespace engine {

enum class LogLevel { Info, Warning, Error };

struct LogLine {
  LogLevel level;
  std::string text;
  bool exception = false;  // the line reports an exception that ended a call
  std::string place = {};  // in the code, where the line's writer tells it
};

// Each writes one line, from any thread, the text as given; known secrets are blanked.
void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
void Log(LogLine line);

// Reports an exception that ended the call named by `place` ("Home/Title:Clock.OnFrame").
// The same place and text is written once a second at most.
void LogException(std::string_view place, const std::exception& error);
// The same for the exception now being handled, whatever its type.
void LogCurrentException(std::string_view place);

// A place in the code as lines name it: "src/game.cpp:42".
std::string ToText(const CodePlace& place);

// The newest 2,000 lines of this run, the oldest first.
std::vector<LogLine> LatestLogLines();

// From now on `value` is blanked wherever it occurs in a line. Texts under four characters are ignored.
void HideInLog(std::string_view value);

// Receives every line in place of plain output, on the thread that wrote it, one at a time. None restores
// plain output. Returns the hook before, which is no longer being called then.
using LogHook = std::function<void(const LogLine&)>;
LogHook SetLogHook(LogHook hook);

namespace detail {
// Is told of each line beside the hook, on the thread that wrote it, until the run ends.
void SetLogListener(void (*listener)(const LogLine&));
// For the app. A run starts without the secrets and the held-back exceptions of the one before, and tells
// its real time in each frame: "once a second" counts by it. Outside of runs it counts by the system's.
void BeginLogRun();
void SetLogTime(double seconds);
void EndLogRun();
}  // namespace detail

}  // namespace engine
