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
  Ref<SceneObject> chim;
  SummerSky sky_;
};

class ThemeWorldCup : public ThemeController {
  DESCRIBED;

 public:
  void OnCreated() override;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  Ref<SceneObject> smoke1, smoke2, cloud1, cloud2;
  Ref<Animator> goal;
  Ref<SpriteRenderer> goalRend;
  Ref<Goal> goal_;
};

class ThemeIndependenceDay : public ThemeController {
  DESCRIBED;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  FestiveSky sky_;
};

// These three differ from others in their templates only.
class GlimburrowTheme : public ThemeController {};
class ThemeFizora : public ThemeController {};
namespace Orvane {
class ThemeVlarmik : public ThemeNormal {};
}  // namespace Orvane
