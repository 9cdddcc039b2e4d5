#pragma once

#include "presentation/cosmetics/theme_controller.h"
#include "presentation/themes/decor.h"
#include "presentation/themes/music_power.h"

// A theme with a picture for each star, which fades in over the one before.
class PhasePictureTheme : public ThemeController {
  DESCRIBED;

 public:
  void ShowBlurBG(const std::function<void()>& completed) override;
  void OnEnabled() override;

 protected:
  PhasePictureTheme(int lastPhase, float phaseFade, float trialFade)
      : lastPhase_(lastPhase), phaseFade_(phaseFade), trialFade_(trialFade) {}
  void OnChangeActionPhase(Message& message) override;

 private:
  SpriteRenderer* PictureOf(int phase) const;  // the nearest there is
  void OnChangeBGPhase(int phase);
  void onFadeComplete(int phase) const;

  const int lastPhase_;
  const float phaseFade_, trialFade_;
  std::vector<Ref<SpriteRenderer>> effectsPhase;
  Ref<SpriteRenderer> blurEffect;  // the picture before, below the one that comes
  Ref<SpriteRenderer> bgTrial;
  Tween changeTween;
  int curPhase = 0;
};

class ShapeOfYouTheme : public PhasePictureTheme {
 public:
  static constexpr float FADE_DURATION = 3;
  ShapeOfYouTheme() : PhasePictureTheme(2, FADE_DURATION, 1) {}
};

// The same with particles that follow the music.
class VisualTheme : public PhasePictureTheme {
  DESCRIBED;

 public:
  VisualTheme() : PhasePictureTheme(3, 0.1f, 0.1f) {}
  void OnEnabled() override;
  void OnFrame() override { music_.Step(); }

 private:
  MusicPower music_;
};

// A theme whose blurred layers melt away at a star, and leave one effect.
class ThemeFaded : public ThemeController {
  DESCRIBED;

 public:
  void ShowBlurBG(const std::function<void()>& completed) override;
  void OnCreated() override;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Ref<VisualState> bgVS;
  std::vector<Ref<SceneObject>> effectsPhase;
  std::vector<Ref<SpriteRenderer>> blurEffect, blurTrialThemes;
  Ref<MeltingLayers> layers_;
};
