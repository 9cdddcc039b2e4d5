#pragma once

#include "presentation/cosmetics/theme_controller.h"

// A theme whose pictures melt into each other at a change of mood. Stars bring effects, and of all that are
// there a mood leaves one.
class CrossFadeTheme : public ThemeController {
  DESCRIBED;

 public:
  static constexpr float FADE_DURATION = 3;

  void ChangeBgMainSprite(int mood) override;
  void ShowBlurBG(const std::function<void()>& completed) override;
  void OnEnabled() override;

 protected:
  void OnChangeActionPhase(Message& message) override;
  void ShowEffect(int id) const;

 private:
  void OnlyEffect(int id) const;

  std::vector<Ref<SceneObject>> _effectsPhase;  // by mood
  Ref<SpriteRenderer> _blurRender;              // the picture before, while it goes
  Ref<SpriteRenderer> _bgTrial;                 // the picture at the end of a trial
  Tween fade_;
};

class ThemeChina : public CrossFadeTheme {};
class LetItGoTheme : public CrossFadeTheme {};
class XmasTheme : public CrossFadeTheme {};
class ThemeBalladSong : public CrossFadeTheme {};

class ThemeJapan : public CrossFadeTheme {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Ref<VisualState> stateEffectFollowStar;  // takes the place of the effects
};
