/*
 * Measures three uses of configuration: a remote answer of about 500 KB applied while the app
 * runs, a table of 10,000 tab-separated rows with two indexes, and one feature flag. The table and
 * the flag rely on the benchmark's own time. The remote case takes its times by hand with
 * Milliseconds, as its loop also holds the start of the app and the sleeps between frames.
 */
#include <chrono>
#include <thread>

#include "../allocations.h"
#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/framework/feature.h"
#include "config/framework/feature_configs.h"
#include "config/framework/feature_remote_config.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/tables/data_table.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"

namespace {

// What a source with many experiments sends: 500 KB.
std::string LargeAnswer() {
  // 500 entries of 900 letters make 450,000 bytes; the names around them and the escaped quotes
  // bring the rest.
  const std::string option(900, 'x');
  Json tests = Json::Array();
  for (int i = 0; i < 500; ++i) {
    tests.Add(Json::Object({{"abName", "AB_KVB"}, {"state", "STOP"}, {"listData", Json::Array({option})}}));
  }
  const Json lists = Json::Array({Json::Object({{"dataVersion", 2}, {"data", std::move(tests)}})});
  // The list goes in as text within the JSON, so it has to be parsed a second time. The 12 is what
  // LargeRemoteDocument looks for to know that the answer was applied.
  return Json::Object({{"listAllAbtest_2019Jan2", lists.Dump()}, {"maxContinuePerGame", "12"}}).Dump();
}

double Milliseconds(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

struct BenchRow {
  int id = 0;
  std::string name, artist;
  float speed = 0;
  bool isOpen = false;
};
class Rows : public GConfigDataTable<BenchRow> {
 public:
  Rows() : GConfigDataTable("Rows") {}
  void OnDataLoaded() override {
    // Ids are unique, while 500 artists share the 10,000 rows, so the second index has 20 rows for
    // each key.
    RebuildIndexField<int>("id");
    RebuildIndexField<std::string>("artist");
  }
};

}  // namespace

DESCRIBE(BenchRow) {
  // The same names head the columns in TableOfTenThousandRows and name the indexes in Rows, so
  // keep them in step.
  field("id", &BenchRow::id);
  field("name", &BenchRow::name);
  field("artist", &BenchRow::artist);
  field("speed", &BenchRow::speed);
  field("isOpen", &BenchRow::isOpen);
}

// The work of the main thread: at the start, and in the longest frame while a large answer is applied.
static void LargeRemoteDocument(benchmark::State& state) {
  const std::string answer = LargeAnswer();
  double atStart = 0, longestFrame = 0;
  const LogHook shown = SetLogHook([](const LogLine&) {});
  for (auto _ : state) {
    App app({.dataFolder = "/tmp/bench-remote", .headless = true});
    remoteSource().play.text = answer;
    preferences().SetText(GameConst::LAST_GAME_VERSION, "9999");
    FireBaseConfigManager& manager = *FireBaseConfigManager::Instance();
    atStart = Milliseconds([&] { manager.InitDefaultData(); });
    manager.InitializeFirebase();
    // Starts anew in each round, so the counter tells the longest frame of the last round, not of
    // the whole run.
    longestFrame = 0;
    while (!manager.fetchCompleteOK) {
      // Only the step is measured; the sleep after it gives the fetch some time without counting
      // as a frame. The loop ends when fetchCompleteOK is set.
      longestFrame = std::max(longestFrame, Milliseconds([&] { app.Step(); }));
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (ConfigManager::Instance()->configsFrb->maxContinuePerGame != 12)
      state.SkipWithError("it isn't applied");
  }
  SetLogHook(shown);
  state.counters["ms at start"] = atStart;
  state.counters["ms of a frame"] = longestFrame;
}
BENCHMARK(LargeRemoteDocument)->Unit(benchmark::kMillisecond);

static void TableOfTenThousandRows(benchmark::State& state) {
  std::string text = "id\tname\tartist\tspeed\tisOpen\n";
  for (int i = 0; i < 10'000; ++i) {
    text +=
        std::to_string(i) + "\tA song of the evening\tartist " + std::to_string(i % 500) + "\t1.5\ttrue\n";
  }
  TestApp app;
  const Allocations allocations(state);
  for (auto _ : state) {
    // A new table in each round, so that the rows of the one before don't pile up.
    Rows rows;
    if (!rows.AppendConfigFromData(text)) state.SkipWithError("it doesn't load");
  }
}
BENCHMARK(TableOfTenThousandRows)->Unit(benchmark::kMillisecond);

static void FeatureFlagRead(benchmark::State& state) {
  using namespace Norq;
  TestApp app;
  Gdk::FeatureFlag::FeatureRemoteConfig::Instance()->Replace(
      {{"feature_gift", R"({"is_enabled": true, "config": {"afterNumFreeSong": 3}})"}});
  // Made once before the loop, so that just the two reads are timed.
  const Gdk::FeatureFlag::Feature<GameConfig::SongPackRewardConfig> flag("feature_gift");
  const Allocations allocations(state);
  for (auto _ : state) {
    benchmark::DoNotOptimize(flag.IsEnabled());
    benchmark::DoNotOptimize(flag.Config()->afterNumFreeSong);
  }
}
BENCHMARK(FeatureFlagRead);
