/*
 * Gathers what commands print until somebody takes it, and copies each line to the log.
 */
#include "devtools/console/console_log.h"

#include "game.h"

namespace {
struct PrintedLines {
  std::string text;
};
}  // namespace

void Framework::PrintToConsole(std::string_view line) {
  constexpr size_t kMost = 100'000;
  std::string& text = PerRun<PrintedLines>().text;
  // Checked before the new line is added, so the text may pass the limit by that line.
  if (text.size() > kMost) text.clear();  // nobody takes it
  if (!text.empty()) text += "\n";
  text += line;
  LogInfo(line);
}

std::string Framework::TakePrinted() {
  return std::exchange(PerRun<PrintedLines>().text, {});
}
