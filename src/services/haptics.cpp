/*
 * Passes haptic effects on to whoever listens and keeps the player's setting in the preferences.
 * It moves no motor itself.
 */
#include "services/haptics.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"

// SetUserHapticSetting stores these names, so changing one changes what is written to the
// preferences.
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
  // None stands for no effect, so listeners never hear of it from here.
  if (type != HapticType::None) onPlayed(type);
}
void Haptics::PlayTransient(float intensity, float sharpness) {
  onTransient(intensity, sharpness);
}

void Haptics::SetUserHapticSetting(HapticType type) {
  constexpr const char* kKept = "USER_HAPTIC_SETTING";
  engine::Preferences& kept = engine::preferences();
  const std::string name(engine::EnumName(type));
  // An unchanged setting is not written again, which spares a save.
  if (kept.GetText(kKept) == name) return;
  kept.SetText(kKept, name);
  kept.Save();
}
