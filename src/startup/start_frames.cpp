/*
 * Measures how much processor time the main thread spends between frame ends during the start, and
 * logs each slow frame and one closing summary. Begin arms the shared per-run state, and TellStart
 * closes a frame on each call. SetStep and End only write to that state: the name counts for the
 * frame that ends next, and the summary follows at the next TellStart, which still counts its own
 * frame.
 */
#include "startup/start_frames.h"

#include <ctime>

#include "engine/data/text.h"
#include "game.h"

namespace {

constexpr double kFrame = 16;  // milliseconds

struct WatchedFrames {
  bool isWatching = false, isLast = false;
  std::string step, longestStep;
  double last = 0, longest = 0;
  int count = 0, late = 0;
};
WatchedFrames& frames() {
  return PerRun<WatchedFrames>();
}

// The main thread's own work: neither its waits for the display nor those for other programs.
double Worked() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

std::string Text(double milliseconds) {
  // Rounds to tenths by way of a whole number: 16.84 becomes 168, then 16.8.
  return ToText(float(Round(milliseconds * 10)) / 10) + " ms";
}

void EndFrame() {
  WatchedFrames& f = frames();
  if (!f.isWatching) return;
  // The clock only grows, so a frame's work is the difference from the reading at the previous
  // frame's end.
  const double now = Worked(), work = now - f.last;
  f.last = now;
  ++f.count;
  if (work > kFrame) {
    ++f.late;
    LogInfo("A frame of " + Text(work) + " in " + f.step);
  }
  if (work <= f.longest) return;
  f.longest = work;
  f.longestStep = f.step;
}

void TellStart() {
  EndFrame();
  WatchedFrames& f = frames();
  // The exchange runs only once the last frame is marked, and it switches the watch off, so the
  // summary is logged a single time.
  if (!f.isLast || !std::exchange(f.isWatching, false)) return;
  LogInfo("The start took " + std::to_string(f.count) + " frames, " + std::to_string(f.late) +
          " of them over 16 ms; the longest " + Text(f.longest) + " in " + f.longestStep);
}

void Begin() {
  if (App::Current()->options().firstScene != "IntroScene") return;
  // Replaces the whole state, so a step name or an end set earlier is lost. Reading the clock here
  // keeps work done before this point out of the first frame.
  frames() = {.isWatching = true, .step = "the logo", .last = Worked()};
}

[[maybe_unused]] const bool startIsWatched[] = {AddStartStep(StartStage::AfterFirstScene, Begin),
                                                AddFrameStep(FrameStep::Destruction, TellStart)};

}  // namespace

void StartFrames::SetStep(const std::string& name) {
  frames().step = name;
}

void StartFrames::End() {
  frames().isLast = true;
}
