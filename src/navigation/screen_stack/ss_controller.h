#pragma once

#include <functional>
#include <string>

#include "engine/draw/camera.h"
#include "game.h"

class SSController;
using SSCallBackDelegate = std::function<void(SSController&)>;

// What a scene does about music when it opens.
enum class Bgm : int32_t { NONE = 0, SAME = 1, PLAY = 2, CUSTOM = 3 };

// The base of every screen and popup that is a scene: one stands on its root or below.
//
// When it is new:        onActive, OnSet, OnFocus(true), OnShow, OnEnableFS in its first frame.
// Again, from the cache: onActive, OnEnableFS, OnSet, OnFocus(true), OnShow.
// Leaving:               OnFocus(false), OnHide, onDeactive.
// Under a popup:         OnFocus(false), and OnFocus(true) when that has closed.
//
// OnFocus(true) and OnShow come when it has moved in, so a popup with a motion has its first frame before.
class SSController : public Component {
 public:
  SSCallBackDelegate OnActive, OnDeactive;  // of the present opening, each called once

  Bgm BgmType = Bgm::NONE;
  std::string BgmName;
  std::string CurrentBgm;
  bool IsCache = true;  // stays loaded after it has closed
  // Whether its cameras and canvases take their place by the layer on which it opens.
  bool shouldChangeCanvasOrder = true;
  bool ShouldChangeCanvasOrder() const { return shouldChangeCanvasOrder; }
  bool IsStarted = false;
  Vec3 DefaultPosition;
  struct OverrideCameraDepth {
    Ref<Camera> cam;
    int depth = 0;
  };
  OverrideCameraDepth OverrideCamDepth;  // forced after all others

  void OnFirstFrame() override;
  void OnEnabled() override;

  virtual void OnStartWithoutSceneManager() {}  // started on its own, as a scene to look at
  virtual void OnEnableFS() {}                  // each time it is active, from the first frame on
  virtual void OnSet(const Any& /*data*/) {}    // what the opener hands over
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual void OnFocus(bool /*isFocus*/) {}
  virtual void OnKeyBack();    // closes the top popup, if any
  virtual void OnClose();      // closes the top popup or added screen
  virtual void OnBackScene();  // opens the screen before this one
};
