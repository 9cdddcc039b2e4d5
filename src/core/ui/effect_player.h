#pragma once

#include <vector>

#include "engine/data/described.h"
#include "engine/draw/particles.h"
#include "game.h"

namespace Orvane {

// An effect that something else starts.
class EffectPlayer : public Component {
 public:
  virtual void Play() = 0;
  virtual void Clear() = 0;  // ends it and resets its look
};

// Its object is the effect.
class EnableEffectPlayer : public EffectPlayer {
  DESCRIBED;

 public:
  void Play() override { object().SetActive(true); }
  void Clear() override { object().SetActive(false); }
  void OnEnabled() override;

 private:
  float _duration = 0;  // seconds; 0: until it is cleared
};

class ParticleEffectPlayer : public EffectPlayer {
  DESCRIBED;

 public:
  void Play() override;
  void Clear() override;
  void OnCreated() override { Clear(); }

 private:
  std::vector<Ref<ParticleSystem>> _onPlay;
};

}  // namespace Orvane
