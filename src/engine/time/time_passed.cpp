/*
 * Adds the device's sleep since this run's Sleep record was made to the engine's real time, unless
 * a test has pretended a sleep, which then takes its place.
 */
#include "engine/time/time_passed.h"

#include <ctime>
#include <optional>

#include "engine/app/app.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

double SecondsOf(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Of the device, since it was switched on.
double SleptInAll() {
  // The first clock counts suspension and the second does not, so their gap growing from 50 to 80
  // means 30 seconds slept.
  return SecondsOf(CLOCK_BOOTTIME) - SecondsOf(CLOCK_MONOTONIC);
}

struct Sleep {
  double before = SleptInAll();
  std::optional<double> pretended;
};

}  // namespace

double TimePassed() {
  const Sleep& sleep = PerRun<Sleep>();
  return Time().RealTime() + (sleep.pretended ? *sleep.pretended : SleptInAll() - sleep.before);
}

void detail::LetDeviceSleep(double seconds) {
  std::optional<double>& pretended = PerRun<Sleep>().pretended;
  pretended = pretended.value_or(0) + seconds;
}

}  // namespace engine
