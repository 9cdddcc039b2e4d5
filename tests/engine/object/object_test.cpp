/*
 * Tests the life of scene objects, their places under a parent, copies and searches. Refs are the
 * thread through it: they turn empty when their object goes, and in a copied tree they point to
 * the copied parts. Several checks depend on whether a frame has passed, so the steps between them
 * belong to what is tested.
 */
#include "engine/object/object.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/describe.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

class Plain : public Component {};

// Ends its own object in the middle of its work.
class Fuse : public Component {
 public:
  std::string text = "still here, on the heap as it's long enough";
  std::string* seen = nullptr;
  void OnFrame() override {
    // Refs to this object are empty from here on, but the component has to stay in memory until
    // the hook returns, as the next line still reads its text.
    DestroyNow(object());
    *seen = text;
  }
};

TEST(Object, RefsAreEmptyAtOnceOrInTheNextFrame) {
  TestApp app;
  const Ref<SceneObject> now = SceneObject::Make("now"), later = SceneObject::Make("later"),
                         timed = SceneObject::Make("timed");
  const Ref<Plain> plain = now->Add<Plain>(), part = timed->Add<Plain>();
  // Takes its components along at once; using a Ref to one of them then throws.
  DestroyNow(*now);
  EXPECT_FALSE(now);
  EXPECT_FALSE(plain);
  EXPECT_THROW(plain->object(), DeadReference);

  // Destroy leaves the Ref alive until the next frame, yet the object is already inactive and no
  // search finds it, not even one that includes inactive ones.
  Destroy(*later);
  Destroy(*part);
  Destroy(*timed, 0.1f);
  EXPECT_EQ(later->name(), "later");
  EXPECT_FALSE(later->IsActiveInHierarchy());
  EXPECT_EQ(FindObject("later", true), nullptr);
  EXPECT_EQ(timed->Get<Plain>(), nullptr);
  app.step();
  EXPECT_FALSE(later);
  EXPECT_FALSE(part);
  EXPECT_TRUE(timed->components().empty());
  // 0.1 seconds are six frames: after five the object is still there.
  app.step(4);
  EXPECT_TRUE(timed);
  app.step();
  EXPECT_FALSE(timed);
}

TEST(Object, CodeStaysSafeInWhatItDestroys) {
  TestApp app;
  std::string seen;
  const Ref<Fuse> fuse = SceneObject::Make("bomb").Add<Fuse>([&](Fuse& f) { f.seen = &seen; });
  app.step();
  EXPECT_FALSE(fuse);
  EXPECT_THAT(seen, testing::StartsWith("still here"));
}

TEST(Object, ANewParentKeepsThePlaceInTheWorld) {
  TestApp app;
  SceneObject& parent = SceneObject::Make("parent");
  parent.SetLocalPosition({10, 0, 2});
  parent.SetLocalRotation(90);
  parent.SetLocalScale({2, 4});
  SceneObject& child = SceneObject::Make("child");
  child.SetLocalPosition({10, 6, 3});
  // The child stays at (10, 6) in the world. Seen from the parent that is (0, 6); turned back by
  // 90 degrees it becomes (6, 0), and divided by the scale (2, 4) it becomes (3, 0). The depth is
  // only subtracted: 3 - 2 = 1.
  child.SetParent(&parent);
  EXPECT_THAT(child.LocalPosition().x, FloatNear(3, 1e-5));
  EXPECT_THAT(child.LocalPosition().y, FloatNear(0, 1e-5));
  EXPECT_EQ(child.LocalPosition().z, 1);
  EXPECT_THAT(child.Position().y, FloatNear(6, 1e-5));
  EXPECT_EQ(child.Rotation(), 0);
  EXPECT_EQ(child.Scale(), (Vec2{1, 1}));
  // A parent can't go below its own child, which would close a ring.
  EXPECT_THROW(parent.SetParent(&child), std::logic_error);

  // A scale of 0 can't be divided by; the results have to stay finite.
  parent.SetLocalScale({0, 1});
  child.SetPosition({1, 2, 3});
  EXPECT_EQ(child.LocalPosition().x, 0);
  child.SetParent(nullptr);
  EXPECT_TRUE(std::isfinite(child.LocalScale().x));
}

