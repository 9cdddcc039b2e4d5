/*
 * Measures frame rates by adding each frame's real time to two running counts, one for the whole
 * play and one for the current second. Keep writes the result into the preferences on a pause or
 * at the end of a play, and SendKept takes it out again, clears it and sends the event. The
 * preferences thus carry a log over a restart: Init sends what an earlier run left, and
 * DisableTracker sends at once only if Init has run.
 */
#include "analytics/fps_tracker.h"

#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "game.h"

struct FpsLog {
  std::string context;
  float fps_avg = 0, fps_min = 0;  // the latter of the worst second
  float seconds = 0;
};
DESCRIBE(FpsLog) {
  field("context", &FpsLog::context);
  field("fps_avg", &FpsLog::fps_avg);
  field("fps_min", &FpsLog::fps_min);
  field("seconds", &FpsLog::seconds);
}

namespace {

constexpr const char* kCache = "fps_log_cache";

// Frames, and the time they took.
struct Frames {
  int count = 0;
  double seconds = 0;
  void Add(double step) { ++count, seconds += step; }
  // Rounded to whole frames: 118 frames in 2 seconds give 59. The time must be above zero.
  float PerSecond() const { return std::round(float(count / seconds)); }
};

// What is seen of the present play.
struct Play {
  bool isInitialised = false, isOn = false;
  std::string context;
  Frames all, second;
  float worst = 0;  // 0: no second is over
};
Play& tracked() {
  return PerRun<Play>();
}

void Keep() {
  const Play& play = tracked();
  // Without a counted frame there is no rate to work out, and a log kept earlier stays as it is.
  if (!play.isOn || play.all.count == 0) return;
  const float average = play.all.PerSecond();
  // A play shorter than a second has no worst second, so its average stands in.
  const FpsLog log{play.context, average, play.worst > 0 ? play.worst : average, float(play.all.seconds)};
  preferences().SetText(kCache, WriteJson(log).Dump());
  preferences().Save();
}

void SendKept() {
  FpsLog log;
  const std::string kept = preferences().GetText(kCache);
  if (kept.empty()) return;
  // Cleared before the text is parsed, so that a log that can't be read is dropped and not tried
  // again.
  preferences().SetText(kCache, "");
  if (!ReadJsonText(kept, log)) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("fps_log",
                                                                               {{"context", log.context},
                                                                                {"fps_avg", log.fps_avg},
                                                                                {"fps_min", log.fps_min},
                                                                                {"seconds", log.seconds}});
}

[[maybe_unused]] const bool fpsTrackerRegistered =
    AddFrameStep(FrameStep::Frame,
                 [] {
                   Play& play = tracked();
                   if (!play.isOn) return;
                   play.all.Add(Time().RealDeltaTime());
                   play.second.Add(Time().RealDeltaTime());
                   if (!HasCome(1, play.second.seconds)) return;
                   // Divided by the time that really passed: 51 frames in 1.02 seconds count as
                   // 50, not 51.
                   const float last = play.second.PerSecond();
                   // A plain minimum would stay at the 0 that stands for no second yet.
                   play.worst = play.worst > 0 ? std::min(play.worst, last) : last;
                   play.second = {};
                 }) &&
    AddPauseStep([](bool paused) {
      if (paused) Keep();
    });

}  // namespace

void FPSTracker::Init() {
  if (std::exchange(tracked().isInitialised, true)) return;
  SendKept();
}

void FPSTracker::EnableTracker(const std::string& context) {
  Play& play = tracked();
  // The new value is built before it is assigned, so isInitialised survives while the counts start
  // from zero.
  play = {.isInitialised = play.isInitialised, .isOn = true, .context = context};
}

void FPSTracker::DisableTracker() {
  // Has to come before isOn is cleared, since Keep does nothing for a play that is off.
  Keep();
  tracked().isOn = false;
  if (tracked().isInitialised) SendKept();
}
