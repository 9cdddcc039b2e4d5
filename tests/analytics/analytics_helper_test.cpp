/*
 * Logs events through AnalyticsHelper and reads back what became of them: in the local sink that
 * stands for the services, in the database, in the log and in the events file. Each test has a
 * TestApp of its own, and restarting it shows which counts outlive the process. What is sent may
 * need a frame or more to arrive, so tests step the app before they look where that matters.
 * Settings from the environment are put in place before a restart and removed again, so that they
 * don't reach other tests.
 */
#include "analytics/analytics_helper.h"

#include "analytics/analytics_questions.h"
#include "analytics/apps_flyer_callback.h"
#include "analytics/dispatch.h"
#include "analytics/sent_events.h"
#include "config/abtest/json_expression_evaluator.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "playerdata/database/sqlite_service.h"

using namespace engine;
using namespace Orvane::Utils;

namespace {

class AnalyticsTest : public testing::Test {
 protected:
  // What an event carried, the ids aside.
  static Params Own(const std::string& event) {
    // A copy, so that the record in the sink keeps its ids and can be looked at again.
    Params params = localSink().last(event).params;
    std::erase_if(params, [](const Param& param) { return param.name.starts_with("orv_"); });
    return params;
  }
  TestApp app;
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
};

}  // namespace

TEST_F(AnalyticsTest, CountsGoOnAfterARestart) {
  for (int n = 1; n <= 3; ++n) {
    analytics.LogNormal("x");
    EXPECT_EQ(Own("x"), (Params{{"accumulated_count", n}}));
  }
  app.restart();
  analytics.LogNormal("x");
  EXPECT_EQ(Own("x"), (Params{{"accumulated_count", 4}}));
  // After four events the answer is 5, one more than the last count sent, whereas a name that was
  // never logged gives 0.
  EXPECT_EQ(analytics.GetAccumulatedCount("x", 0), 5);
  EXPECT_EQ(analytics.GetAccumulatedCount("y", 0), 0);
}

TEST_F(AnalyticsTest, ARepeatedNameEndsThePairs) {
  // The pair without a name and the one without a value are left out, but an empty text is a value
  // and stays. The second "b" ends the list: "c" before it is sent, "d" after it is not, and the
  // log tells of it once.
  analytics.LogNormalAnalyticMultipleKeyValue("pairs",
                                              {{"", 1}, {"a", {}}, {"b", ""}, {"c", 2}, {"b", 3}, {"d", 4}});
  const Params sent = localSink().last("pairs").params;
  EXPECT_EQ(Own("pairs"), (Params{{"b", ""}, {"c", 2}}));
  // The ids follow the event's own two parameters, so the first of them is at index 2.
  EXPECT_EQ(sent[2].name, "orv_device_id");
  EXPECT_EQ(app.logged("Something wrong while parsing parameter: "), 1);
}

TEST_F(AnalyticsTest, EachServiceGetsWhatItIsSwitchedOnFor) {
  std::vector<std::string> heard;
  // The outlet notes how many events the analytics service has at that moment. "after 1" for the
  // first event shows that the service is served before the outlets.
  analyticsDispatch().outlets.Add([&](const std::string& name, const Params&, int64_t) {
    heard.push_back(name + " after " + std::to_string(SentEvents().size()));
  });
  analytics.LogNormalAnalytic("EventBox_Claim", "box", 3);
  analytics.LogNormalAnalytic("song_click");
  EXPECT_EQ(SentEvents(), (std::vector<std::string>{"EventBox_Claim", "song_click"}));
  EXPECT_EQ(SentEvents("attribution"), (std::vector<std::string>{"EventBox_Claim"}));
  // The number 3 reaches the attribution service as the text "3".
  EXPECT_EQ(localSink().records({.sink = "attribution"})[0].params[0], (Param{"box", "3"}));

  ConfigManager::Instance()->configs->ENABLE_APPFLYER = false;
  // With the switch off, neither this event nor the next adds to the one that attribution already
  // has, though this one still goes to analytics as its third.
  analytics.LogNormalAnalytic("EventBox_Claim");
  analytics.LogAFAnalyticNotDic("Battle_Mode_Finish");
  EXPECT_EQ(SentEvents("attribution").size(), 1u);
  // Outlets don't depend on this switch: "unheard" reaches them while the count of the service
  // stays at 3.
  ConfigManager::Instance()->configs->ENABLE_LOG_ANALYTICS = false;
  analytics.LogNormalAnalytic("unheard");
  EXPECT_EQ(heard, (std::vector<std::string>{"EventBox_Claim after 1", "song_click after 2",
                                             "EventBox_Claim after 3", "unheard after 3"}));
}

