// Twelve cards of news over home.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "liveops/cards/carousel_view_controller.h"

namespace {

void GlideOverNews(benchmark::State& state) {
  engine::TestApp app;
  LoadScene("MergeSceneUI_3");
  app.step();
  // Switches off all other root objects of home, so that the cards are what remains active.
  for (SceneObject* const other : RootObjects()) {
    if (!other->GetInChildren<CarouselViewController>(true)) other->SetActive(false);
  }
  CarouselViewController& cards = *FindAllOfType<CarouselViewController>(true).front();
  cards.ShowSampleTwelve();
  app.run(2);
  // One glide to the next card, the last being followed by the first: from index 11 of twelve, (11
  // + 1) % 12 is 0. The cards' OnFrame is called directly, so no other part of the app is timed.
  const auto glide = [&] {
    cards.GoToIndexSmooth((cards.CurrentIndex() + 1) % cards.PopupsCount());
    for (int frame = 0; frame < 20; ++frame) cards.OnFrame();
  };
  // A full round first, so that what a card makes on its first appearance isn't counted in the
  // loop.
  for (int card = 0; card < cards.PopupsCount(); ++card) glide();
  Allocations allocations(state);
  for (auto _ : state) glide();
  // Turns the time of a glide into that of one of its 20 frames: the rate counts 20 for each
  // iteration and is then inverted, so a glide of 200 us shows as 10 us.
  state.counters["a frame"] =
      benchmark::Counter(20, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(GlideOverNews)->Unit(benchmark::kMicrosecond);

}  // namespace
