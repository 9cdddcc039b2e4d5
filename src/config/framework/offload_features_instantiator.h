#pragma once

#include "base/util/dependency_injector.h"
#include "config/framework/offload_features_manager.h"
#include "engine/scene/scenes.h"

// Puts an optional effect beside itself, where players get it, and shows it the scene.
class OffloadFeaturesInstantiator : public Component {
 public:
  OffloadFeatureType _featureType = OffloadFeatureType::None;
  std::string _prefabReference;  // the template's path
  bool _instantiateOnStartup = false;
  bool _persistAcrossScenes = false;  // the template stays loaded when the scene goes
  DependencyInjector::Table _dependenciesTable;

  void OnFirstFrame() override;

 private:
  void OnLoaded(const Ref<Template>& effect);
  Ref<Template> loaded_;
};
