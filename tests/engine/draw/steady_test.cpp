/*
 * Runs dense scenes and checks that a settled frame takes few draw calls and no memory from the
 * heap. The parameter is a function that fills the scene once the app exists. A second of play and
 * one Paint come first, so that buffers have grown before anything is counted.
 */
#include "allocations.h"
#include "dense_scenes.h"
#include "engine/app/test_app.h"
#include "engine/draw/frame.h"

using namespace engine;

namespace {

using Make = void (*)();
class SteadyFrame : public testing::TestWithParam<Make> {};

TEST_P(SteadyFrame, TakesFewCallsAndAllocatesNothing) {
  TestApp app;
  GetParam()();
  app.run(1);
  Frame::Paint();
  // Guards the other checks: an empty scene would pass them all.
  EXPECT_GT(Frame::LastCounts().triangles, 500);
  EXPECT_LT(Frame::LastCounts().calls, 30);

  for (int frame = 0; frame < 10; ++frame) {
    app.hitch(1.0 / 60);
    // The lambda captures nothing, so it reaches the app through Current; hitch stays outside the
    // count.
    EXPECT_EQ(CountAllocations([] {
                App::Current()->Step();
                Frame::Paint();
              }),
              0);
  }
}
INSTANTIATE_TEST_SUITE_P(Dense, SteadyFrame, testing::Values(&MakeDenseField, &MakeSongList));

}  // namespace
