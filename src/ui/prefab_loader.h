#pragma once

#include "engine/scene/scenes.h"
#include "game.h"

// Loads a heavy part of a screen when it is first needed.
class PrefabLoader : public Component {
 public:
  std::string PrefabPathName;  // of a constant in GameConst::ResourcesPath
  Ref<SceneObject> Parent;

  using Loaded = std::function<void(SceneObject* part)>;
  // Calls back with the part: at once when it is there, else once it has come, or without one when it can't.
  void Load(Loaded callback = {});

  bool isLoaded() const { return bool(target_); }
  SceneObject* Target() const { return target_.Get(); }

 private:
  void OnLoaded(Ref<Template> loaded);
  void TriggerCallback();

  Event<SceneObject*> OnEndLoad_;
  Ref<SceneObject> target_;
  bool loading_ = false;
};
