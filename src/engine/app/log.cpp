/*
 * Passes each line through Log, which blanks the secrets, keeps the line among the latest, tells
 * the listener and then hands it to the hook or, without one, to stderr. Exceptions go through
 * WriteException first, which drops repeats. One recursive lock guards all state and stays held
 * while listener and hook run, so lines from other threads wait for them.
 */
#include "engine/app/log.h"

#include <cxxabi.h>
#include <time.h>
#include <unistd.h>

#include <cstdio>
#include <deque>

namespace engine {
namespace {

constexpr double kNoRun = -1;
constexpr size_t kLatestLines = 2000;

struct LogState {
  std::recursive_mutex lock;  // a hook may log
  LogHook hook;
  void (*listener)(const LogLine&) = nullptr;
  std::vector<std::string> secrets;         // the longest first: one may stand inside another
  std::map<std::string, double> lastTimes;  // of exceptions, by place and text
  std::deque<LogLine> latest;
  double time = kNoRun;
};

LogState& log() {
  static LogState* const log =
      new LogState;  // never destroyed: threads and destructors log until the very end
  return *log;
}

double Now() {
  // During a run, time is what SetLogTime last told, so it stands still within a frame.
  if (log().time != kNoRun) return log().time;
  timespec now;
  clock_gettime(CLOCK_MONOTONIC, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void WriteException(std::string_view place, std::string_view what) {
  std::string text = std::string(place) + ": " + std::string(what);
  {
    const std::lock_guard guard(log().lock);
    const double now = Now();
    // A time that lies ahead is one of another clock.
    const auto isOver = [now](double then) { return now - then >= 1 || now < then; };
    std::map<std::string, double>& times = log().lastTimes;
    // A dropped repeat doesn't renew the time: written at 5.0, the same text is dropped at 5.4 and
    // written again at 6.0.
    if (const auto last = times.find(text); last != times.end() && !isOver(last->second)) return;
    // Only entries that hold nothing back any more are removed, so the map can stay above 1000
    // while many different texts come within a second.
    if (times.size() > 1000) std::erase_if(times, [&](const auto& entry) { return isOver(entry.second); });
    times[text] = now;
  }
  Log({LogLevel::Error, std::move(text), true});
}

}  // namespace

void Log(LogLine line) {
  const std::lock_guard guard(log().lock);
  for (const std::string& secret : log().secrets) {
    // Stepping by 3 goes past the asterisks just written, so the search never looks at them again.
    for (size_t at = 0; (at = line.text.find(secret, at)) != line.text.npos; at += 3)
      line.text.replace(at, secret.size(), "***");
  }
  // Comes after the blanking, so the kept lines, the listener and the hook get the text without
  // the secrets.
  log().latest.push_back(line);
  if (log().latest.size() > kLatestLines) log().latest.pop_front();
  if (log().listener) log().listener(line);
  if (log().hook) {
    const LogHook hook = log().hook;  // it may set another one
    hook(line);
    return;
  }
  constexpr const char* kMarks[] = {"", "warning: ", "error: "};
  line.text.insert(0, kMarks[int(line.level)]);
  line.text += '\n';
  std::fwrite(line.text.data(), 1, line.text.size(), stderr);
}

std::vector<LogLine> LatestLogLines() {
  const std::lock_guard guard(log().lock);
  return {log().latest.begin(), log().latest.end()};
}

void LogInfo(std::string_view text) {
  Log({LogLevel::Info, std::string(text)});
}
void LogWarning(std::string_view text) {
  Log({LogLevel::Warning, std::string(text)});
}
void LogError(std::string_view text) {
  Log({LogLevel::Error, std::string(text)});
}

void LogException(std::string_view place, const std::exception& error) {
  WriteException(place, error.what());
}

void LogCurrentException(std::string_view place) {
  try {
    // Throws the handled exception again to learn its type. Outside of a catch block this would
    // end the program.
    throw;
  } catch (const std::exception& error) {
    WriteException(place, error.what());
  } catch (...) {
    // For types not derived from std::exception. The name is the ABI's short form: a thrown int is
    // reported as "i".
    const std::type_info* type = abi::__cxa_current_exception_type();
    WriteException(place, type ? std::string("exception of type ") + type->name() : "unknown exception");
  }
}

std::string ToText(const CodePlace& place) {
  std::string_view file = place.file_name();
  while (file.starts_with("../")) file.remove_prefix(3);  // as seen from the build's folder
  return std::string(file) + ":" + std::to_string(place.line());
}

void HideInLog(std::string_view value) {
  if (value.size() < 4) return;
  const std::lock_guard guard(log().lock);
  std::vector<std::string>& secrets = log().secrets;
  // Finds the first secret that is shorter or equal, which keeps the longest first and stops
  // duplicates. Were "abcd" blanked before "abcdef", the end "ef" would stay readable.
  const auto place = std::find_if(secrets.begin(), secrets.end(), [&](const std::string& secret) {
    return secret.size() < value.size() || secret == value;
  });
  if (place == secrets.end() || *place != value) secrets.emplace(place, value);
}

LogHook SetLogHook(LogHook hook) {
  const std::lock_guard guard(log().lock);
  // Hooks run under this same lock, so once it is held no other thread is still inside the old
  // one.
  return std::exchange(log().hook, std::move(hook));
}

namespace detail {

void BeginLogRun() {
  const std::lock_guard guard(log().lock);
  log().secrets.clear();
  log().lastTimes.clear();
  log().latest.clear();
  log().time = 0;
}

void SetLogListener(void (*listener)(const LogLine&)) {
  const std::lock_guard guard(log().lock);
  log().listener = listener;
}

void SetLogTime(double seconds) {
  const std::lock_guard guard(log().lock);
  log().time = seconds;
}

void EndLogRun() {
  // Secrets and latest lines stay until the next BeginLogRun, so lines logged between runs are
  // still blanked.
  SetLogListener(nullptr);
  SetLogTime(kNoRun);
}

}  // namespace detail
}  // namespace engine
