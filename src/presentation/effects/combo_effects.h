#pragma once

#include "gameplay/field/game_play_core.h"
#include "presentation/effects/tile_words.h"

// Turn every judged touch into a word and a growing streak. A scene has several; one of them is active.
namespace Orvane::ComboEffect {

class ComboEffect : public Component {
 public:
  Ref<TileWords> words;  // say the grades

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual void OnJudged(const OnTileHit_PointerDownArgs& touch) = 0;
  virtual void OnShieldHit() = 0;
  virtual void OnLost() = 0;  // the streak is over, and with it whatever still shows it

 private:
  void OnTouch(const OnTileHit_PointerDownArgs& touch);
  void OnShield(TileBase& tile, Vec3);
};

// For each grade a list of effects.
class NormalComboEffect : public ComboEffect {
  DESCRIBED;

 public:
  struct PrecisionEffectConfig {
    HitPrecision Hit = HitPrecision::NONE;
    std::vector<Ref<EffectContent>> Effects;
    bool ShowCombo = false;  // they are told the streak
  };
  void PlayEffect(HitPrecision hit);

 private:
  void OnJudged(const OnTileHit_PointerDownArgs& touch) override { PlayEffect(touch.Hit); }
  void OnShieldHit() override { PlayEffect(HitPrecision::BAD); }
  void OnLost() override { HideAll(); }
  void HideAll();

  std::vector<PrecisionEffectConfig> _precisionEffectConfigs;
};

// A word that also tells early from late, light that grows with the streak, and the streak's number.
class NewComboEffect : public ComboEffect {
  DESCRIBED;

 public:
  enum class TextEffectType : int32_t { None = -1, PERFECT, GREAT, GOOD, LATE, EARLY };
  struct PrecisionEffectConfig {
    TextEffectType Hit = TextEffectType::None;
    Ref<EffectContent> TextEffect;
  };

  static TextEffectType GetTextEffectType(HitPrecision hit, bool isTooEarly);
  void PlayTextEffect(TextEffectType type);
  void PlayParticleEffect(TextEffectType type);
  // Which of the effects a streak gets, the lowest first.
  int Tier(int streak) const;
  bool IsStreakTransition(int streak) const;

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  void Play(TextEffectType type);
  void OnJudged(const OnTileHit_PointerDownArgs& touch) override {
    Play(GetTextEffectType(touch.Hit, touch.IsTooEarly));
  }
  void OnShieldHit() override { Play(TextEffectType::LATE); }
  void OnLost() override;

  std::vector<PrecisionEffectConfig> _precisionEffectConfigs;
  Ref<EffectContent> _transitionEffect, _commonEffect;
  std::vector<Ref<EffectContent>> _perfectEffects;
  Ref<PerfectContinuity> _perfectTextEffect;
  Ref<Animator> _perfectTextAnimation;
  std::vector<int> _streakMilestone;
  int _streakLast = 100;  // from one milestone to the next, after the last of the list
};

}  // namespace Orvane::ComboEffect
