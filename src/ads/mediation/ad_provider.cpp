/*
 * Makes the ads' provider from a template and hands it out. Where there is no manager, or nothing
 * is loaded yet, callers get a provider that does nothing, so they needn't check for one.
 */
#include "ads/mediation/ad_provider.h"

#include "engine/scene/scenes.h"
#include "navigation/service_holder.h"

using Norq::AdConfig::AdManager;
using Norq::AdConfig::IAdProvider;
using Norq::AdConfig::IS::IronSourceAdProvider;

DESCRIBE(AdManager) {
  method("LoadAdProvider", &AdManager::LoadAdProvider);
}
DESCRIBE(IronSourceAdProvider) {}

void AdManager::LoadAdProvider(const std::string& prefabName) {
  const Ref<Template> prefab = LoadResource<Template>("templates/" + prefabName);
  if (!prefab) return LogError("there is no template of the ads' provider: " + prefabName);
  SceneObject& provider = Instantiate(*prefab);
  // The manager keeps a plain pointer to a part of this object, so it must not go away with its
  // scene.
  KeepAcrossScenes(provider);
  loaded_ = provider.Get<IAdProvider>();
}

IAdProvider& Norq::AdConfig::AdProvider() {
  AdManager* const manager = Orvane::Singleton::Service<AdManager>();
  return manager ? manager->AdProvider() : PerRun<NoOpAdProvider>();
}
