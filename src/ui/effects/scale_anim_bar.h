#pragma once

#include "engine/time/tween.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

// The light under a row of tabs: it stretches towards the tab that was tapped, and shrinks into it.
class ScaleAnimBar : public Component {
 public:
  static constexpr float TIME_EFFECT = 0.15f;  // seconds, each way
  Ref<UiRect> rectTransform;                   // the bar; none: its own
  Ref<UiRect> cacheFitWidth;                   // what it is as wide as, at rest; none: as it was made

  void PlayAnim(float x, float y);  // the place of the tab beside it
  void PlaceAt(float x);            // the same at once
  void OnCreated() override;

 private:
  Tween Move(Vec2 to, Ease ease);
  void SetEdges(Vec2 leftAndRight);
  float width_ = 0;
  Vec2 from_, to_, last_;  // left and right edges: of this way, and of the next
};
