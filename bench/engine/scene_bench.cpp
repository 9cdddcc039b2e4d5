/*
 * Times the way from a scene file on disk to its built roots. The file is written once before the
 * loop and holds 100 cards of five objects: the card, three texts and an inactive button. Each
 * round makes its own reader, so it begins with the file again.
 */
#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/scene/scene_reader.h"

using namespace engine;

namespace {

void ReadSceneOf500Objects(benchmark::State& state) {
  TestApp app;
  std::string text = "<Scene>";
  for (int i = 0; i < 100; ++i) {
    text += "<Object name='Card" + std::to_string(i) + "' x='3' y='4' scale='0.5'>";
    for (const char* name : {"Picture", "Title", "Artist"}) {
      text += std::string("<Object name='") + name +
              "' x='10'><TextRenderer text='Nocturne' style.colour='#F6F1E7'/></Object>";
    }
    text += "<Object name='Button' active='false'/></Object>";
  }
  const std::string file = app.dataFolder() + "/Cards.xml";
  WriteFile(file, text + "</Scene>");
  for (auto _ : state) {
    SceneReader reader(file);
    reader.Build(1e9);
    benchmark::DoNotOptimize(reader.TakeRoots());
  }
  // Looks at what the app noted during the rounds, so that a fault in the made text fails the run
  // instead of giving a time for half a scene.
  if (!app.problems().empty()) state.SkipWithError(app.problems()[0].c_str());
}
BENCHMARK(ReadSceneOf500Objects)->Unit(benchmark::kMicrosecond);

}  // namespace
