/*
 * Checks the game's clock, the sources it can be set from, the arithmetic on days and the
 * countdown label. The clock takes a starting time and then goes by the time that passes in the
 * app, so a changed device date does not move it unless the developer switch is on. The tests
 * drive it with run, hitch and setDate, and write the source addresses before they first ask for
 * TimeManager.
 */
#include "base/time/time_manager.h"
#include "base/time/ui_timer.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"
#include "session/global_service.h"
#include "session/time_helper.h"

namespace {

void Settings(const TestApp& app, const std::string& text) {
  WriteFile(app.dataFolder() + "/settings.json", text);
}

TEST(GameTime, GoesOnWhateverTheDeviceSaysAndTellsEachNewDay) {
  TestApp app({.date = UtcTime::Of(2026, 1, 15, 23, 59)});
  const auto clock = TimeManager::Instance();
  std::vector<LocalTime> days;
  clock->OnNewDay.Add([&](LocalTime now) { days.push_back(now.Date()); });
  // The day ends one millisecond before the next midnight.
  EXPECT_EQ(clock->GetEndOfDay().ticks, LocalTime::Of(2026, 1, 16).ticks - kTicksPerMillisecond);
  app.run(30);
  app.setDate(UtcTime::Of(2026, 3, 1));
  app.run(10);
  // By now 40 seconds have passed since 23:59. The device's jump to March neither moves the clock
  // nor counts as a new day.
  EXPECT_TRUE(days.empty());
  EXPECT_NEAR(clock->GameTime().SecondsSince(LocalTime::Of(2026, 1, 15, 23, 59)), 40, 0.1);
  // 30 + 10 + 30 seconds lead to 00:00:10, past midnight. The hitch of ten minutes stays within
  // the same day, so the day is told once.
  app.run(30);
  app.hitch(600);
  app.run(1);
  EXPECT_EQ(days, std::vector{LocalTime::Of(2026, 1, 16)});
}

TEST(GameTime, ComesFromTheInternetByOneSourceOrTheOther) {
  TestApp app({.date = UtcTime::Of(2026, 1, 20), .zoneMinutes = 60});
  HttpPeer peer;
  Settings(app, R"({"timeServiceUrl": ")" + peer.Url("/json") + R"(", "timePageUrl": ")" + peer.Url("/page") +
                    "\"}");
  // The date in it is readable; it is the long tail of spaces that makes this answer fail.
  peer.Answers("/json", {.body = R"({"datetime": "2030-01-01T00:00:00Z"})" + std::string(30'000, ' ')});
  peer.Answers("/page",
               {.body = R"(<input id="serverTimeStamp" value="1768471200000.5">)"});  // 15 January, 10:00
  const auto clock = TimeManager::Instance();
  int days = 0;
  clock->OnNewDay.Add([&](LocalTime) { ++days; });
  app.run(59);
  // The first source has failed and the clock still shows the device's date. The other source is
  // asked about a minute after the start.
  EXPECT_EQ(clock->GameTime().Date(), LocalTime::Of(2026, 1, 20));
  EXPECT_EQ(app.logged("TimeManager request error: "), 1);
  app.run(2);
  // 10:00 UTC is 11:00 in a zone 60 minutes ahead, and one second has gone by since.
  EXPECT_NEAR(clock->GameTime().SecondsSince(LocalTime::Of(2026, 1, 15, 11)), 1, 0.2);
  EXPECT_NEAR(clock->UtcGameTime().SecondsSince(UtcTime::Of(2026, 1, 15, 10)), 1, 0.2);
  // From 11:00, 13 hours reach midnight. Going back from the 20th to the 15th was not told as a
  // new day.
  app.hitch(13 * 3600);
  app.step(2);
  EXPECT_EQ(days, 1);  // the first midnight after the clock was put right
}

TEST(GameTime, IsReadFromTheSourcesAnswers) {
  TestApp app({.zoneMinutes = 120});
  // The zone is two hours ahead, so 02:04:05+01:00, 01:04:05Z and the page's milliseconds all mean
  // 03:04:05 here. No frame runs in this test, so now can be compared exactly.
  const LocalTime now = Time().LocalNow(), then = LocalTime::Of(2026, 1, 2, 3, 4, 5);
  const WorldTimeAPI service;
  const WorldTimeServer page;
  struct {
    const GetTimeAPI& source;
    const char* answer;
    LocalTime time;
    int errors;
  } const cases[] = {
      {service, R"({"datetime": "2026-01-02T02:04:05+01:00"})", then, 0},
      {service, R"({"datetime": "2026-01-02T01:04:05Z"})", then, 0},
      {service, R"({"abbreviation": "CET"})", now, 0},
      {service, " ", now, 0},
      {service, "<html>", now, 1},
      {service, R"({"datetime": "soon"})", now, 1},
      {page, R"(<input id="serverTimeStamp" value="1767315845000">)", then, 0},
      {page, R"(<input id="serverTimeStamp" value="soon">)", now, 0},
      {page, "", now, 0},
  };
  // An answer without a usable time falls back to the present. The service logs an error for text
  // it cannot read, but not for a blank answer or a missing datetime; the page's failures here log
  // nothing.
  for (const auto& [source, answer, time, errors] : cases) {
    const size_t before = app.problems().size();
    EXPECT_EQ(source.HandleResponse(answer), time) << answer;
    EXPECT_EQ(app.problems().size() - before, errors) << answer;
  }
  service.HandleResponse(std::string(100'000, 'x'));
  // The error quotes a huge answer only in part.
  EXPECT_LT(app.problems().back().size(), 500u);
}

TEST(GameTime, IsTheDevicesForDevelopersWhoSaySo) {
  TestApp app;
  // The switch is kept across the restart, and the clock is asked for only afterwards.
  TimeManager::SetIsCheat_ForceUseSystemTime(true);
  app.restart();
  EXPECT_TRUE(TimeManager::IsCheat_ForceUseSystemTime());
  const auto clock = TimeManager::Instance();
  app.run(1);
  app.setDate(UtcTime::Of(2030, 6, 1));
  app.run(61);
  // Here the clock follows the device's new date.
  EXPECT_EQ(clock->GameTime().Date(), LocalTime::Of(2030, 6, 1));
}

TEST(TimeHelper, ReckonsWithDays) {
  TestApp app;
  // The calendar date decides, not the hours between: two minutes across midnight make a next day,
  // almost 24 hours within one day do not. A step backwards never does.
  struct {
    LocalTime prev, next;
    bool isNext;
  } const days[] = {
      {LocalTime::Of(2026, 1, 31, 23, 59), LocalTime::Of(2026, 2, 1, 0, 1), true},
      {LocalTime::Of(2025, 12, 31, 23), LocalTime::Of(2026, 1, 1), true},
      {LocalTime::Of(2026, 1, 31, 0, 1), LocalTime::Of(2026, 1, 31, 23, 59), false},
      {LocalTime::Of(2026, 2, 1), LocalTime::Of(2026, 1, 31), false},
  };
  for (const auto& [prev, next, isNext] : days) EXPECT_EQ(TimeHelper::IsNextDay(prev, next), isNext);

  const LocalTime none = LocalTime::Of(1970, 1, 1);
  // Pieces after the third are ignored. Impossible dates, missing pieces, letters and a year too
  // large for the number type give the first day of 1970.
  const std::pair<const char*, LocalTime> texts[] = {{"2024-2-29", LocalTime::Of(2024, 2, 29)},
                                                     {"2024-02-29-7", LocalTime::Of(2024, 2, 29)},
                                                     {"2024-13-01", none},
                                                     {"2023-02-29", none},
                                                     {"2024-02", none},
                                                     {"2024-x-01", none},
                                                     {"99999999999-1-1", none}};
  for (const auto& [text, date] : texts) EXPECT_EQ(TimeHelper::ConvertStringToDate(text, '-'), date) << text;

  const LocalTime now = Time().LocalNow();
  // Two and a half days count as two, since only whole days are reckoned.
  EXPECT_EQ(TimeHelper::GetDifferenceDayBetweenTimestampsWithNow(now.AddDays(-2.5).ticks), 2);
  EXPECT_EQ(TimeHelper::GetDifferenceDayBetweenTimestampsWithNow("soon"), 0);
  // The length is given in minutes: 5 * 60 = 300 seconds. The server variant below takes hours: 2
  // * 3600 = 7200.
  EXPECT_EQ(TimeHelper::GetTimeSpanCountDownLocal(now.ticks, 5), 300);
  EXPECT_EQ(TimeHelper::GetDifferenceTimeSpanBetweenTimestampsWithNow(now.AddSeconds(90).ticks), 90);
  EXPECT_EQ(TimeHelper::GetTimeSpanUTCInServer(Time().UtcNow().ticks, 2), 7200);
  // The 1 stands for Monday. The 15th is a Thursday, so the week began on the 12th, and the time
  // of day is dropped.
  EXPECT_EQ(Norq::Gdk::Extension::DateTimeExtensions::StartOfWeek(LocalTime::Of(2026, 1, 15, 9), 1),
            LocalTime::Of(2026, 1, 12));
}

TEST(UITimer, CountsWholeSecondsAndCompletesOnce) {
  TestApp app;
  UITimer& timer = SceneObject::Make("Timer").Add<UITimer>();
  // Set before Init, which writes the first text at once.
  timer.countText = SceneObject::Make("Text").Add<Label>();
  int completed = 0;
  timer.OnComplete.Add([&] { ++completed; });
  timer.Init(2.2f, true);
  // Seconds are rounded up: 2.2 shows as 3, and so does 2.05 after the first run; 1.95 then shows
  // as 2.
  EXPECT_EQ(timer.countText->Text(), "3s");
  app.run(0.15);
  EXPECT_EQ(timer.countText->Text(), "3s");
  app.run(0.1);
  EXPECT_EQ(timer.countText->Text(), "2s");
  EXPECT_EQ(completed, 0);
  app.run(3);
  EXPECT_EQ(timer.countText->Text(), "0s");
  // The run goes on for about a second beyond the end without completing again.
  EXPECT_EQ(completed, 1);
}

}  // namespace
