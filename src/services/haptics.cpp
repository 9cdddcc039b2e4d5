#include "services/haptics.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"

DESCRIBE_ENUM(HapticType) {
  value("Selection", HapticType::Selection);
  value("Success", HapticType::Success);
  value("Warning", HapticType::Warning);
  value("Failure", HapticType::Failure);
  value("LightImpact", HapticType::LightImpact);
  value("MediumImpact", HapticType::MediumImpact);
  value("HeavyImpact", HapticType::HeavyImpact);
  value("RigidImpact", HapticType::RigidImpact);
  value("SoftImpact", HapticType::SoftImpact);
  value("None", HapticType::None);
}

Haptics& haptics() {
  return engine::PerRun<Haptics>();
}

void Haptics::Play(HapticType type) {
  if (type != HapticType::None) onPlayed(type);
}
void Haptics::PlayTransient(float intensity, float sharpness) {
  onTransient(intensity, sharpness);
}
