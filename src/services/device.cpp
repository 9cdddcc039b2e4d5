#include "services/device.h"

#include <sys/utsname.h>

#include "engine/app/app.h"

namespace {

struct ThisDevice : Device {
  ThisDevice() {
    utsname system{};
    model = uname(&system) == 0 ? std::string(system.sysname) + " " + system.machine : "unknown";
    sdkLevel = 34;  // all that the game asks a phone's system for is there
  }
};

}  // namespace

Device& device() {
  return engine::PerRun<ThisDevice>();
}
