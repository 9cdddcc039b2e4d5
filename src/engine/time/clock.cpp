#include "engine/time/clock.h"

#include <chrono>
#include <ctime>

namespace engine {

Clock::Clock(Source source) : source_(std::move(source)), start_(source_.seconds()) {}

Clock::Source Clock::SystemSource() {
  return {
      [] {
        using std::chrono::steady_clock;
        return std::chrono::duration<double>(steady_clock::now().time_since_epoch()).count();
      },
      [] {
        using Ticks = std::chrono::duration<int64_t, std::ratio<1, kTicksPerSecond>>;
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return UtcTime{kUnixEpochTicks + std::chrono::duration_cast<Ticks>(now).count()};
      },
      [](UtcTime time) {
        const time_t seconds = UnixSeconds(time);
        tm local{};
        return localtime_r(&seconds, &local) ? local.tm_gmtoff * kTicksPerSecond : 0;
      },
  };
}

double Clock::RealTime() const {
  return source_.seconds() - start_;
}

void Clock::SetScale(float scale) {
  scale_ = std::max(scale, 0.0f);
}

void Clock::BeginFrame() {
  const double now = RealTime();
  const double step = std::max(now - frameReal_, 0.0);
  frameReal_ = now;
  ++frame_;
  game_ += step * scale_;
  realDelta_ = float(step);
  delta_ = frameDelta_ = float(step * scale_);
  Smooth(step);
}

// Each frame pays its usual length and a share of what is owed beyond that. After a hitch that is half, so
// that it is made up for within a few frames. Jitter is paid off slowly, and no step differs much from the
// one before.
void Clock::Smooth(double step) {
  constexpr double kJitter = 0.9;       // of a frame's length: what is owed beyond that comes from a hitch
  constexpr double kMostChange = 0.02;  // from one step to the next
  // A hitch hardly counts for what is usual.
  usualStep_ = usualStep_ == 0 ? step : usualStep_ + 0.05 * (std::min(step, 1.5 * usualStep_) - usualStep_);
  smoothDebt_ += step * scale_;
  if (scale_ == 0) {
    smoothDelta_ = 0;  // a game that stands still doesn't catch up either
    return;
  }
  const double usual = usualStep_ * scale_;
  const double excess = smoothDebt_ - usual;
  double paid;
  if (std::abs(excess) > kJitter * usual) {
    paid = std::max(usual + 0.5 * excess, 0.0);
  } else {
    paid = usual + 0.12 * excess;
    const double before = smoothDelta_;
    if (std::abs(before - usual) < 0.2 * usual)
      paid = std::clamp(paid, before * (1 - kMostChange), before * (1 + kMostChange));
  }
  smoothDelta_ = float(paid);
  smoothDebt_ -= smoothDelta_;
}

void Clock::SkipPause() {
  frameReal_ = RealTime();
}

void Clock::EnterFixedStep(bool inside) {
  delta_ = inside ? kFixedStep : frameDelta_;
}

UtcTime Clock::UtcNow() const {
  return source_.utc();
}

LocalTime Clock::LocalNow() const {
  return ToLocal(UtcNow());
}

LocalTime Clock::ToLocal(UtcTime time) const {
  return {time.ticks + source_.zoneOffsetTicks(time)};
}

UtcTime Clock::ToUtc(LocalTime time) const {
  // The offset is known for universal moments only; the second look is right beside a clock change.
  const UtcTime near{time.ticks - source_.zoneOffsetTicks({time.ticks})};
  return {time.ticks - source_.zoneOffsetTicks(near)};
}

}  // namespace engine
