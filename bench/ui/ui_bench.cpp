/*
 * Times whole UI frames, each an app.step() followed by Frame::Paint(), in two heavy cases: three
 * hundred labels that change their language, and a long list that scrolls fast. Both benchmarks
 * build their app, canvas and objects before the loop over the state, so only the change and the
 * frame that shows it are measured.
 */
#include <benchmark/benchmark.h>

#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "ui/lists/simple_loop_list_view.h"
#include "ui/text/localized.h"

namespace {

SceneObject& MakeCanvas() {
  SceneObject::Make("Camera").Add<Camera>();
  return SceneObject::Make("Canvas").Add<Canvas>().object();
}

// All texts of a full screen change their language and font, and are drawn.
void LanguageOf300Labels(benchmark::State& state) {
  TestApp app;
  MessageBus::Instance()->Initialize();
  Localization::Load(
      "KEY\tEnglish\tJapanese\nline\tThe keys are lit and the hall is "
      "quiet\t鍵盤に灯がともり、会場は静かです\n");
  SceneObject& canvas = MakeCanvas();
  for (int i = 0; i < 300; ++i) {
    SceneObject& object = SceneObject::Make("Label", &canvas);
    UiRect& rect = object.Add<UiRect>();
    // Three columns at x = -190, 0 and 190, and a hundred rows from y = -500 to 490. The division
    // i / 3 is one of whole numbers, so labels 3, 4 and 5 all stand at -490. Rows are 10 apart but
    // 20 high, so neighbours overlap.
    rect.position = {float(i % 3) * 190 - 190, float(i / 3) * 10 - 500};
    rect.sizeDelta = {180, 20};
    object.Add<TextOrv>().style.size = 9;
    object.Add<NewUILocalize>().key = "line";
  }
  // The first frame of the new objects is made here, which keeps its cost out of the timing.
  app.step();
  Frame::Paint();
  for (auto _ : state) {
    Localization::SetLanguage(Localization::language() == "English" ? "Japanese" : "English");
    app.step();
    Frame::Paint();
  }
}
BENCHMARK(LanguageOf300Labels)->Unit(benchmark::kMillisecond);

// One frame of a fast scroll through a long list.
void FrameOf1000RowsScrolling(benchmark::State& state) {
  TestApp app;
  SceneObject& canvas = MakeCanvas();
  SceneObject &window = SceneObject::Make("List", &canvas), &content = SceneObject::Make("Content", &window);
  window.Add<UiRect>().sizeDelta = {556, 900};
  content.Add<UiRect>().SetAnchor("stretch-top");
  ScrollView& view = window.Add<ScrollView>();
  view.content = content;
  SceneObject& row = Instantiate(*LoadResource<Template>("kit/ListRow"), &canvas);
  SimpleLoopListView& list = window.Add<SimpleLoopListView>();
  list.scrollRect = view;
  list.itemPrefab = row.Add<SimpleLoopListView::SItem>();
  list.itemHeight = 88;
  // Rows of 88 in a window of 900 show 12 at most, counting those cut off at the edges; 13 leaves
  // one spare.
  list.poolObjectNumber = 13;
  list.Init(1000, [](int index, SimpleLoopListView::SItem& item) {
    item.object().GetInChildren<Label>()->SetText("Row " + std::to_string(index));
  });
  float offset = 0;
  for (auto _ : state) {
    // Each frame moves on by almost three rows. The remainder keeps the offset below the end of
    // the range, so the scroll starts again near the top however many iterations are run.
    offset = std::fmod(offset + 250, view.Range().y);
    view.SetOffset({0, offset});
    app.step();
    Frame::Paint();
  }
}
BENCHMARK(FrameOf1000RowsScrolling)->Unit(benchmark::kMicrosecond);

}  // namespace
