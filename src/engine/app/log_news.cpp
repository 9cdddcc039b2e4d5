/*
 * Brings log lines from the threads that wrote them to the main thread: Take queues each one and
 * Tell, posted there, hands them to the event.
 */
#include "engine/app/log_news.h"

#include "engine/app/app.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

struct LinesToTell {
  std::mutex lock;
  std::vector<LogLine> waiting;
};
LinesToTell& linesToTell() {
  static LinesToTell* const lines = new LinesToTell;  // threads log until the very end
  return *lines;
}

struct LogNewsOfRun {
  Event<const LogLine&> told;
  LogNewsOfRun() {
    // Must be empty at the start: Take posts only for the first waiting line, so a leftover one
    // would keep Tell from ever being posted.
    linesToTell().waiting.clear();
    detail::SetLogListener(Take);
  }
  ~LogNewsOfRun() { detail::SetLogListener(nullptr); }

  static void Take(const LogLine& line) {
    if (!IsPlaying()) return;
    LinesToTell& lines = linesToTell();
    const std::lock_guard guard(lines.lock);
    lines.waiting.push_back(line);
    if (lines.waiting.size() == 1) PostToMain(Tell);
  }
  static void Tell() {
    std::vector<LogLine> lines;
    {
      // The lock is released before the lines are told, because a receiver may log, and Take would
      // then lock this mutex again.
      const std::lock_guard guard(linesToTell().lock);
      lines.swap(linesToTell().waiting);
    }
    for (const LogLine& line : lines) LogNews()(line);
  }
};

}  // namespace

Event<const LogLine&>& LogNews() {
  return PerRun<LogNewsOfRun>().told;
}

}  // namespace engine
