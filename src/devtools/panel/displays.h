#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "game.h"

// One small line in a corner, over everything, that takes no touch. It isn't there until it is asked for.
template <class Display>
class CornerDisplay : public Component {
 public:
  static bool IsVisible();
  static void SetVisible(bool isVisible);
  Ref<Label> text;
};

// Frames a second, counted over half a second.
class FPS : public CornerDisplay<FPS> {
 public:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  double since_ = 0;
  int frames_ = 0;
};

// The fingers on the screen: how many, and where.
class GMTouchCount : public CornerDisplay<GMTouchCount> {
 public:
  std::vector<Ref<SceneObject>> touchImgImages;
  void OnEnabled() override { shown_ = -1; }
  void OnFrame() override;

 private:
  int shown_ = -1;
};

// What the game has taken of the heap, and what it uses of that.
class MemoryControll : public CornerDisplay<MemoryControll> {
 public:
  void OnEnabled() override { next_ = 0; }
  void OnFrame() override;

 private:
  double next_ = 0;
};
