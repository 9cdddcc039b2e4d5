/*
 * Checks when singletons are made, which of them outlive their scene or game, and which one stays
 * when there are two. Most are components on scene objects, so destroying the object ends the
 * instance, while Purse and Challenge are plain objects. Mourner asks for instances during
 * teardown, when nothing new may be left behind.
 */
#include "base/bus/singletons.h"

#include <thread>

#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"

namespace {

struct Radio : MonoSingleton<Radio> {
  int volume = 0;
  Ref<Radio> found;
  // Asks for the instance while it is still being made. It must find itself here rather than start
  // a second one.
  void OnCreated() override { found = Instance(); }
};
struct Stage : Cantrel::SingletonMono<Stage> {};
struct Archive : SingletonMonoDontDestroy<Archive> {};
struct Purse : Cantrel::Singleton<Purse> {
  int coins = 0;
};
struct Holder : Norq::Gdk::Utilities::SingletonMono<Holder> {
  int inits = 0;
  void Init() override { ++inits; }
};
class Challenge : public Norq::Gdk::Utilities::SingletonBase<Challenge> {
  // The constructor is private, so the base needs this to make the instance.
  friend class Norq::Gdk::Utilities::SingletonBase<Challenge>;
  Challenge() = default;
};

// Asks for services while everything is taken down.
struct Mourner : Component {
  void OnDestroyed() override {
    if (Radio::IsInstanceValid()) EXPECT_TRUE(Radio::Instance());
    Radio::Instance();
    Stage::Instance();
  }
};

}  // namespace

TEST(Singletons, AreFoundElseMadeAndMadeAgainOnceTheyDied) {
  TestApp app;
  SceneObject::Make("old radio").Add<Radio>().volume = 7;
  // The component placed by hand is adopted, whatever its object is called.
  EXPECT_EQ(Radio::Instance()->volume, 7);
  DestroyNow(Radio::Instance()->object());
  EXPECT_FALSE(Radio::IsInstanceValid());
  EXPECT_EQ(Radio::Instance()->object().name(), "Radio");
  EXPECT_EQ(Radio::Instance()->found, Radio::Instance());
  // With false, a missing instance is reported as null and not made.
  EXPECT_EQ(Stage::GetInstance(false), nullptr);
  EXPECT_EQ(Stage::Instance()->object().name(), "[@Stage]");
  EXPECT_EQ(FindAllOfType<Radio>().size(), 1u);
}

TEST(Singletons, OutlastTheirSceneOnlyWhenTheyShould) {
  TestApp app;
  Radio::Instance()->volume = 3;
  Archive::Instance();
  Stage::Instance();
  SceneObject::Make("mourner").Add<Mourner>();
  UnloadScene(*ActiveScene());
  app.step(2);
  EXPECT_TRUE(Archive::IsInstanceValid());
  EXPECT_EQ(Radio::Instance()->volume, 3);
  EXPECT_FALSE(Stage::IsInstanceValid());
  // Mourner asked for Stage while the scene was unloading, and no new Stage may come of it.
  EXPECT_TRUE(FindAllOfType<Stage>(true).empty());
}

TEST(Singletons, StartAnewWithEachGame) {
  TestApp app;
  Purse::Instance()->coins = 5;
  Radio::Instance()->volume = 5;
  Challenge* const challenge = Challenge::Instance();
  EXPECT_EQ(challenge, Challenge::Instance());
  // A second Dispose does nothing more, and the next request makes a new instance.
  challenge->Dispose();
  challenge->Dispose();
  EXPECT_NE(Challenge::Instance(), challenge);
  SceneObject::Make("mourner").Add<Mourner>();
  app.restart();
  EXPECT_FALSE(Radio::IsInstanceValid());
  EXPECT_EQ(Purse::Instance()->coins, 0);
  EXPECT_EQ(app.logged("Mourner"), 0);
}

TEST(Singletons, TheFirstInASceneWins) {
  TestApp app;
  // Holder is not made on demand: it has no instance until a scene object carries one.
  EXPECT_FALSE(Holder::Instance());
  Holder& first = SceneObject::Make("first").Add<Holder>();
  SceneObject::Make("second").Add<Holder>();
  app.step();
  EXPECT_EQ(Holder::Instance(), &first);
  // The second holder is gone after one step, and Init ran once on the first.
  EXPECT_EQ(FindAllOfType<Holder>().size(), 1u);
  EXPECT_EQ(first.inits, 1);
}

TEST(Singletons, ThreadsShareOne) {
  TestApp app;
  std::array<Challenge*, 8> seen{};
  {
    // The threads join at the end of this block, so each slot is written before the loop below
    // reads it.
    std::vector<std::jthread> threads;
    for (Challenge*& mine : seen) threads.emplace_back([&mine] { mine = Challenge::Instance(); });
  }
  for (Challenge* mine : seen) EXPECT_EQ(mine, seen[0]);
}
