#pragma once

#include <memory>

#include "base/bus/singletons.h"
#include "config/framework/game_config_manager.h"

namespace Orvane {

// The template "Singleton": the services that outlast every scene, and the authored settings. It is there
// before the first scene has its first frame.
class Singleton : public Norq::Gdk::Utilities::SingletonMono<Singleton> {
 public:
  using ConfigAsset = Norq::GameConfig::GameConfigManager;

  // Made by itself when the game begins with a scene.
  static void Instantiate();

  static std::shared_ptr<ConfigAsset> GameConfigManager();
  static std::shared_ptr<Norq::GameConfig::FeatureConfig> FeatureConfig();
  // The service of a type among the holder's children, such as the ad manager; none where the game has none.
  template <class T>
  static T* Service() {
    const Ref<Singleton> holder = Instance();
    return holder ? holder->object().GetInChildren<T>(true) : nullptr;
  }

 protected:
  void Init() override;
};

}  // namespace Orvane
