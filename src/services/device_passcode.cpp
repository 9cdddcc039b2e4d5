/*
 * Answers a request for the device's lock with "Passcode not set", through the scheduler and not
 * at once.
 */
#include "services/device_passcode.h"

#include "engine/app/app.h"
#include "engine/time/scheduler.h"

DevicePasscode::DevicePasscode()
    : EvaluatePolicy([this] {
        engine::CallLater(0, [this] { onEvaluatePolicyFinished(std::string(PASSCODE_NOT_SET)); });
      }) {}

DevicePasscode& devicePasscode() {
  return engine::PerRun<DevicePasscode>();
}
