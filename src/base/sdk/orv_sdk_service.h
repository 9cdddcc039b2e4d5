#pragma once

#include <string>

#include "game.h"

namespace Orvane::OrvSDK {

// A module that comes as a template of its own and is made when the game starts.
class IOrvSDKService {
 public:
  virtual ~IOrvSDKService() = default;
  virtual bool IsInitialized() const = 0;
  // The error is empty on success.
  Event<IOrvSDKService*, std::string> OnInitComplete;
};

struct SystemHelper {
  // The device's identifier, "anr_" and its letters and digits.
  static std::string deviceUniqueID();
  static std::string DeviceIdOf(std::string uniqueId);  // of the device with that number
  // Takes its place until the run ends.
  static void SetNewDeviceId(std::string_view id);
};

}  // namespace Orvane::OrvSDK
