#pragma once

#include "base/bus/singletons.h"
#include "engine/ui/canvas.h"

// The welcome over the earlier menu: the logo, two lines and the buttons, one after the other.
class TutorialScreenShot : public MonoSingleton<TutorialScreenShot> {
 public:
  void OnFirstFrame() override;
  void OnEnabled() override;
  void EffectOnBackGroundFinish() { StartRoutine(EffectHello()); }  // the logo is there
  void CloseTutorial();
  void CancelTutorial();

  void ShowSample();

  Ref<CanvasGroup> logoFadeInTween, lblHello, lblcotans, groupBtn;
  float timetmp = 2;  // seconds of a fade
  std::function<void()> onShowMeStartGame;

 private:
  Routine EffectHello();
};