// What a tile of the field is made of.
class Lane : public Component {
 public:
  int number = 0;
  Ref<Lane> neighbour;
  Ref<SceneObject> light, outside;
  // Stays -1 until the component wakes, then keeps the number it had at that moment.
  int wokeAs = -1;
  void OnCreated() override { wokeAs = number; }
};

TEST(Object, CopiesPointIntoThemselves) {
  TestApp app;
  SceneObject& outside = SceneObject::Make("outside");
  // Owned by the pointer and outside the running scene, so its components don't wake, however many
  // frames pass.
  const std::unique_ptr<SceneObject> original = SceneObject::MakeAsleep("field");
  original->SetLocalPosition({1, 2});
  SceneObject& light = SceneObject::Make("light", original.get());
  light.SetActive(false);
  Lane& second = SceneObject::Make("second", original.get()).Add<Lane>();
  Lane& first = original->Add<Lane>([&](Lane& lane) {
    lane.number = 3;
    lane.neighbour = second;
    lane.light = light;
    lane.outside = outside;
  });
  app.step();
  EXPECT_EQ(first.wokeAs, -1);

  outside.SetLocalPosition({10, 10});
  // Copies the component's whole object and returns the matching component. The local place is
  // kept, so the copy isn't moved back by the new parent's (10, 10).
  Lane& copy = Instantiate(first, &outside);
  EXPECT_EQ(copy.object().Path(), "outside/field");
  EXPECT_EQ(copy.object().LocalPosition(), Vec3(1, 2));
  // The fields were filled in before the copy woke.
  EXPECT_EQ(copy.wokeAs, 3);
  EXPECT_NE(copy.neighbour, &second);
  EXPECT_EQ(copy.neighbour->object().parent(), &copy.object());
  EXPECT_EQ(copy.light.Get(), copy.object().Find("light"));
  EXPECT_FALSE(copy.light->IsActive());
  // Only what lies inside the copied tree is pointed anew; a Ref to something outside keeps its
  // target.
  EXPECT_EQ(copy.outside, &outside);
  // A place given here is one in the world: 5 - 10 = -5.
  EXPECT_EQ(Instantiate(*original, Vec3(5, 5), &outside).LocalPosition(), Vec3(-5, -5));
}

TEST(Object, SearchesAnswerInTreeOrder) {
  TestApp app;
  SceneObject& a = SceneObject::Make("a");
  SceneObject& first = SceneObject::Make("twin", &a);
  SceneObject::Make("leaf", &SceneObject::Make("twin", &a)).tag = "green";
  SceneObject::Make("twin");
  EXPECT_EQ(FindObject("twin"), &first);
  // The first twin has no leaf, so the search must go on to the second instead of giving up.
  EXPECT_EQ(FindObject("a/twin/leaf"), a.FindBelow("leaf"));
  EXPECT_EQ(FindObjectWithTag("green")->Path(), "a/twin/leaf");
  first.SetActive(false);
  EXPECT_NE(FindObject("twin"), &first);
  EXPECT_EQ(FindObject("twin", true), &first);
  // Unlike FindObject, Find on an object also returns inactive children.
  EXPECT_EQ(a.Find("twin"), &first);
  // Too large an index means the last place, 1 of two children.
  first.SetSiblingIndex(99);
  EXPECT_EQ(first.SiblingIndex(), 1);
}

}  // namespace

// wokeAs isn't listed; OnCreated sets it anew in a copy.
DESCRIBE(Lane) {
  field("number", &Lane::number);
  field("neighbour", &Lane::neighbour);
  field("light", &Lane::light);
  field("outside", &Lane::outside);
}
