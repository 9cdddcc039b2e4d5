#pragma once

#include <cstdint>

#include "engine/time/event.h"

enum class HapticType : int32_t {
  Selection,
  Success,
  Warning,
  Failure,
  LightImpact,
  MediumImpact,
  HeavyImpact,
  RigidImpact,
  SoftImpact,
  None,
};

// What the player feels in the hand. A computer has no motor: the stand-in only tells what was asked for.
class Haptics {
 public:
  void Play(HapticType type);
  void PlayTransient(float intensity, float sharpness);  // both from 0 to 1
  void StopAll() { onStopped(); }

  // What the player chose is kept, but nothing is felt for it yet.
  static HapticType UserHapticSetting() { return HapticType::None; }
  static void SetUserHapticSetting(HapticType type);

  engine::Event<HapticType> onPlayed;
  engine::Event<float, float> onTransient;
  engine::Event<> onStopped;
};

// Those of this run.
Haptics& haptics();
