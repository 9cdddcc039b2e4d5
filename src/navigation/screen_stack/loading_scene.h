#pragma once

#include "navigation/screen_stack/ss_controller.h"

// The two looks of the loading overlay.
class LoadingSceneState : public Component {
 public:
  Ref<SceneObject> circleLoading, blurBG, lockBG;

  void ShowLoadingScene();
  void ShowLockScene();  // takes the back key too

 private:
  void Show(bool isLocked);
};

class LoadingSceneController : public SSController {};
