#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "game.h"

enum class ScaleToFillRule : int32_t {
  Default,         // covers the view, without changing its shape
  FollowScaleX,    // as wide as the view; a lower one stands at its foot
  FollowXFillYUp,  // as wide as the view, as high as it was
  FitXY,           // as wide and as high as the view
};

// Scales a background so that it fills what a camera sees.
class ScaleToFill : public Component {
 public:
  std::vector<Ref<SpriteRenderer>> spriteRenderers;  // of the background
  ScaleToFillRule scaleRule = ScaleToFillRule::Default;
  Ref<Camera> mainCam;  // none: it stays as it is
  Event<> OnSizeChanged;
  Vec2 sizeViewPort;  // what the camera saw at the last scaling, and a little more

  void SetupDefaultSize();  // measures the background; the first scaling does it too
  void Scale();
  Vec2 GetCurrentScale() const { return object().LocalScale(); }

  void OnFirstFrame() override;

 private:
  Routine ScaleAfterFrame();
  void MoveDown(float way);

  Vec2 size_, originalScale_{1, 1};  // as it was measured
  bool isMeasured_ = false;
  float movedDown_ = 0;
};

// Makes other objects grow with each change of a background.
class ScaleEffectFlowScaleFill : public Component {
 public:
  Ref<ScaleToFill> target;
  std::vector<Ref<SceneObject>> scales;
  void OnCreated() override;
};

// As wide as a sprite.
class ScaleFitTile : public Component {
 public:
  Ref<SpriteRenderer> Target;
  float Width = 1;  // of this object at scale 1
  float WidthRatio = 1;
  void OnFirstFrame() override;
};
