#pragma once

#include "presentation/cosmetics/theme_controller.h"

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
