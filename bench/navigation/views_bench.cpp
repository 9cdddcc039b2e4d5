/*
 * Times two pieces of interface work apart from the rest of the frame. The first sets up fifty
 * copies of one pattern, starts their blends and then times only the call that advances them. The
 * second times a popup's opening together with the step that follows, and does the closing off the
 * clock.
 */
#include "../allocations.h"
#include "engine/app/test_app.h"
#include "engine/ui/graphic.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/visual_state/visual_state.h"

// One frame of fifty pieces of interface that change their colour, size and place together.
static void FiftyStateBlends(benchmark::State& state) {
  TestApp app;
  SceneObject& pattern = SceneObject::Make("Tab");
  pattern.Add<Label>();
  VisualState& look = pattern.Add<VisualState>();
  look.stateNames = {"Normal", "Highlight"};
  // So long a blend can't reach its end while it is measured, so no iteration finds the work
  // already done.
  look.transitionData.time = 1e6f;
  look.transitionData.curve = Curve::Line(0, 0, 1, 1);
  look.listValue.resize(1);
  look.listValue[0].target = *pattern.Get<Label>();
  look.listValue[0].property = "fontSize";
  look.listValue[0].stateValues = {"24", "30"};
  look.listStruct.resize(2);
  for (quillet::vs::VSStruct& part : look.listStruct) part.children.resize(2);
  look.listStruct[0].target = *pattern.Get<Label>();
  look.listStruct[0].property = "colour";
  look.listStruct[0].children[0].property = "r";
  look.listStruct[0].children[1].property = "a";
  look.listStruct[1].target = pattern;
  look.listStruct[1].property = "localScale";
  look.listStruct[1].children[0].property = "x";
  look.listStruct[1].children[1].property = "y";
  // With the font size this makes five blended numbers a copy: size, r, a, x and y, so 250 for the
  // fifty copies.
  for (quillet::vs::VSStruct& part : look.listStruct) {
    for (quillet::vs::VSValue& value : part.children) value.stateValues = {"0.5", "1"};
  }
  for (int i = 0; i < 50; ++i) Instantiate(pattern).Get<VisualState>()->SetState(1);
  app.step();
  const Allocations counted(state);
  for (auto _ : state) quillet::vs::VisualStateHelper::Instance().OnFrame();
}
BENCHMARK(FiftyStateBlends)->Unit(benchmark::kMicrosecond);

// What a popup costs the frame in which it is asked for, when it was open before.
static void PopupOpensAgain(benchmark::State& state) {
  TestApp app;
  SV_Root& root = *SV_Root::Instance();
  // Opened once before the loop, so that the first timed opening is a repeated one too.
  root.LoadPopup("MessageBoxPopupNew");
  app.run(1);
  for (auto _ : state) {
    state.PauseTiming();
    root.Close();
    app.run(0.3);
    state.ResumeTiming();
    root.LoadPopup("MessageBoxPopupNew");
    app.step();
  }
}
BENCHMARK(PopupOpensAgain)->Unit(benchmark::kMicrosecond);
