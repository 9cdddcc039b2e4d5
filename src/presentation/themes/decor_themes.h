#pragma once

#include "presentation/cosmetics/theme_normal.h"
#include "presentation/themes/decor.h"

// Themes that switch on parts of their picture star by star.

class ThemeBlueSky : public ThemeController {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Ref<SceneObject> chim;           // birds
  Ref<SceneObject> song, botbien;  // waves and their foam
};

class ThemeValley : public ThemeController {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Ref<SceneObject> effectLacay, effectChim;  // leaves and birds
};

class ThemeSummer : public ThemeController {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Routine LoopBall();

  Ref<SceneObject> chim;
  std::vector<Ref<CloudsMove>> clouds;
  Ref<Animator> ballAnm;
  float speed_1_star_clouds = 15;
  Colour colorClouds;
};

class ThemeWorldCup : public ThemeController {
  DESCRIBED;

 public:
  void OnEnabled() override;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  void FadeGoal() const;

  Ref<SceneObject> smoke1, smoke2, cloud1, cloud2;
  Ref<Animator> goal;
  Ref<SpriteRenderer> goalRend;
};

class ThemeIndependenceDay : public ThemeController {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Routine RandomPlayPlanes();

  std::vector<Ref<FireworkShow>> fireworks;
  Ref<Animator> planes;
  float minRandomFirework = 2, maxRandomFirework = 5;
};

// These three differ from others in their templates only.
class GlimburrowTheme : public ThemeController {};
class ThemeFizora : public ThemeController {};
namespace Orvane {
class ThemeVlarmik : public ThemeNormal {};
}  // namespace Orvane
