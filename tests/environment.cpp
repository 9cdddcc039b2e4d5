#include <dlfcn.h>
#include <link.h>
#include <sys/time.h>
#include <unistd.h>

#include "engine/app/log.h"
#include "engine/draw/device.h"

namespace {

// The software renderer's libraries stay, so that what they never free can be told from ours.
class Drawing : public testing::Environment {
 public:
  void TearDown() override {
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
          dlopen(library->dlpi_name, RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
          return 0;
        },
        nullptr);
    engine::Device::Close();
  }
};
// Ends a test that stands still, and the program with it: ./test goes on with the next one. Its own work is
// measured, since a busy machine makes everything slow; only who does none is watched by the clock.
class Patience : public testing::EmptyTestEventListener {
  static constexpr int kWork = 120, kWait = 600;  // seconds
  void OnTestStart(const testing::TestInfo&) override { Set(kWork, kWait); }
  void OnTestEnd(const testing::TestInfo&) override { Set(0, 0); }
  static void Set(int work, int wait) {
    const itimerval timer{{}, {work, 0}};
    setitimer(ITIMER_PROF, &timer, nullptr);
    alarm(unsigned(wait));
  }
};
// Says what the game complained of in a test that failed.
class Complaints : public testing::EmptyTestEventListener {
  static constexpr size_t kMost = 20;
  void OnTestStart(const testing::TestInfo&) override {
    engine::detail::BeginLogRun();  // without the lines of the test before
    engine::detail::EndLogRun();
  }
  void OnTestEnd(const testing::TestInfo& test) override {
    if (!test.result()->Failed()) return;
    std::vector<engine::LogLine> lines = engine::LatestLogLines();
    std::erase_if(lines, [](const engine::LogLine& line) { return line.level == engine::LogLevel::Info; });
    if (lines.size() > kMost) lines.erase(lines.begin(), lines.end() - kMost);
    for (const engine::LogLine& line : lines) std::printf("The game: %s\n", line.text.c_str());
  }
};
[[maybe_unused]] const bool isWatched = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new Patience);
  testing::UnitTest::GetInstance()->listeners().Append(new Complaints);
  return true;
}();

[[maybe_unused]] testing::Environment* const drawing = testing::AddGlobalTestEnvironment(new Drawing);

}  // namespace

// The leak checker takes a thread's small block at the start of a page for one with a header, and crashes
// on what it reads there, once in some hundred runs. It needs none of these blocks.
extern "C" const char* __asan_default_options() {
  return "intercept_tls_get_addr=0";
}

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libEGL\nleak:_dri.so\nleak:libLLVM\nleak:libdbus\n";
}
