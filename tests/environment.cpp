#include <dlfcn.h>
#include <link.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/draw/device.h"

namespace {

// All threads end before the leak checker looks at the process: one that is just going makes it fail.
void WaitUntilAlone() {
  const auto threads = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); };
  for (int i = 0; i < 200 && threads() > 1; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

// The software renderer's libraries stay, so that what they never free can be told from ours.
class Drawing : public testing::Environment {
 public:
  void TearDown() override {
    if (engine::Device::IsOpen()) CloseDevice();
    WaitUntilAlone();
  }

 private:
  static void CloseDevice() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
          dlopen(library->dlpi_name, RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
          return 0;
        },
        nullptr);
    engine::Device::Close();
  }
};
[[maybe_unused]] testing::Environment* const drawing = testing::AddGlobalTestEnvironment(new Drawing);

}  // namespace

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libEGL\nleak:_dri.so\nleak:libLLVM\nleak:libdbus\n";
}
