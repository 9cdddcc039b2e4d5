/*
 * Checks when an optional effect is available and how it is wired into a scene once made. An
 * effect needs both its entry in the inclusion table and its feature flag, and the flags count
 * only after FetchFeaturesEnableStatus(). The instantiator then makes the template and fills the
 * fields described as injectable from its table of dependencies.
 */
#include "config/framework/offload_features_instantiator.h"
#include "engine/data/describe.h"
#include "engine/ui/canvas.h"
#include "shipped.h"

namespace {

// An effect whose template is made without knowing the scene.
class Sparks : public Component {
 public:
  Ref<SceneObject> stage;
  Ref<Canvas> canvas;
  Ref<UiRect> place;
};
// Adds nothing of its own, so the test shows that fields described in a base class are filled in a
// derived component too.
class ColdSparks : public Sparks {};

}  // namespace

DESCRIBE(Sparks) {
  Injectable(field("stage", &Sparks::stage), "stage");
  // Without a key the field is matched by type: the table offers two objects with a Canvas, and
  // the earlier entry, "front", is taken.
  Injectable(field("canvas", &Sparks::canvas));
  Injectable(field("place", &Sparks::place), "nowhere");
}
DESCRIBE(ColdSparks) {
  base<Sparks>();
}

namespace {

class OffloadFeatures : public Shipped {
 protected:
  // The files must be shipped before Start(). They cover each way to fall short: LaneTapVFX is
  // included but has no flag switched on here, and StartNoteExplosionVFX is left out of the build
  // while the StartExplode flag is on.
  TestApp& Begin() {
    Ship("FeatureConfig.json", R"({"AccuracyText": {"_defaultIsEnabledValue": true},
                                   "StartExplode": {"_defaultIsEnabledValue": true}})");
    Ship("OffloadFeaturesInclusionSettings.json",
         R"({"inclusionTable": {"AccuracyTextVFX": {"isIncluded": true}, "LaneTapVFX": {"isIncluded": true},
                                "StartNoteExplosionVFX": {"isIncluded": false}}})");
    Ship("templates/Sparks.xml", R"(<Object name="Sparks"><ColdSparks/></Object>)");
    return Start();
  }
};

}  // namespace

TEST_F(OffloadFeatures, AreThereWhenTheBuildHasThemAndTheirFlagIsOn) {
  const TestApp& app = Begin();
  OffloadFeaturesManager& effects = *OffloadFeaturesManager::Instance();
  using enum OffloadFeatureType;
  EXPECT_FALSE(effects.IsIncludedAndEnabled(AccuracyTextVFX)) << "the flags aren't read yet";
  effects.FetchFeaturesEnableStatus();
  EXPECT_TRUE(effects.IsIncludedAndEnabled(AccuracyTextVFX));
  for (const OffloadFeatureType type : {None, LoadingScreenVFX, LaneTapVFX, StartNoteExplosionVFX}) {
    EXPECT_FALSE(effects.IsIncludedAndEnabled(type)) << EnumName(type);
  }
  EXPECT_TRUE(app.problems().empty());
}

TEST_F(OffloadFeatures, AreMadeInTheSceneAndFindTheirWayInIt) {
  TestApp& app = Begin();
  OffloadFeaturesManager::Instance()->FetchFeaturesEnableStatus();
  SceneObject& scene = SceneObject::Make("Scene");
  SceneObject& stage = SceneObject::Make("Stage", &scene);
  const Ref<Canvas> front = SceneObject::Make("Front", &scene).Add<Canvas>();
  SceneObject& back = SceneObject::Make("Back", &scene);
  back.Add<Canvas>();
  for (const OffloadFeatureType type :
       {OffloadFeatureType::LaneTapVFX, OffloadFeatureType::StartNoteExplosionVFX,
        OffloadFeatureType::AccuracyTextVFX}) {
    // All three makers share one template, so the single effect found below can only come from the
    // type that is available.
    SceneObject::Make("Maker", &scene).Add<OffloadFeaturesInstantiator>([&](auto& maker) {
      maker._featureType = type;
      maker._prefabReference = "templates/Sparks";
      maker._instantiateOnStartup = true;
      maker._dependenciesTable = {{"stage", stage}, {"front", front->object()}, {"back", back}};
    });
  }
  app.run(0.1);
  const std::vector<Sparks*> made = scene.GetAllInChildren<Sparks>();
  ASSERT_EQ(made.size(), 1u);
  // The effect is placed beside its maker, under the same parent, not below it.
  EXPECT_EQ(made[0]->object().parent(), &scene);
  EXPECT_EQ(made[0]->stage, &stage);
  EXPECT_EQ(made[0]->canvas, front);
  // A key missing from the table leaves that field empty and logs one line naming the derived
  // class. The other two fields are filled all the same.
  EXPECT_FALSE(made[0]->place);
  EXPECT_EQ(app.logged("[DI] No dependency found for UiRect (key: 'nowhere') in ColdSparks.place"), 1);
}
