#pragma once

#include "presentation/cosmetics/theme_controller.h"
#include "presentation/themes/decor.h"

// The theme of most songs. Each star lets more drift through its air; a fever holds that back.
class ThemeNormal : public ThemeController {
  DESCRIBED;

 public:
  void OnEnabled() override;

 protected:
  void OnChangeActionPhase(Message& message) override;
  void OnFeverModeActivate(Message& message) override;

 private:
  void InitABPerfectLineOptimization();

  AirOfStars air_;
  Ref<VisualState> stateBg;
  // A line, or for some players an area with a thin line in it.
  Ref<Sprite> perfectLineNormal, perfectAreaImage;
  Ref<SceneObject> perfectLineInArea;
};
