/*
 * Measures how long the frames of the start take and logs the slow ones and a summary. Three frame
 * steps take the time after layout, drawing and destruction, and share one record with Begin,
 * SetStep and End. The steps run in every frame, but frames are counted just between Begin and
 * End.
 */
#include "core/startup/start_frames.h"

#include <chrono>

#include "engine/data/text.h"
#include "game.h"

namespace {

constexpr double kFrame = 16;  // milliseconds

// The steady clock never jumps when the system time is set, so differences can't turn negative.
double Now() {
  using Milliseconds = std::chrono::duration<double, std::milli>;
  return Milliseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// The work of a frame, from the end of the one before. Drawing counts by itself: it also waits for the
// display.
struct WatchedFrames {
  bool isWatching = false;
  std::string step;
  double begun = 0, drawn = 0, work = 0;
  int count = 0, late = 0;
  double longest = 0, longestDrawing = 0;
  std::string longestStep;
};
WatchedFrames& frames() {
  return PerRun<WatchedFrames>();
}

std::string Text(double milliseconds) {
  // Rounds to one decimal: 16.349 becomes 163, then 16.3.
  return ToText(float(Round(milliseconds * 10)) / 10) + " ms";
}

void EndWork() {
  WatchedFrames& f = frames();
  f.drawn = Now();
  f.work = f.drawn - f.begun;
}

void EndDrawing() {
  WatchedFrames& f = frames();
  const double now = Now();
  f.longestDrawing = std::max(f.longestDrawing, now - f.drawn);
  f.drawn = now;
}

void EndFrame() {
  WatchedFrames& f = frames();
  const double now = Now();
  // Adds the part after drawing to the part before it. Layout done at 5 ms, drawing at 20 and the
  // frame at 22 give 7 of work and 15 of drawing.
  f.work += now - f.drawn;
  // Set even while nobody watches, so the first watched frame has a true beginning.
  f.begun = now;
  if (!f.isWatching) return;
  ++f.count;
  if (f.work > kFrame) {
    ++f.late;
    LogInfo("A frame of " + Text(f.work) + " in " + f.step);
  }
  if (f.work <= f.longest) return;
  f.longest = f.work;
  f.longestStep = f.step;
}

[[maybe_unused]] const bool watches[] = {AddFrameStep(FrameStep::Layout, EndWork),
                                         AddFrameStep(FrameStep::Draw, EndDrawing),
                                         AddFrameStep(FrameStep::Destruction, EndFrame)};

}  // namespace

void StartFrames::Begin() {
  WatchedFrames& f = frames();
  f.isWatching = true;
  // EndDrawing also measures before the watch begins; those times are dropped here.
  f.longestDrawing = 0;
}
void StartFrames::SetStep(const std::string& name) {
  frames().step = name;
}
void StartFrames::End() {
  WatchedFrames& f = frames();
  // A second End, or one without Begin, logs nothing.
  if (!std::exchange(f.isWatching, false)) return;
  LogInfo("The start took " + std::to_string(f.count) + " frames, " + std::to_string(f.late) +
          " of them over 16 ms; the longest " + Text(f.longest) + " in " + f.longestStep +
          ", the longest drawing " + Text(f.longestDrawing));
}
