/*
 * Dresses the start screen from the game's configuration: a background picture, an idle object and
 * an effect. Both components act on their first frame, and what isn't configured or set leaves the
 * scene as it was.
 */
#include "startup/splash_decorations.h"

#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/game_info.h"
#include "engine/data/describe.h"

DESCRIBE(Orvane::Background) {}
DESCRIBE(Orvane::FeatureSplashController) {
  // Only the containers are required; a missing template just adds nothing.
  field("_idleObjectContainer", &Orvane::FeatureSplashController::_idleObjectContainer).Required();
  field("_bgEffectContainer", &Orvane::FeatureSplashController::_bgEffectContainer).Required();
  field("idleObject", &Orvane::FeatureSplashController::idleObject);
  field("bgEffect", &Orvane::FeatureSplashController::bgEffect);
}

namespace Orvane {
namespace {

const auto& SplashFeature() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SplashScreenConfig;
}

void Decorate(const Ref<Template>& decoration, const Ref<SceneObject>& place) {
  // The copy is switched on explicitly, so a template that is kept inactive still shows.
  if (decoration) Instantiate(*decoration, place.Get()).SetActive(true);
}

}  // namespace

void Background::OnFirstFrame() {
  const auto& info = *Norq::GameConfig::GameConfigManager::Shared().GameInfo;
  if (_backgroundImage && info.SplashBackgroundSprite) _backgroundImage->sprite = info.SplashBackgroundSprite;
}

void FeatureSplashController::SetIdleObjectTemplate(const Ref<Template>& object) {
  if (SplashFeature().IsEnabled()) Decorate(object, _idleObjectContainer);
}
void FeatureSplashController::SetBgEffectTemplate(const Ref<Template>& effect) {
  // The effect has a switch of its own within the feature: with the feature on and EnableEffect
  // off, the idle object comes alone.
  if (SplashFeature().IsEnabled() && SplashFeature().Config()->EnableEffect)
    Decorate(effect, _bgEffectContainer);
}

void FeatureSplashController::OnFirstFrame() {
  SetIdleObjectTemplate(idleObject);
  SetBgEffectTemplate(bgEffect);
}

}  // namespace Orvane
