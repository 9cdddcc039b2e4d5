#include <benchmark/benchmark.h>

#include "dense_field.h"
#include "engine/app/test_app.h"
#include "engine/draw/device.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"

using namespace engine;

namespace {

struct Field {
  Field() {
    MakeDenseField();
    app.run(1);
    SaveScreenshot(app.dataFolder() + "/field.png");  // opens the device
  }
  // So small that filling pixels, the same work for both, hides nothing.
  TestApp app{{.screen = {36, 64}}};
};

// What the device alone costs: the same triangles from one buffer in one call.
void BareLoop(benchmark::State& state) {
  Field field;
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
BENCHMARK(BareLoop)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

// The same through cameras, renderers and the painter.
void DenseField(benchmark::State& state) {
  Field field;
  for (auto _ : state) {
    Frame::Draw();
    Device::Finish();
  }
  state.counters["calls"] = Frame::LastCounts().calls;
  state.counters["triangles"] = Frame::LastCounts().triangles;
}
BENCHMARK(DenseField)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

// The share of the processor that is ours: no device.
void DenseFieldPaintedOnly(benchmark::State& state) {
  TestApp app;
  MakeDenseField();
  app.run(1);
  for (auto _ : state) Frame::Paint();
}
BENCHMARK(DenseFieldPaintedOnly)->Unit(benchmark::kMicrosecond);

}  // namespace
