#pragma once

#include "base/bus/singletons.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

// Screens are drawn for a phone of 9:16. These adapt single objects to other ones, once: when they are made,
// enabled or first seen.

enum class ScaleScreenType : int32_t { FullHD = 0, Ipad = 1, Promax = 2 };

// Knows what kind of screen this is.
class DetectScreenSize : public Cantrel::SingletonMono<DetectScreenSize> {
 public:
  ScaleScreenType scaleScreenType = ScaleScreenType::FullHD;

  ScaleScreenType GetScreenType() const { return scaleScreenType; }
  static float DeviceDiagonalSizeInInches();
  void OnCreated() override;
};

class ScaleForIPad : public Component {
 public:
  std::vector<Ref<SceneObject>> listScaleObjects;
  void OnEnabled() override;
};

// Smaller on a tablet.
class ResizeTablet : public Component {
 public:
  static constexpr float TABLET_RATIO = 0.75f;
  float scaleSize = 0.8f;
  static bool Approximation(float a, float b, float tolerance) { return std::abs(a - b) < tolerance; }
  void OnFirstFrame() override;
};

// A scale for wider screens than a phone's, and one for longer.
class ScaleObjectRatio : public Component {
 public:
  Vec2 scale3_4{1, 1}, scale9_19{1, 1};
  void OnCreated() override;
};

class ScaleObjectByScreen : public Component {
 public:
  Vec2 vec_9_16{1, 1}, vec_9_18{1, 1}, vec_3_4{1, 1}, vec_2_3{1, 1}, vec_9_19{1, 1};
  bool useFullScale = false;  // a scale for each ratio, else only that of 9:18, on every longer screen
  void OnFirstFrame() override;
};

// Lower on a wide screen.
class MoveYByScreenRatio : public Component {
 public:
  void OnCreated() override;
};

// Keeps the foot of a tall background where it was drawn for.
class ScaleBGByScreenRatio : public Component {
 public:
  int width = 10927;
  Vec3 origin{0, 2527, 0};
  void OnEnabled() override;
};

// Makes a clipped panel as much higher as the screen is longer.
class AutoScaleNUIPanel : public Component {
 public:
  Ref<ClipArea> panel;  // none: the one beside it
  void OnCreated() override;
};

// The size of a button's effect.
class EffectButton : public Component {
 public:
  void OnEnabled() override;
};

class ScaleRectByRatio : public Component {
 public:
  enum class ScaleType : int32_t { Width = 0, Height = 1 };
  static constexpr float NORMAL_WIDTH = kLayoutSize.x;

  ScaleType _scaleType = ScaleType::Width;
  Ref<UiRect> _rectTransform;  // gets, by height, a share of the canvas's
  float _heighScaleFactor = 1;

  Vec2 GetScaleVector() const { return scale_; }  // by width
  void OnCreated() override;

 private:
  Vec2 scale_{1, 1};
};

// Keeps a picture at a multiple of its own size.
class ScaleWidthBox : public Component {
 public:
  float x = 1, y = 1;
  Ref<Image> img;  // none: the one beside it
  void OnFrame() override;
};
