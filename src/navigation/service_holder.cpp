/*
 * Once the first scene is there, makes the holder of the lasting services and then starts OrvSDK;
 * without a configured first scene neither happens. The holder's Init passes the configured ad
 * provider's name to its child services. Both config getters read the one shared asset.
 */
#include "navigation/service_holder.h"

#include "base/sdk/orv_sdk.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"

DESCRIBE(Orvane::Singleton) {}

namespace Orvane {
namespace {

[[maybe_unused]] const bool isMade = AddStartStep(StartStage::AfterFirstScene, [] {
  if (App::Current()->options().firstScene.empty()) return;
  Singleton::Instantiate();
  OrvSDK::OrvSDK::AutoStart();
});

}  // namespace

void Singleton::Instantiate() {
  const Ref<Template> holder = LoadResource<Template>("templates/Singleton");
  if (holder) KeepAcrossScenes(engine::Instantiate(*holder));
}

void Singleton::Init() {
  const std::shared_ptr<ConfigAsset> config = GameConfigManager();
  const std::string provider = config->AdSdk ? config->AdSdk->PrefabName() : "";
  if (provider.empty()) return;
  const Any name = provider;
  // Matched by method rather than by type, so services without LoadAdProvider are passed over.
  for (Component* service : object().GetAllInChildren<Component>(true)) {
    if (service->Type() && service->Type()->FindMethod("LoadAdProvider"))
      CallMethod(*service, "LoadAdProvider", &name);
  }
}

std::shared_ptr<Singleton::ConfigAsset> Singleton::GameConfigManager() {
  return ConfigAsset::Shared().shared_from_this();
}

std::shared_ptr<Norq::GameConfig::FeatureConfig> Singleton::FeatureConfig() {
  return GameConfigManager()->FeatureConfig;
}

}  // namespace Orvane