TEST_F(AnalyticsTest, OnlyTheNumberedOnesAreEvents) {
  // Twelve calls count up to 12, and just the ninth and the twelfth send something, with the
  // number in the name.
  for (int i = 0; i < 12; ++i) analytics.LogEventWithNumber("revives", "count", {{9, 12}});
  EXPECT_EQ(SentEvents(), (std::vector<std::string>{"revives_9", "revives_12"}));
}

TEST_F(AnalyticsTest, EarlyEventsWaitForTheService) {
  localSink().setReady(false);
  // The queue holds 500 events and drops the oldest: of 0 to 599 the first 100 go, so events[0] is
  // "100". The log sums the loss up in one line.
  for (int i = 0; i < 600; ++i) analytics.LogNormalAnalytic(std::to_string(i));
  EXPECT_TRUE(SentEvents().empty());
  // A frame passes while the service isn't ready yet; it must not cost any waiting events.
  app.step();
  localSink().setReady(true);
  app.step();
  const std::vector<std::string> events = SentEvents();
  ASSERT_EQ(events.size(), 500u);
  for (int i = 0; i < 500; ++i) EXPECT_EQ(events[i], std::to_string(i + 100));
  EXPECT_EQ(app.logged("100 events came too early"), 1);
}

TEST_F(AnalyticsTest, AnotherThreadMayReport) {
  RunInBackground([this] { analytics.LogNormal("from afar"); });
  // The frames give the background work time to run and its event time to reach the sink.
  app.step(3);
  EXPECT_EQ(Own("from afar"), (Params{{"accumulated_count", 1}}));
}

TEST_F(AnalyticsTest, TheTenthAdTellsWhatTenEarned) {
  // Ten impressions of 0.01 make the 0.1 that is reported. The eleventh raises the saved count to
  // 11 but sends no second report.
  for (int i = 1; i <= 11; ++i) {
    analytics.LogNormalAnalyticMultipleKeyValue("ad_impression",
                                                {{"ad_unit_name", "Rewarded_1"}, {"value", 0.01}});
    analytics.Check10AdsCondition();
  }
  app.step(2);
  EXPECT_EQ(localSink().records({.name = "ads_showed_10"}).size(), 1u);
  EXPECT_EQ(Own("ads_showed_10"), (Params{{"value", 0.1}}));
  EXPECT_EQ(preferences().GetInt("pref_fs_rw_event_count_cache"), 11);
}

