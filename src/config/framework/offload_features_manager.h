#pragma once

#include <map>
#include <string>

#include "base/bus/singletons.h"
#include "engine/data/ordered_map.h"

// Effects that a build can leave out: each is a template of its own. The numbers stand in scenes.
enum class OffloadFeatureType : int32_t {
  None = 0,
  AccuracyTextVFX = 1,
  LoadingScreenVFX = 2,
  MoodChangeVFX = 3,
  LaneTapVFX = 4,
  ActionPhaseVFX = 5,
  StartNoteExplosionVFX = 6,
  OnboardingHintUIX = 7,
};

// Which of them this build has.
struct OffloadFeaturesInclusionSettings {
  struct OffloadFeature {
    std::string rootPrefab;  // its template
    bool isIncluded = false;
  };
  engine::OrderedMap<std::string, OffloadFeature> inclusionTable;  // by the type's name

  bool IsIncluded(OffloadFeatureType type) const;
};

// Knows of each whether players get it: the build has it, and its feature flag is on.
class OffloadFeaturesManager : public MonoSingleton<OffloadFeaturesManager> {
 public:
  void OnCreated() override;
  // Reads the flags. Until the start of the game has called it, none is on.
  void FetchFeaturesEnableStatus();
  bool IsIncludedAndEnabled(OffloadFeatureType type) const;
  bool IsIncluded(OffloadFeatureType type) const { return _inclusionSettings.IsIncluded(type); }

 private:
  OffloadFeaturesInclusionSettings _inclusionSettings;
  std::map<OffloadFeatureType, bool> _featuresEnableStatusInConfig;
};
