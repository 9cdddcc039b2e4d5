/*
 * Makes the run's OrvSDK object and the modules that the list of services switches on. AutoStart
 * adds the component, OnCreated makes it the instance, and Init reads the list, makes the modules
 * and raises OnInitComplete. The instance and the event are kept per run and not in the object, so
 * a handler can be added before the object exists.
 */
#include "base/sdk/orv_sdk.h"

#include "base/sdk/json_helper.h"
#include "engine/scene/scenes.h"

namespace {

// A module as it is listed. What else stands there is for those who pack it.
struct Service {
  std::string name;  // of its template
  bool isEnable = false;
};

struct SdkOfRun {
  Ref<Orvane::OrvSDK::OrvSDK> instance;
  Event<Orvane::OrvSDK::OrvSDK*, std::string> initComplete;
};

}  // namespace

DESCRIBE(Service) {
  field("name", &Service::name);
  field("isEnable", &Service::isEnable);
}
DESCRIBE(Orvane::OrvSDK::OrvSDK) {}

namespace Orvane::OrvSDK {

Ref<OrvSDK>& OrvSDK::Instance() {
  return PerRun<SdkOfRun>().instance;
}
Event<OrvSDK*, std::string>& OrvSDK::OnInitComplete() {
  return PerRun<SdkOfRun>().initComplete;
}

void OrvSDK::AutoStart() {
  SceneObject::Make("OrvSDK").Add<OrvSDK>();
}

void OrvSDK::OnCreated() {
  // A second OrvSDK destroys its own object and leaves the first as it is, without reading the
  // list or raising the event again.
  if (Instance()) return Destroy(object());
  // Set before Init, so that the modules made there can already reach the instance.
  Instance() = this;
  KeepAcrossScenes(object());
  Init();
}

void OrvSDK::Init() {
  LogInfo("Start OrvSDK");
  std::string error;
  // A missing list, a broken text or a module that throws ends the loop, and its message goes out
  // with the event. Modules made before that stay in services.
  try {
    const Ref<TextAsset> list = LoadResource<TextAsset>("orvsdk-services");
    if (!list) throw std::runtime_error("there is no list of services");
    for (const Service& service : JsonHelper::FromJsonToArray<Service>(list->text)) {
      if (service.isEnable) Make(service.name);
    }
  } catch (const std::exception& problem) {
    error = problem.what();
  }
  OnInitComplete()(this, error);
}

// A name without a template is skipped and doesn't count as an error. Only components that are an
// IOrvSDKService are listed, so GetRequiredService can't find the others.
void OrvSDK::Make(const std::string& module) {
  const Ref<Template> original = LoadResource<Template>("templates/" + module);
  if (!original) return;
  for (const auto& component : engine::Instantiate(*original, &object()).components()) {
    if (dynamic_cast<IOrvSDKService*>(component.get())) services.emplace_back(*component);
  }
}

}  // namespace Orvane::OrvSDK
