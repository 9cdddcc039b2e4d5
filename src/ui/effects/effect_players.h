#pragma once

#include "engine/draw/particles.h"
#include "game.h"

namespace Orvane {

// Something that can be played again and again.
class EffectPlayer : public Component {
 public:
  virtual void Play() = 0;
  virtual void Clear() = 0;
};

// Shows its object, for good or for some seconds.
class EnableEffectPlayer : public EffectPlayer {
 public:
  float _duration = 0;  // 0: until it is cleared
  void Play() override { object().SetActive(true); }
  void Clear() override { object().SetActive(false); }
  void OnEnabled() override;
};

class ParticleEffectPlayer : public EffectPlayer {
 public:
  std::vector<Ref<ParticleSystem>> _onPlay;
  void Play() override;
  void Clear() override;
  void OnCreated() override { Clear(); }
};

}  // namespace Orvane

// Plays a particle system each time it is shown, and goes as that ends.
class ParticlePlayBox : public Component {
 public:
  Ref<ParticleSystem> particle;  // none: the one beside it
  void OnCreated() override;
  void OnEnabled() override;
};

// Plays a particle system, wherever that is, for as long as its own object is seen.
class AutoPlay : public Component {
 public:
  Ref<ParticleSystem> particle;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
};

struct ParticleScaler {
  // Makes the particles so many times larger: their sizes, speeds and the shape they come from. With children
  // also the systems below, and their distances.
  static void Scale(ParticleSystem& particles, float scale, bool includeChildren = true, bool shape = true);
  // The same by the objects' own scales.
  static void ScaleByTransform(ParticleSystem& particles, float scale, bool includeChildren = true);
};

class ParticleScale : public Component {
 public:
  // Makes all trails below it so many times wider.
  void ScaleTrailRenderers(float scaleFactor);
};
