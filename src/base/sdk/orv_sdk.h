#pragma once

#include <string>
#include <vector>

#include "base/sdk/orv_sdk_service.h"

namespace Orvane::OrvSDK {

// Makes the service modules that the list "orvsdk-services" names, and finds them by type.
//
//   if (IOrvPassport* passport = OrvSDK::GetService<IOrvPassport>()) ...
class OrvSDK : public Component {
 public:
  static Ref<OrvSDK>& Instance();
  static void AutoStart();  // when the game begins, right after the holder of its other services
  static Event<OrvSDK*, std::string>& OnInitComplete();  // with what went wrong, or ""

  // None where the game has no such module.
  template <class T>
  static T* GetService() {
    return Instance() ? Instance()->template GetRequiredService<T>() : nullptr;
  }
  template <class T>
  T* GetRequiredService() const {
    for (const Ref<Component>& service : services) {
      if (T* const found = dynamic_cast<T*>(service.Get())) return found;
    }
    return nullptr;
  }
  std::vector<Ref<Component>> services;  // in the list's order

  void OnCreated() override;

 private:
  void Init();
  void Make(const std::string& module);
};

}  // namespace Orvane::OrvSDK
