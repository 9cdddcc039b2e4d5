#include "dense_scenes.h"
#include "engine/app/test_app.h"
#include "engine/draw/frame.h"

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                                         void (*freed)(const volatile void*));

using namespace engine;

namespace {

bool counts = false;
int allocations = 0;

using Make = void (*)();
class SteadyFrame : public testing::TestWithParam<Make> {};

TEST_P(SteadyFrame, TakesFewCallsAndAllocatesNothing) {
  static const int installed = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t) { allocations += counts; }, [](const volatile void*) {});
  ASSERT_GT(installed, 0);
  counts = true;
  std::make_unique<int>();
  counts = false;
  ASSERT_EQ(std::exchange(allocations, 0), 1);

  TestApp app;
  GetParam()();
  app.run(1);
  Frame::Paint();
  EXPECT_GT(Frame::LastCounts().triangles, 500);
  EXPECT_LT(Frame::LastCounts().calls, 30);

  for (int frame = 0; frame < 10; ++frame) {
    app.hitch(1.0 / 60);
    counts = true;
    App::Current()->Step();
    Frame::Paint();
    counts = false;
  }
  EXPECT_EQ(std::exchange(allocations, 0), 0);
}
INSTANTIATE_TEST_SUITE_P(Dense, SteadyFrame, testing::Values(&MakeDenseField, &MakeSongList));

}  // namespace
