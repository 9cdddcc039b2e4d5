/*
 * Finds the longest single frame while a scene file, written to a temporary folder for the run, is
 * loaded in the background and becomes active. Each iteration builds its own app over that folder
 * and steps it until the stack reports the screen. The maximum is kept over all iterations, and
 * the folder goes at the end.
 */
#include <benchmark/benchmark.h>

#include "../own_time.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/time/tween.h"
#include "navigation/screen_stack/ss_scene_manager.h"

// The longest frame while a screen of 500 objects comes and something moves.
static void LongestFrameOfANewScreen(benchmark::State& state) {
  // The process id keeps two runs at the same time out of each other's folder.
  const std::string folder = "/tmp/brasswick-bench-" + std::to_string(getpid());
  std::string text = "<Scene><Object name='Songs'><SSRoot/><SSController/><Object name='Canvas'><Canvas/>";
  for (int card = 0; card < 50; ++card) text += "<Object name='Card' use='kit/SongCard'/>";
  WriteFile(folder + "/scenes/Songs.xml", text + "</Object></Object></Scene>");
  double longest = 0;
  int objects = 0;
  for (auto _ : state) {
    TestApp app({.contentFolder = folder});
    SSSceneManager& stack = SceneObject::Make("Manager").Add<SSSceneManager>();
    stack.m_IsLoadAsync = true;
    TweenLocalX(SceneObject::Make("Cover", &stack.object()), 100, 5);
    app.step();
    stack.Screen("Songs");
    // The limit of 300 frames turns a screen that never becomes active into an error instead of an
    // endless loop.
    for (int frame = 0; frame < 300 && !stack.IsSceneActive("Songs"); ++frame) {
      const double start = Milliseconds();
      app.step();
      longest = std::max(longest, Milliseconds() - start);
    }
    if (!stack.IsSceneActive("Songs")) state.SkipWithError("the screen didn't come");
    objects = 0;
    stack.GetRoot("Songs")->object().Visit(true, [&](const SceneObject&) { return ++objects, false; });
  }
  state.counters["longest_ms"] = longest;
  state.counters["objects"] = objects;
  DeleteFolder(folder);
}
BENCHMARK(LongestFrameOfANewScreen)->Unit(benchmark::kMillisecond);
