#pragma once

#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "game.h"

// Shows and hides a panel, at once or over some time. It does nothing before the panel was first seen, so
// panels that have one start active.
class CanvasGroupController : public Component {
 public:
  void ToggleOnOff(bool isON, bool affectGameObj = false);
  // Takes input, or none, from the start on; a panel that `affectGameObj` hides goes at the end.
  void ToggleFadeOnOff(bool isON, float timer, bool affectGameObj = false);

  bool isON() const { return group_ && group_->interactable; }
  bool isVisible() const { return group_ && group_->alpha > 0; }
  float CanvasWidth() const { return group_ ? RectOf(object()).Width() : 0; }

  void OnEnabled() override;

 private:
  void Take(bool isON);
  Ref<CanvasGroup> group_;  // none until it is first enabled
};

// Gives the grid beside it two columns of squares.
class ResizeItemWithGroup : public Component {
 public:
  static constexpr float SPACE = 30;
  void OnFirstFrame() override { StartRoutine(Resize()); }

 private:
  Routine Resize();
};

// Its least width is a share of its parent's.
class LayoutElementWithPercent : public LayoutElement {
 public:
  Ref<UiRect> rectParrent;  // none: the parent's
  float MinWidth() const override;
};

// Places the children below each other, and makes a rectangle as high as all of them.
class MyContent : public Component {
 public:
  int padding = 10;
  Ref<UiRect> rectContent;
  void RefreshUI();
};
