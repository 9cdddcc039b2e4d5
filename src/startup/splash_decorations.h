#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/graphic.h"

namespace Orvane {

// Shows the game's picture for the start, if it has one.
class Background : public Component {
 public:
  void OnCreated() override { _backgroundImage = object().Get<Image>(); }
  void OnFirstFrame() override;

 private:
  Ref<Image> _backgroundImage;
};

// What dresses the start while that feature is on. Each template that is set stands there once more.
class FeatureSplashController : public Component {
 public:
  Ref<SceneObject> _idleObjectContainer, _bgEffectContainer;
  Ref<Template> idleObject, bgEffect;  // those of the scene

  void SetIdleObjectTemplate(const Ref<Template>& object);
  void SetBgEffectTemplate(const Ref<Template>& effect);
  void OnFirstFrame() override;
};

}  // namespace Orvane
