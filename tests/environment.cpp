#include <dlfcn.h>
#include <link.h>

#include "engine/draw/device.h"

namespace {

// The software renderer's libraries stay, so that what they never free can be told from ours.
class Drawing : public testing::Environment {
 public:
  void TearDown() override {
    if (!engine::Device::IsOpen()) return;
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

// The leak checker takes a thread's small block at the start of a page for one with a header, and crashes
// on what it reads there, once in some hundred runs. It needs none of these blocks.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libEGL\nleak:_dri.so\nleak:libLLVM\nleak:libdbus\n";
}
