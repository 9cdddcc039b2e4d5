#pragma once

#include "base/bus/message_bus.h"

// On the field's camera: a plain green room, from which tiles can be cut out of a film. Only developers see
// it.
class GreenBackground : public Component {
 public:
  void OnEnabled() override;

 private:
  void CheckAndChangeBGGreen(Message&) { Show(); }
  void Show();

  Ref<SceneObject> green_;
};
