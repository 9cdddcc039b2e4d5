#pragma once

#include <unordered_map>
#include <vector>

#include "engine/draw/camera.h"
#include "game.h"

// Stands on the root object of a scene that opens as a screen or popup. The scene's cameras show that scene
// only, and canvases that name no camera are shown by the front one. A scene without a camera gets one.
class SSRoot : public Component {
 public:
  std::vector<Ref<Camera>> m_Cameras;                           // none: all below
  std::unordered_map<const Camera*, bool> AllCameraClearFlags;  // whether each clears, as authored

  void OnCreated() override;
  void OnDestroyed() override;
  // Once the whole scene is awake.
  virtual void Report();
};

// For a scene that is there only to take the place of others: it goes as soon as it has come.
class SSRootAutoDestroy : public SSRoot {
 public:
  void Report() override;
};
