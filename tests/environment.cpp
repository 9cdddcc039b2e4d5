#include <dlfcn.h>
#include <link.h>

#include "engine/draw/device.h"

namespace {

// The software renderer's threads end before the leak checker looks at the process: one that is just going
// makes it fail. Its libraries stay, so that what they never free can be told from ours.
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

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libEGL\nleak:_dri.so\nleak:libLLVM\nleak:libdbus\n";
}
