/*
 * Runs plays on a simulated clock and checks what the frame rate tracker and the action log
 * report. Both can report late: what is saved before the app goes away is sent by Init after the
 * next start.
 */
#include "analytics/fps_tracker.h"
#include "analytics/log_action_service.h"
#include "engine/app/test_app.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"

using Orvane::Utils::Param;
using Orvane::Utils::Params;

TEST(FPSTracker, TellsHowEvenAPlayWas) {
  TestApp app;
  FPSTracker::Init();
  FPSTracker::EnableTracker("Action Phase");
  app.run(10);
  FPSTracker::DisableTracker();
  app.run(1);
  // The tracker is already off, so this must not send a second report.
  FPSTracker::DisableTracker();
  ASSERT_EQ(localSink().records({.name = "fps_log"}).size(), 1u);
  const Params params = localSink().last("fps_log").params;
  EXPECT_EQ(params[0], (Param{"context", "Action Phase"}));
  EXPECT_EQ(params[1], (Param{"fps_avg", 60.0}));
  EXPECT_EQ(params[2], (Param{"fps_min", 60.0}));
}

TEST(FPSTracker, TellsAtTheNextStartOfAPlayThatWasKilled) {
  TestApp app;
  FPSTracker::Init();
  FPSTracker::EnableTracker("Action Phase");
  app.run(3);
  // Pausing is the last chance to save before the app is killed. It sends nothing yet; Init after
  // the restart does.
  SetPaused(true);
  EXPECT_TRUE(localSink().records({.name = "fps_log"}).empty());
  app.restart();
  FPSTracker::Init();
  EXPECT_EQ(localSink().records({.name = "fps_log"}).size(), 1u);
}

TEST(LogActionService, ReportsAtEachStartWhatThePlayerDid) {
  TestApp app;
  PlayerDataService& player = *PlayerDataService::Instance();
  player.AddCoin(50);  // nothing counts before the start
  LogActionService::Instance()->Init();
  EXPECT_TRUE(LogActionService::Instance()->logAction->counts.empty());
  // Gains and losses are summed apart: 50 and 5 make 55 earned, and -20 makes 20 spent. Had the
  // coins before Init counted, it would be 105.
  for (const int coins : {50, -20, 5}) player.AddCoin(coins);
  LogActionService::Instance()->logRubyReceive(3, RubyReceiveType::From_Quest);
  app.restart();
  LogActionService::Instance()->Init();
  const Params params = localSink().last("action_log").params;
  EXPECT_EQ(params[0], (Param{"coins_earned", 55}));
  EXPECT_EQ(params[1], (Param{"coins_spent", 20}));
  EXPECT_EQ(params[2], (Param{"ruby_received_3", 3}));
}
