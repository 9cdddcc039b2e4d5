// What a start pays for the lines about the phone's services.

#include <benchmark/benchmark.h>

#include "devtools/samples/sdk_logger.h"
#include "engine/app/test_app.h"
#include "navigation/service_holder.h"

namespace {

// One round tells five lines, so the time is for the five together. The logger is looked up after
// Instantiate, and the empty hook stands in for the usual one until the loop is over.
void LinesOfFiveServices(benchmark::State& state) {
  TestApp app;
  Orvane::Singleton::Instantiate();
  NORQ::SDKLogger& logger = *Orvane::Singleton::Service<NORQ::SDKLogger>();
  const LogHook before = SetLogHook([](const LogLine&) {});
  for (auto _ : state) {
    for (const char* const name : {"AndroidAPI", "Firebase", "AppsFlyerSDK", "IronSource", "Ad Quality"})
      logger.ShowLog(name, {"status: success"});
  }
  SetLogHook(before);
}
BENCHMARK(LinesOfFiveServices)->Unit(benchmark::kMicrosecond);

}  // namespace
