#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "presentation/hud/sprite_number.h"

// A piece of feedback that is shown and hidden with each judged touch.
class EffectContent : public Component {
 public:
  virtual void OnShowEffect(int) {}  // with the number that it may draw, or 0
  virtual void OnHideEffect() {
    if (object().IsActiveInHierarchy()) object().SetActive(false);
  }
};

class EffectNormal : public EffectContent {
 public:
  void OnShowEffect(int) override { object().SetActive(true); }
};

namespace Orvane::EffectContents {

class ActiveEffect : public EffectNormal {};

// Always there; hiding it only clears its particles.
class ParticleEffect : public EffectContent {
 public:
  Ref<ParticleSystem> _particleSystem;
  void OnShowEffect(int) override {
    if (_particleSystem) _particleSystem->Play();
  }
  void OnHideEffect() override {
    if (_particleSystem) _particleSystem->Clear();
  }
};

}  // namespace Orvane::EffectContents

// Draws the streak, where it is told one, and plays its animation.
class EffectPerfect : public EffectContent {
 public:
  Ref<Animator> anm;
  Ref<PerfectContinuity> perShow;
  void OnShowEffect(int data) override;
  void OnHideEffect() override;
};
class EffectGreat : public EffectPerfect {};
// Begins its animation anew with each touch.
class EffectFever : public EffectPerfect {
 public:
  void OnShowEffect(int data) override {
    if (anm) anm->Stop();
    EffectPerfect::OnShowEffect(data);
  }
};

// A number of up to three digits at the field's right edge.
class EffectCoin : public EffectContent {
  DESCRIBED;

 public:
  void OnShowEffect(int data) override;

 private:
  std::vector<Ref<Sprite>> phase_1;            // 0 to 9
  std::vector<Ref<SpriteRenderer>> mainRendr;  // the units first
  Ref<Animator> anm;
  Ref<Sprite> addSprite;    // stands before the number
  float posXWithRatio = 1;  // how far it stands from the edge
  bool isSetup = false;
};
