/*
 * Works out the device's identifier on first demand and keeps it for the run. SetNewDeviceId
 * replaces the kept value, which deviceUniqueID then returns without asking the device.
 */
#include "base/sdk/orv_sdk_service.h"

#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "services/device.h"

namespace Orvane::OrvSDK {
namespace {

struct DeviceId {
  std::string id;
};

}  // namespace

std::string SystemHelper::deviceUniqueID() {
  std::string& id = PerRun<DeviceId>().id;
  if (!id.empty()) return id;
  const std::string& own = device().uniqueId;
  if (own.empty()) LogError("SG Can't not get DeviceID it has none");
  // "Default" is kept as well, so later calls return it without logging the error again.
  return id = own.empty() ? "Default" : DeviceIdOf(own);
}
// "AB-12" becomes "anr_ab12": the hyphens go, and the prefix is lowered with the rest.
std::string SystemHelper::DeviceIdOf(std::string uniqueId) {
  std::erase(uniqueId, '-');
  return ToLower("ANR_" + uniqueId);
}

void SystemHelper::SetNewDeviceId(std::string_view id) {
  PerRun<DeviceId>().id = id;
  preferences().SetText(" DEVICE_ID_PREF", id);
  preferences().Save();
}

}  // namespace Orvane::OrvSDK
