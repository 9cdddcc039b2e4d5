/*
 * Feeds templates to the splash screen controller under three configurations and counts what lands
 * in its two containers. With the feature off nothing is made, and the effect needs its own flag
 * besides.
 */
#include "startup/splash_decorations.h"

#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/app/test_app.h"

TEST(SplashDecorations, ComeWithTheirFeature) {
  TestApp app;
  const Ref<Template> thing = LoadResource<Template>("templates/Snowfall");
  const struct {
    bool isOn, hasEffect;
    size_t objects, effects;
  } cases[] = {{false, true, 0, 0}, {true, false, 2, 0}, {true, true, 2, 1}};
  for (const auto& c : cases) {
    Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SplashScreenConfig.Read(
        Json::Object({{"_preferDefaultValue", true},
                      {"_defaultIsEnabledValue", c.isOn},
                      {"_defaultConfigValue", Json::Object({{"enable_effect", c.hasEffect}})}}));
    auto& splash = SceneObject::Make("Splash").Add<Orvane::FeatureSplashController>();
    splash._idleObjectContainer = SceneObject::Make("Objects");
    splash._bgEffectContainer = SceneObject::Make("Effects");
    splash.SetIdleObjectTemplate(thing);
    // Setting the same template again adds another object instead of replacing the first, so the
    // cases with the feature on expect 2, not 1.
    splash.SetIdleObjectTemplate(thing);
    splash.SetBgEffectTemplate(thing);
    EXPECT_EQ(splash._idleObjectContainer->children().size(), c.objects);
    EXPECT_EQ(splash._bgEffectContainer->children().size(), c.effects);
  }
}
