// When the notifications of a campaign come.

#include "base/time/time_manager.h"
#include "engine/data/text.h"
#include "engine/time/read_date.h"
#include "liveops/notifications/local_push_remote_config.h"

namespace {

// A campaign without an end stops at 20 times, as its dates alone would never end the loop in
// Recurring. One with an end may have up to 100.
constexpr size_t kUsualTimes = 20, kMostTimes = 100;
constexpr int kDaysAhead = 3660;  // nobody plans for longer

// A date as written, with the offset that it counts in: the device's where it names none.
struct ZoneTime {
  // The ticks are the clock as written, so 18:00 at an offset of 7 hours is the instant 11:00 UTC.
  // Times with different offsets may be compared only by Instant().
  int64_t ticks = 0, offset = 0;
  int64_t Instant() const { return ticks - offset; }
  WrittenDate Written() const { return {ticks, WrittenDate::Zone::Offset, offset}; }
};

ZoneTime OnDevice(LocalTime time) {
  // Local time minus UTC: positive on a device whose clock is ahead of UTC.
  return {time.ticks, time.ticks - Time().ToUtc(time).ticks};
}
std::optional<ZoneTime> Read(const std::string& text) {
  const std::optional<WrittenDate> date = ReadDate(text);
  // Zero ticks count as no date, just like a text that can't be read.
  if (!date || date->ticks == 0) return std::nullopt;
  return date->zone == WrittenDate::Zone::None ? OnDevice({date->ticks})
                                               : ZoneTime{date->ticks, date->offsetTicks};
}

// How many steps lead to the first time that isn't past.
int64_t StepsUntil(const ZoneTime& now, const ZoneTime& start, int64_t step) {
  // Rounds up. With a start at 08:00, a step of 12 hours and 21:00 now, 13 hours have passed,
  // which gives 2 steps and thus 08:00 the next day. A start still ahead needs none.
  const int64_t way = now.Instant() - start.Instant();
  return way <= 0 ? 0 : (way + step - 1) / step;
}

struct Campaign {
  ZoneTime now, start;
  std::optional<ZoneTime> end;
  int64_t gap = 0;  // between two of them
};

// "12h"
int64_t Interval(const std::string& rule) {
  const std::pair<char, int64_t> units[] = {{'s', kTicksPerSecond},
                                            {'m', 60 * kTicksPerSecond},
                                            {'h', 3600 * kTicksPerSecond},
                                            {'d', kTicksPerDay},
                                            {'w', 7 * kTicksPerDay}};
  // An empty rule has neither a last character nor a length to take 1 from.
  if (rule.empty()) return 0;
  const auto count = ParseInt(std::string_view(rule).substr(0, rule.size() - 1));
  const auto unit = std::ranges::find(units, rule.back(), &std::pair<char, int64_t>::first);
  const int64_t longest = kDaysAhead * kTicksPerDay;
  // The limit is divided by the unit rather than the count multiplied, so a huge count can't
  // overflow. Hours may go up to 87840, which is 3660 days. A result of 0 means that the rule is
  // unusable.
  if (!count || unit == std::end(units) || *count <= 0 || *count > longest / unit->second) return 0;
  return *count * unit->second;
}

std::vector<ZoneTime> Recurring(const std::string& rule, const Campaign& campaign) {
  const int64_t interval = Interval(rule);
  if (interval == 0) return {};
  // Only every so many steps lie far enough apart.
  const int64_t step = interval * std::max<int64_t>(1, (campaign.gap + interval - 1) / interval);
  std::vector<ZoneTime> times;
  ZoneTime next = campaign.start;
  // Steps are counted from the start even when it is long past, so the times keep the rhythm of
  // the campaign rather than that of the moment of planning.
  next.ticks += StepsUntil(campaign.now, next, step) * step;
  while (times.size() < (campaign.end ? kMostTimes : kUsualTimes) &&
         (!campaign.end || next.Instant() < campaign.end->Instant())) {
    times.push_back(next);
    next.ticks += step;
  }
  return times;
}

// "1,3,5/4": on these days of the week, for so many weeks.
std::vector<ZoneTime> Weekdays(const std::string& rule, Campaign campaign) {
  // Takes the campaign by value, since its end may be moved forward below.
  std::vector<std::string> parts = Split(rule, '/');
  std::erase(parts, "");
  if (parts.size() < 2) return {};
  const std::vector<std::string> days = Split(parts[0], ',');
  ZoneTime next = campaign.start;
  if (campaign.end) {
    ZoneTime limit = next;
    // The weeks count from the start and can only shorten a campaign that has an end. A number
    // that can't be read counts as 0 weeks.
    limit.ticks += std::clamp<int64_t>(ParseInt(parts[1]).value_or(0), 0, kDaysAhead) * 7 * kTicksPerDay;
    if (limit.Instant() <= campaign.end->Instant()) campaign.end = limit;
  }
  // Whole days are added, so each time keeps the start's time of day.
  next.ticks += StepsUntil(campaign.now, next, kTicksPerDay) * kTicksPerDay;
  std::vector<ZoneTime> times;
  // The limit on days ends the search when no listed day ever matches and the campaign has no end.
  for (int day = 0; day < kDaysAhead && times.size() < (campaign.end ? kMostTimes : kUsualTimes); ++day) {
    if (campaign.end && next.Instant() > campaign.end->Instant()) break;
    const bool isListed =
        std::ranges::find(days, std::to_string(LocalTime{next.ticks}.DayOfWeek())) != days.end();
    // With days 1, 2 and 4 and a gap of two days, 2 is dropped for being too close to 1, and 4 is
    // kept.
    if (isListed && (times.empty() || next.ticks - times.back().ticks >= campaign.gap)) times.push_back(next);
    next.ticks += kTicksPerDay;
  }
  return times;
}

}  // namespace

std::vector<OrvNotificationData> GetFireTimesFromData(const OrvNotificationData& campaign,
                                                      LocalTime gameTime) {
  const ZoneTime now = OnDevice(gameTime);
  const std::optional<ZoneTime> start = Read(campaign.startTimeStr);
  // Without a readable start the campaign counts from now. The gap is given in days, and a
  // negative one becomes 0.
  const Campaign times{now, start.value_or(now), Read(campaign.endTimeStr),
                       std::clamp<int64_t>(campaign.limitPerNDays, 0, kDaysAhead) * kTicksPerDay};
  std::vector<ZoneTime> planned;
  if (campaign.type == EnumName(OrvNotificationData::Type::one_time)) {
    const std::optional<ZoneTime> once = Read(campaign.fireTimeStr);
    // A fire time that is written but unreadable falls back to the start. An empty one plans
    // nothing, and neither does an unreadable one without a start.
    if (once || (!campaign.fireTimeStr.empty() && start)) planned = {once ? *once : *start};
  } else if (campaign.type == EnumName(OrvNotificationData::Type::recurring)) {
    planned = Recurring(campaign.fireTimeStr, times);
  } else {
    // Every type other than the two above is read as a rule of weekdays.
    planned = Weekdays(campaign.fireTimeStr, times);
  }
  std::vector<OrvNotificationData> notifications;
  notifications.reserve(planned.size());
  for (ZoneTime& time : planned) {
    if (!campaign.isRecipientTimeZone) time.ticks += time.offset - now.offset;
    // Each time becomes a copy of the campaign with a number of its own, and every call uses up as
    // many numbers as it plans times.
    notifications.emplace_back(LocalPushRemoteConfig::GetCloneNotificationId(), time.Written(), campaign);
  }
  return notifications;
}
