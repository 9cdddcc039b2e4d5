/*
 * Times three costs of the engine's time code: frames with 500 tweens already moving, frames that
 * begin 500 new ones, and one event raised to 30 handlers. Each benchmark builds its own TestApp
 * and scene, then makes its Allocations right before the loop, so that the setup comes before what
 * is measured.
 */
#include "../allocations.h"
#include "engine/app/test_app.h"
#include "engine/object/object.h"
#include "engine/time/event.h"
#include "engine/time/tween.h"

using namespace engine;

static void RunningTweens(benchmark::State& state) {
  TestApp app;
  for (int i = 0; i < 500; ++i) {
    SceneObject& object = SceneObject::Make("tile");
    // The tweens must outlast the loop, however many iterations the library chooses, or later
    // frames would move nothing.
    TweenLocalPosition(object, {float(i), 1, 0}, 1).SetLoops(-1, Loop::BackAndForth);
  }
  app.step(10);
  const Allocations allocations(state);
  for (auto _ : state) app.step();
}
BENCHMARK(RunningTweens);

static void StartedTweens(benchmark::State& state) {
  TestApp app;
  SceneObject& object = SceneObject::Make("tile");
  const Allocations allocations(state);
  for (auto _ : state) {
    for (int i = 0; i < 500; ++i) TweenLocalX(object, 1, 0);
    app.step();
  }
}
BENCHMARK(StartedTweens);

static void RaisedEvent(benchmark::State& state) {
  TestApp app;
  class Listener : public Component {
   public:
    int sum = 0;
    void Hear(int value) { sum += value; }
  };
  Listener& listener = SceneObject::Make("listener").Add<Listener>();
  Event<int> event;
  for (int i = 0; i < 30; ++i) event.Add(&listener, &Listener::Hear);
  const Allocations allocations(state);
  for (auto _ : state) event.Raise(1);
  // Uses the sum, so that the compiler can't drop the additions in Hear as work without a result.
  benchmark::DoNotOptimize(listener.sum);
}
BENCHMARK(RaisedEvent);