TEST_F(AnalyticsTest, NoNameHarmsTheDatabaseAndNoSecretIsKept) {
  setenv("BRASSWICK_tapStreamSDKSecret", "lighthouse-key", 1);
  app.restart();
  unsetenv("BRASSWICK_tapStreamSDKSecret");
  // Pasted into a statement, this name would end the text and drop the table. That song_start can
  // still be counted and the name comes back whole shows that it was handled as plain text.
  const std::string name = "x'); drop table song_start;--";
  analytics.Initialize();
  analytics.InitializeTapStream();
  analytics.LogNormalAnalytic("song_start");
  analytics.LogNormalAnalytic(name, "info", "no answer from https://songs.example/list?key=lighthouse-key");
  app.step();

  std::string found;
  const auto take = [&](const SQLiteResult& result) { found += result.rows.at(0).at(0) + ";"; };
  SQLiteService().ExecuteQuery("select count(*) from song_start", take);
  // An event that has no table of its own is kept by name in OtherEvents.
  SQLiteService().ExecuteQuery("select name from OtherEvents", take);
  EXPECT_EQ(found, "1;" + name + ";");

  // A missing file becomes an empty text, which fails the first check below; without that one, the
  // search for the key would pass on nothing. The address has to end at "list", its query cut off.
  const std::string file = ReadFile(app.dataFolder() + "/analytics/events.jsonl").value_or("");
  EXPECT_NE(file.find("no answer from https://songs.example/list\""), file.npos);
  EXPECT_EQ(file.find("lighthouse-key"), file.npos);
  EXPECT_EQ(app.logged("lighthouse-key"), 0);
  EXPECT_EQ(localSink().records({.kind = "start", .sink = "installs"}).size(), 1u);
}

TEST_F(AnalyticsTest, ConditionsReadTheCounts) {
  using dovik::JsonExpression::JsonExpressionEvaluator;
  // The condition holds from the tenth event on: nine are too few, and reaching the bound is
  // enough.
  const std::string_view tenStarts = R"({"$ge": {"song_start": 10}})";
  for (int i = 0; i < 9; ++i) analytics.LogNormal("song_start");
  EXPECT_FALSE(JsonExpressionEvaluator::IsMatch(tenStarts));
  analytics.LogNormal("song_start");
  EXPECT_TRUE(JsonExpressionEvaluator::IsMatch(tenStarts));
}

TEST_F(AnalyticsTest, ALinkBecomesAnAction) {
  setenv("BRASSWICK_deeplink", "tovimel4://main?type=PlaySongAndUnlock&songID=a%20b", 1);
  app.restart();
  std::vector<std::string> actions;
  // Set after the restart and before Initialize, so that the link from the environment finds
  // someone to follow it.
  AskedByAnalytics().followDeepLink.Anew() = [&](const std::string& action) { actions.push_back(action); };
  analytics.Initialize();
  app.step(2);
  unsetenv("BRASSWICK_deeplink");
  // Dots in a path become slashes, a quote in an id is escaped in the JSON, and OpenUrl yields no
  // action: four links, three actions.
  AppsFlyerCallback::ProcessDeepLink({{"type", "Navigate"}, {"path", "DISCOVERY.ALBUM.46"}});
  AppsFlyerCallback::ProcessDeepLink({{"type", "PlaySong"}, {"songID", "1\"2"}});
  AppsFlyerCallback::ProcessDeepLink({{"type", "OpenUrl"}, {"url", "https://example.org"}});
  EXPECT_EQ(actions, (std::vector<std::string>{R"({"type":"PlaySongAndUnlock","param":{"songID":"a b"}})",
                                               R"({"type":"Navigate","param":{"path":"DISCOVERY/ALBUM/46"}})",
                                               R"({"type":"PlaySong","param":{"songID":"1\"2"}})"}));
}

TEST_F(AnalyticsTest, AFullFileMakesWayForANewOne) {
  const std::string folder = app.dataFolder() + "/analytics/";
  // Each record is a little over 1 MiB, so at most four fit below the limit of 5 MiB. Twelve
  // records therefore need at least two changes of file, and the second must replace the old file
  // instead of adding a third.
  for (int i = 0; i < 12; ++i) {
    analytics.LogNormalAnalytic("long", "text", std::string(1 << 20, 'x'));
    app.step();
    EXPECT_LE(FileSize(folder + "events.jsonl").value_or(0), 5 << 20);
  }
  EXPECT_EQ(ListFolder(folder), (std::vector<std::string>{"events.jsonl", "events.old.jsonl"}));
}
