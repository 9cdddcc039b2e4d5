/*
 * Runs effect components on the test's clock and checks when they end, how they scale and which
 * picture they show. Time passes through app.run alone, so the checks are placed just before and
 * just after the moments at which something should change.
 */
#include "ui/effects/effect_players.h"

#include "engine/app/test_app.h"
#include "ui/effects/small_animations.h"

TEST(Effects, GoWhenTheyAreOverAndPlayAgain) {
  TestApp app;
  SceneObject &sparks = SceneObject::Make("Sparks"), &stays = SceneObject::Make("Stays");
  sparks.Add<ParticleSystem>().duration = 2;
  sparks.Add<ParticlePlayBox>();
  Orvane::EnableEffectPlayer& player = stays.Add<Orvane::EnableEffectPlayer>();
  // With a duration of 2 s the sparks are still there at 1.9 s and gone at 2.1 s. The second round
  // shows that switching the object on again starts the time afresh.
  for (int round = 0; round < 2; ++round) {
    app.run(1.9);
    EXPECT_TRUE(sparks.IsActive());
    app.run(0.2);
    EXPECT_FALSE(sparks.IsActive());
    sparks.SetActive(true);
  }
  EXPECT_TRUE(stays.IsActive());
  player.Clear();
  EXPECT_FALSE(stays.IsActive());
}

TEST(Effects, GrowWithAllThatBelongsToThem) {
  TestApp app;
  SceneObject &root = SceneObject::Make("Root"), &child = SceneObject::Make("Child", &root);
  root.SetLocalPosition({1, 1});
  child.SetLocalPosition({1, 1});
  ParticleSystem &first = root.Add<ParticleSystem>(), &second = child.Add<ParticleSystem>();
  first.startSize = second.startSize = {1, 2};
  ParticleScaler::Scale(first, 2);
  // The scaled effect stays where it is and grows in place, while its child's offset and particle
  // size are doubled with it.
  EXPECT_EQ(root.LocalPosition(), Vec3(1, 1));
  EXPECT_EQ(child.LocalPosition(), Vec3(2, 2));
  EXPECT_EQ(second.startSize, Vec2(2, 4));
}

TEST(Effects, AButtonFlashesThroughItsPictures) {
  TestApp app;
  SceneObject &object = SceneObject::Make("Button"), &label = SceneObject::Make("Label");
  object.Add<UiRect>();
  const Image& image = object.Add<Image>();
  std::vector<Ref<Sprite>> pictures;
  for (int i = 0; i < 3; ++i) pictures.emplace_back(Sprite::Make(Texture::Make(1, 1, "1234")));
  // The label is not a child of the button, so a change of its scale can come through itemScale
  // alone.
  object.Add<FlashAnimationButton>([&](FlashAnimationButton& own) {
    own.listImage = pictures;
    own.itemScale = label;
  });
  app.run(1.1);
  EXPECT_EQ(image.sprite, pictures[0]);
  EXPECT_EQ(label.LocalScale().x, 1);
  app.run(0.15);
  EXPECT_EQ(image.sprite, pictures[1]);
  app.run(0.2);
  EXPECT_GT(label.LocalScale().x, 1.2f);
  app.run(0.5);
  EXPECT_EQ(label.LocalScale().x, 1);
}
