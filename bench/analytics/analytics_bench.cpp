#include "../allocations.h"
#include "../own_time.h"
#include "analytics/analytics_helper.h"
#include "engine/app/test_app.h"

using namespace Orvane::Utils;

// A hundred events of twenty pairs in one frame. Only what they cost that frame is measured; the files and
// the database are written behind it.
static void HundredEvents(benchmark::State& state) {
  engine::TestApp app;
  Params params;
  for (int i = 0; i < 10; ++i) {
    params.push_back({"song_parameter_" + std::to_string(i), "discover.my_playlists_all"});
    params.push_back({"number_" + std::to_string(i), i * 1000});
  }
  std::vector<double> frames;
  for (auto _ : state) {
    const double start = Milliseconds();
    for (int i = 0; i < 100; ++i)
      AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate("song_start", params);
    frames.push_back(Milliseconds() - start);
    state.SetIterationTime(frames.back() / 1e3);
    app.step();
  }
  std::sort(frames.begin(), frames.end());
  state.counters["median_ms"] = frames[frames.size() / 2];
  state.counters["worst_ms"] = frames.back();
}
BENCHMARK(HundredEvents)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);
