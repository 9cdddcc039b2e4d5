#pragma once

#include "base/sdk/orv_sdk_service.h"

namespace Orvane::OrvSDK {

// Who this device is to the game's services. It names no person and proves nothing.
class IOrvPassport : public IOrvSDKService {
 public:
  virtual void Init() = 0;                               // again does no harm
  virtual const std::string& ORV_DEVICE_ID() const = 0;  // always this device's own
  virtual const std::string& ORV_ID() const = 0;         // made at random once
  Event<std::string, std::string> OnIdChanged;           // the new one and an error
};

class OrvPassport : public Component, public IOrvPassport {
 public:
  void OnCreated() override;
  void Init() override;
  bool IsInitialized() const override { return !id_.empty(); }
  const std::string& ORV_DEVICE_ID() const override { return deviceId_; }
  const std::string& ORV_ID() const override { return id_; }

 private:
  std::string deviceId_, id_;
};

// Starts the one of this run; makes it when it isn't there yet.
void StartPassport();

}  // namespace Orvane::OrvSDK
