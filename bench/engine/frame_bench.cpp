/*
 * Times a frame of a large scene in which few objects act, and the life of a test app. The scene
 * has 100 groups of a parent and 99 children, which makes 10,000 objects; the first 5 children of
 * each group move, which makes 500.
 */
#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "engine/object/object.h"

using namespace engine;

namespace {

// Overrides nothing, so the objects that don't move still carry a component.
class Still : public Component {};
class Mover : public Component {
 public:
  void OnFrame() override {
    object().SetLocalPosition(object().LocalPosition() + Vec3(0, Time().DeltaTime()));
  }
};

void FrameOf10000ObjectsOfWhich500Act(benchmark::State& state) {
  TestApp app;
  for (int group = 0; group < 100; ++group) {
    SceneObject& parent = SceneObject::Make("group");
    for (int i = 0; i < 99; ++i) {
      SceneObject& object = SceneObject::Make("object", &parent);
      if (i < 5) {
        object.Add<Mover>();
      } else {
        object.Add<Still>();
      }
    }
  }
  for (auto _ : state) app.step();
}
BENCHMARK(FrameOf10000ObjectsOfWhich500Act)->Unit(benchmark::kMicrosecond);

void StartOfTestApp(benchmark::State& state) {
  // The app is a temporary, so making it, one step and taking it down are all in the time.
  for (auto _ : state) TestApp().step();
}
BENCHMARK(StartOfTestApp)->Unit(benchmark::kMillisecond);

}  // namespace
