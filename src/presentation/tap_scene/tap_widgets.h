#pragma once

#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/graphic.h"
#include "presentation/tap_scene/tap_area.h"

class ToggleOnOff : public TapArea {
  DESCRIBED;

 public:
  void OnFirstFrame() override;

 private:
  void OnTapped() override;
  Ref<SceneObject> onChild, offChild;
};

// Each tap shows the next of its objects.
class SwitchBackground : public TapArea {
 public:
  std::vector<Ref<SceneObject>> objectPool;
  int currentObject = 0;
  void OnFirstFrame() override { Show(); }

 protected:
  void OnTapped() override;
  void Show() const;
  static void ShowOne(const Ref<SceneObject>& one, bool isShown);
};

// The same by way of a short film from one to the other.
class SwitchBackgroundWithTransition : public SwitchBackground {
  DESCRIBED;

 public:
  void OnFirstFrame() override {}  // they stay as the scene has them

 private:
  void OnTapped() override;
  Routine ShowLater();
  Ref<SceneObject> transitionTemplate;  // with "bg_before" and "bg_after"
  RoutineHandle showing_;
};

// Marks in which quarter of the screen a finger went down, counted from the left.
class ScreenClickParticles : public TapArea {
 public:
  std::vector<Ref<SceneObject>> triggerObjects;

 private:
  void OnTapped() override {}
  void OnTappedElsewhere() override;
};

// A trail behind a finger, with a burst at both ends.
class MouseControlledParticles : public Component {
 public:
  Ref<ParticleSystem> initParticle, loopParticle, endParticle;
  void OnFrame() override;

 private:
  bool isDragging = false;
};

// Shows a background larger and out of focus in a frame.
class BackgroundZoomBlur : public Component {
 public:
  Ref<SpriteRenderer> originalBackground;
  Ref<Image> newRectangle;
  float blurSize = 0.02f, zoomFactor = 1.5f;
  void OnFirstFrame() override;
};
