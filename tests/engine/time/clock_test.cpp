/*
 * Drives a clock by hand, so that its sums can be checked without waiting. A fake source supplies
 * the seconds, a fixed UTC moment and a zone offset that changes once. The tests add to the
 * seconds, begin a frame and then compare deltas and totals.
 */
#include "engine/time/clock.h"

#include "engine/data/random.h"

using namespace engine;

namespace {

struct FakeTime {
  double seconds = 1000;
  // The first lambda holds this, so a FakeTime must not be copied or moved. The offset goes from
  // one hour to two at 1:00 UTC.
  Clock clock{{[this] { return seconds; }, [] { return UtcTime::Of(2026, 3, 29, 0, 30); },
               [](UtcTime t) { return (t < UtcTime::Of(2026, 3, 29, 1) ? 1 : 2) * 3600 * kTicksPerSecond; }}};
  void Frame(double length) {
    seconds += length;
    clock.BeginFrame();
  }
};

}  // namespace

TEST(Clock, SmoothedStepsMakeUpForEveryHitch) {
  FakeTime time;
  Random random(7);
  const double frame = 1 / 60.0;
  double smoothed = 0;
  double jitter = 0, smoothedJitter = 0;
  int sinceHitch = 100;
  while (time.clock.RealTime() < 180) {
    const bool hitch = random.Chance(0.01);
    time.Frame(hitch ? 0.3 : frame * random.Range(0.7f, 1.3f));
    const float step = time.clock.SmoothDeltaTime();
    smoothed += step;
    sinceHitch = hitch ? 0 : sinceHitch + 1;
    const double behind = time.clock.RealTime() - smoothed;
    ASSERT_GT(behind, -frame);
    ASSERT_LT(step, 0.25);
    // A hitch of 0.3 s is paid back over several steps, so the smoothed sum may lag by nearly that
    // much at first, but by less than one frame once more than eight frames have passed.
    ASSERT_LT(behind, sinceHitch > 8 ? frame : 0.3) << "at " << time.clock.RealTime();
    if (sinceHitch > 8) {
      jitter += std::abs(time.clock.RealDeltaTime() - frame);
      smoothedJitter += std::abs(step - frame);
    }
  }
  EXPECT_LT(smoothedJitter, jitter / 2);
}

TEST(Clock, AStoppedGameStandsStillAndAPauseLeavesNoTrace) {
  FakeTime time;
  time.Frame(0.3);
  time.clock.SetScale(0);
  time.Frame(0.5);
  EXPECT_EQ(time.clock.DeltaTime(), 0);
  EXPECT_EQ(time.clock.SmoothDeltaTime(), 0);
  EXPECT_FLOAT_EQ(time.clock.RealDeltaTime(), 0.5f);
  time.clock.SetScale(2);
  time.seconds += 3600;
  time.clock.SkipPause();
  time.Frame(0.1);
  // 0.3 s at scale 1, nothing at scale 0, then 0.1 s at scale 2. The skipped hour is missing here,
  // while RealTime keeps it: 0.3 + 0.5 + 3600 + 0.1.
  EXPECT_NEAR(time.clock.GameTime(), 0.3 + 0.2, 1e-9);
  EXPECT_FLOAT_EQ(time.clock.RealDeltaTime(), 0.1f);
  EXPECT_DOUBLE_EQ(time.clock.RealTime(), 3600.9);
  time.clock.EnterFixedStep(true);
  EXPECT_EQ(time.clock.DeltaTime(), Clock::kFixedStep);
  time.clock.EnterFixedStep(false);
  EXPECT_FLOAT_EQ(time.clock.DeltaTime(), 0.2f);
}

TEST(Clock, KnowsTheZoneOnBothSidesOfAClockChange) {
  FakeTime time;
  EXPECT_EQ(time.clock.LocalNow(), LocalTime::Of(2026, 3, 29, 1, 30));
  // 0:59 UTC is 1:59 local and 1:00 UTC is 3:00 local, so the way back has to find the offset from
  // the local time.
  for (const UtcTime utc :
       {UtcTime::Of(2026, 3, 29, 0, 59), UtcTime::Of(2026, 3, 29, 1), UtcTime::Of(2026, 7, 1)}) {
    EXPECT_EQ(time.clock.ToUtc(time.clock.ToLocal(utc)), utc);
  }
}
