#include <benchmark/benchmark.h>

#include "dense_scenes.h"
#include "engine/app/test_app.h"
#include "engine/draw/device.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"

using namespace engine;

namespace {

using Make = void (*)();

// So small a screen that filling pixels, the same work for both, hides nothing.
struct Scene {
  explicit Scene(Make make) {
    make();
    app.run(1);
    SaveScreenshot(app.dataFolder() + "/scene.png");  // opens the device
  }
  TestApp app{{.screen = {36, 64}}};
};

// What the device alone costs: the same triangles from one buffer in one call.
void BareLoop(benchmark::State& state, Make make) {
  Scene scene(make);
  const Frame::Sent sent = Frame::LastSent();
  const std::vector<DeviceVertex> vertices(sent.vertices.begin(), sent.vertices.end());
  const std::vector<uint32_t> indices(sent.indices.begin(), sent.indices.end());
  DeviceCall call = sent.calls[0];
  call.firstIndex = 0;
  call.indexCount = uint32_t(indices.size());
  DevicePass pass = sent.passes[0];
  pass.firstCall = 0;
  pass.callCount = 1;
  for (auto _ : state) {
    Device::Draw(vertices, indices, {&call, 1}, {&pass, 1});
    Device::Finish();
  }
}

// The same through cameras, renderers and the painter.
void Drawn(benchmark::State& state, Make make) {
  Scene scene(make);
  for (auto _ : state) {
    Frame::Draw();
    Device::Finish();
  }
  state.counters["calls"] = Frame::LastCounts().calls;
  state.counters["triangles"] = Frame::LastCounts().triangles;
}

// Our own share of it: no device.
void Painted(benchmark::State& state, Make make) {
  TestApp app;
  make();
  app.run(1);
  for (auto _ : state) Frame::Paint();
}

#define SCENES(bench)                                                                                       \
  BENCHMARK_CAPTURE(bench, Field, &MakeDenseField)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond); \
  BENCHMARK_CAPTURE(bench, List, &MakeSongList)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond)
SCENES(BareLoop);
SCENES(Drawn);
SCENES(Painted);

}  // namespace
