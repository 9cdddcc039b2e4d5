#pragma once

#include "engine/ui/controls.h"

// The switch by which a room starts by itself. It shows what the room says, whatever is pressed; while the
// host's wish is on its way it waits, for a while.
class AutoStartModeController : public Component {
 public:
  Ref<Toggle> checkboxObj;
  Ref<SceneObject> loadingSwitchMode;
  Event<> pressed;

  void InitMode(bool isOn);
  void LoadingWhenSwitchMode();
  bool IsProgressing() const { return isProgressing; }
  void OnSwitched(bool isOn);

 private:
  Routine IETimeOutRequest();
  bool isProgressing = false;
  bool m_auto = true;  // as the room has it
};
