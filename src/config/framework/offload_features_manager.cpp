/*
 * Decides whether an optional effect is shown, from two sources. The inclusion table is read from
 * a resource when the manager is created and tells what the build has. The feature flags are
 * copied later, when FetchFeaturesEnableStatus is called. IsIncludedAndEnabled needs a yes from
 * both.
 */
#include "config/framework/offload_features_manager.h"

#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/resources.h"

using OffloadFeature = OffloadFeaturesInclusionSettings::OffloadFeature;

// These names are also the keys of the inclusion table, through EnumName, so a changed name no
// longer finds its entry there.
DESCRIBE_ENUM(OffloadFeatureType) {
  value("None", OffloadFeatureType::None);
  value("AccuracyTextVFX", OffloadFeatureType::AccuracyTextVFX);
  value("LoadingScreenVFX", OffloadFeatureType::LoadingScreenVFX);
  value("MoodChangeVFX", OffloadFeatureType::MoodChangeVFX);
  value("LaneTapVFX", OffloadFeatureType::LaneTapVFX);
  value("ActionPhaseVFX", OffloadFeatureType::ActionPhaseVFX);
  value("StartNoteExplosionVFX", OffloadFeatureType::StartNoteExplosionVFX);
  value("OnboardingHintUIX", OffloadFeatureType::OnboardingHintUIX);
}
DESCRIBE(OffloadFeature) {
  field("rootPrefab", &OffloadFeature::rootPrefab);
  field("isIncluded", &OffloadFeature::isIncluded);
}
DESCRIBE(OffloadFeaturesInclusionSettings) {
  field("inclusionTable", &OffloadFeaturesInclusionSettings::inclusionTable);
}

bool OffloadFeaturesInclusionSettings::IsIncluded(OffloadFeatureType type) const {
  // A type without an entry counts as left out.
  const OffloadFeature* const feature = inclusionTable.Find(EnumName(type));
  return feature && feature->isIncluded;
}

void OffloadFeaturesManager::OnCreated() {
  const Ref<TextAsset> text = LoadResource<TextAsset>("OffloadFeaturesInclusionSettings");
  // Without the resource the table stays empty, and IsIncluded answers false for each type.
  if (text) ReadJsonText(text->text, _inclusionSettings);
}

void OffloadFeaturesManager::FetchFeaturesEnableStatus() {
  using enum OffloadFeatureType;
  const auto& flags = *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  // Replaces the whole map with a snapshot, so a flag that changes later shows only after another
  // call. Some flags are named differently from their type, as StartExplode for
  // StartNoteExplosionVFX. None gets no entry.
  _featuresEnableStatusInConfig = {{AccuracyTextVFX, flags.AccuracyText.IsEnabled()},
                                   {LoadingScreenVFX, flags.LoadingScreenVFX.IsEnabled()},
                                   {MoodChangeVFX, flags.MoodChangeVFX.IsEnabled()},
                                   {LaneTapVFX, flags.LaneTapEffect.IsEnabled()},
                                   {ActionPhaseVFX, flags.ActionPhaseVFX.IsEnabled()},
                                   {StartNoteExplosionVFX, flags.StartExplode.IsEnabled()},
                                   {OnboardingHintUIX, flags.OnboardingHint.IsEnabled()}};
}

bool OffloadFeaturesManager::IsIncludedAndEnabled(OffloadFeatureType type) const {
  const auto status = _featuresEnableStatusInConfig.find(type);
  // With LaneTapVFX's flag on but isIncluded false, the answer is false. Before the first fetch
  // the map is empty, so the search fails and the answer is false too.
  return status != _featuresEnableStatusInConfig.end() && status->second &&
         _inclusionSettings.IsIncluded(type);
}
