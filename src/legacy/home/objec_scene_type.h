#pragma once

#include "home/menu/anim_swich_tab_controll.h"

// A tab of the older homes.
class ObjecSceneType : public Component {
 public:
  MergeSceneType type = MergeSceneType::NONE;
  Ref<AnimSwichTabControll> animSwich;  // none where its home slides it otherwise

  virtual void OnSet(const Any& /*data*/) {}
  // Slides in, or out to the side away from the new tab.
  void OnChangeScene(MergeSceneType newTab, MergeSceneType lastTab, bool isActive);
  void Place(float x);  // at once: 0 is in view
};
