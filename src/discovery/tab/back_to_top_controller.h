#pragma once

#include "engine/ui/controls.h"
#include "game.h"

namespace Orvane {

// Offers a way back to the start of a long list: its button comes when the player turns back towards the top.
class BackToTopController : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> backToTopButton;
  float scrollToTopDuration = 0.5f;  // seconds

  void OnBackToTop();

  void OnCreated() override;
  void OnDisabled() override { isScrolling_ = false; }
  void OnFrame() override;

 private:
  void OnScrolled(Vec2 position);
  Routine ScrollToTop();

  float beginDragPosition_ = 1;  // 1 is the top
  bool isDragged_ = false, isScrolling_ = false;
};

}  // namespace Orvane
