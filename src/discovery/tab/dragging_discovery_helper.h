#pragma once

#include "engine/ui/controls.h"

// Beside a list of the discovery tab: the header goes as a finger moves the list on, and comes back with the
// list.
class DraggingDiscoveryHelper : public Component {
 public:
  void OnFrame() override;

 private:
  float way_ = 0;  // of the finger in one direction
  bool wasDragged_ = false;
};
