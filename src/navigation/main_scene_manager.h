#pragma once

#include "navigation/screen_stack/ss_scene_manager.h"

namespace Cantrels {

// The screen stack of the main scene. It begins with the splash screen.
class DururIviroduzoSceneManager : public SSSceneManager {
 public:
  Ref<SceneObject> GMtool, GMApprovalProcess;  // the developers' panels

  void OnFirstSceneLoad() override;
  // Answers the tool's component, or none.
  Component* ShowGM(bool show);
  void ShowGMApprovalProcess();
};

}  // namespace Cantrels
