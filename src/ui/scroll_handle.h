#pragma once

#include "engine/ui/controls.h"

// Stands on a picture at the edge of a list that shows where in it the player is: seen while the list moves,
// and a little longer.
class ScrollHandle : public Component {
 public:
  void OnCreated() override;
  void OnFrame() override;

 private:
  void OnScrolled(Vec2 position);
  Image& Picture() const { return *object().Get<Image>(); }

  float scrollHandlerFadeDelay = 0;  // seconds
  bool stopHandlerAnim = true;
};
