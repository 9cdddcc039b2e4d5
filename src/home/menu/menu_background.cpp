/*
 * Loads a background and a particle effect for the configured season and hangs them into the menu.
 * On the first frame the configuration decides which of the two are wanted, and each gets a Load
 * routine of its own. Load waits, fills the season into the path and asks for the asset; on
 * success Place creates it and starts its particles one by one.
 */
#include "catalogue/assets/resources2.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/particles.h"
#include "engine/scene/scenes.h"
#include "home/asset_name.h"

namespace Orvane {

// Dresses the menu for the season.
class MenuBackground : public Component {
 public:
  Ref<SceneObject> _bg_vfx_container;
  std::string _artbackgroundPath = "mainmenu/prefabs/{0}_art_background";
  std::string _loopParticlePath = "mainmenu/prefabs/{0}_loop_particles";

  void OnFirstFrame() override;

 private:
  // What has come once in this run comes without delay.
  struct SeasonLoaded {
    bool background = false, effect = false;
  };
  // The member pointer picks which of the two flags this load reads and sets, so one routine
  // serves both assets.
  Routine Load(std::string pattern, std::string season, bool SeasonLoaded::*isLoaded, std::string what);
  Routine Place(Ref<Template> loaded);
};

}  // namespace Orvane

DESCRIBE(Orvane::MenuBackground) {
  field("_bg_vfx_container", &Orvane::MenuBackground::_bg_vfx_container).Required();
  field("_artbackgroundPath", &Orvane::MenuBackground::_artbackgroundPath);
  field("_loopParticlePath", &Orvane::MenuBackground::_loopParticlePath);
}

namespace Orvane {
namespace {

constexpr float kFirstSeasonWaits = 3;  // seconds

}  // namespace

void MenuBackground::OnFirstFrame() {
  const auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SeasonalUIConfig;
  if (!feature.IsEnabled()) return;
  const auto config = feature.Config();
  if (!config->EnableMenuBackground && !config->EnableMenuParticlesEffect) return;
  const std::string season = ToLower(config->Season);
  // The season becomes part of an asset path, so it is checked first. "Winter" leads to
  // "mainmenu/prefabs/winter_art_background".
  if (!IsAssetName(season)) return LogError("[MenuBackground] This is no season: " + config->Season);
  if (config->EnableMenuBackground)
    StartRoutine(Load(_artbackgroundPath, season, &SeasonLoaded::background, "art background"));
  if (config->EnableMenuParticlesEffect)
    StartRoutine(Load(_loopParticlePath, season, &SeasonLoaded::effect, "loop particle"));
}

Routine MenuBackground::Load(std::string pattern, std::string season, bool SeasonLoaded::*isLoaded,
                             std::string what) {
  if (PerRun<SeasonLoaded>().*isLoaded) {
    co_await NextFrame();
  } else {
    co_await Seconds(kFirstSeasonWaits);
  }
  // Only the first mark is replaced, and a pattern without one is used as it stands.
  if (const size_t mark = pattern.find("{0}"); mark != pattern.npos) pattern.replace(mark, 3, season);
  Resources2::Load_AssetBundle<Template>(pattern)
      .Set_OnComplete(this,
                      [this, isLoaded](Ref<Template> loaded) {
                        // Set on success only, so after a failed load the next attempt waits the
                        // full time again.
                        PerRun<SeasonLoaded>().*isLoaded = true;
                        StartRoutine(Place(loaded));
                      })
      .Set_OnError(this, [season, what](const std::string& error) {
        LogError("[MenuBackground] Failed to load " + what + " asset bundle seasonal theme id: " + season +
                 " \nError message: " + error);
      });
}

Routine MenuBackground::Place(Ref<Template> loaded) {
  co_await EndOfFrame();
  const Ref<SceneObject> made = Instantiate(*loaded, _bg_vfx_container.Get());
  made->SetActive(true);
  co_await NextFrame();
  // The object may be destroyed during a wait, so it and its number of children are checked on
  // each round.
  for (size_t i = 0; made && i < made->children().size(); ++i) {
    ParticleSystem* const particles = made->children()[i]->Get<ParticleSystem>();
    if (!particles) continue;
    particles->Play();
    // This spreads the starts over several frames; children without particles don't cost one.
    co_await EndOfFrame();
  }
}

}  // namespace Orvane
