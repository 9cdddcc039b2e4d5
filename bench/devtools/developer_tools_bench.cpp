// What the developers' tools cost while they are open.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "devtools/panel/displays.h"
#include "devtools/panel/gm_logs.h"
#include "engine/app/test_app.h"

namespace {

// A line that the panel captures; the frame in which it is told counts, too.
void CaptureALine(benchmark::State& state) {
  TestApp app;
  const LogHook before = SetLogHook([](const LogLine&) {});
  if (state.range(0)) gmLogs().Begin();
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) engine::LogInfo("The hall is open, and the candles are lit");
    app.step();
    state.PauseTiming();
    gmLogs().listLog.clear();
    state.ResumeTiming();
  }
  SetLogHook(before);
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(CaptureALine)->ArgName("captured")->Arg(0)->Arg(1);

void DisplaysInAFrame(benchmark::State& state) {
  TestApp app;
  for (void (*show)(bool) : {FPS::SetVisible, GMTouchCount::SetVisible, MemoryControll::SetVisible})
    show(true);
  app.run(1);
  const Allocations allocations(state);
  for (auto _ : state) app.step();
}
BENCHMARK(DisplaysInAFrame);

}  // namespace
