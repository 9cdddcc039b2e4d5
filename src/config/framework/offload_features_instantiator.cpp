/*
 * Loads an optional effect's template at the first frame, if the manager says that players get it,
 * and puts a copy into the scene. Loading ends in a callback, where the copy is made first and
 * then given its dependencies.
 */
#include "config/framework/offload_features_instantiator.h"

#include "engine/data/describe.h"

DESCRIBE(OffloadFeaturesInstantiator) {
  using Own = OffloadFeaturesInstantiator;
  field("_featureType", &Own::_featureType).Required();
  field("_prefabReference", &Own::_prefabReference).Required();
  field("_instantiateOnStartup", &Own::_instantiateOnStartup);
  field("_persistAcrossScenes", &Own::_persistAcrossScenes);
  field("_dependenciesTable", &Own::_dependenciesTable);
}

void OffloadFeaturesInstantiator::OnFirstFrame() {
  // Asked just once, so the manager must have fetched the flags before this frame; until then it
  // answers false and the effect stays out.
  if (!_instantiateOnStartup || !OffloadFeaturesManager::Instance()->IsIncludedAndEnabled(_featureType))
    return;
  LoadResourceLater<Template>(
      _prefabReference, [this](const Ref<Template>& effect) { OnLoaded(effect); }, *this);
}

void OffloadFeaturesInstantiator::OnLoaded(const Ref<Template>& effect) {
  if (!effect) {
    return LogError("<b><color=#DB3333>FAILED</color></b> to instantiate asset reference: " +
                    _prefabReference + ".\nReason: there is no such template");
  }
  loaded_ = effect;
  // loaded_ holds the template only as long as this component lives; the second reference outlasts
  // it.
  if (_persistAcrossScenes) singletons::KeepForRun(std::make_shared<Ref<Template>>(effect));
  // Made under this object's parent, so the effect becomes a sibling and not a child.
  SceneObject& made = Instantiate(*effect, object().parent());
  LogInfo("Prefab of " + std::string(EnumName(_featureType)) +
          " instantiated <b><color=#64AE20>successfully</color></b>.");
  DependencyInjector::InjectInto(made, _dependenciesTable);
}
