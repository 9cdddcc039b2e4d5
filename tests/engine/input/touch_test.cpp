/*
 * Plays fingers on hit areas and compares the hooks that come. The listeners of a test all append
 * to one string, told, so it shows both who was reached and in what order. Finger calls only take
 * effect in the frames that follow, which is why each test steps the app before it looks.
 */
#include "engine/input/touch.h"

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"

using namespace engine;

namespace {

std::string told;

class FingerListener : public Component, public TouchTarget {
 public:
  void OnPressed(const Touch&) override { told += object().name() + " pressed, "; }
  void OnReleased(const Touch&) override { told += object().name() + " released, "; }
  void OnCancelled(const Touch&) override { told += object().name() + " cancelled, "; }
  void OnClicked(const Touch&) override { told += object().name() + " clicked, "; }
  void OnLeft(const Touch&) override { told += object().name() + " left, "; }
};

class TouchTest : public testing::Test {
 protected:
  TouchTest() {
    // The string outlives the fixture, so words of the test before would otherwise stay in it.
    told.clear();
    SceneObject::Make("Camera").Add<Camera>();
  }
  // A square of one unit around a place.
  SceneObject& MakeArea(const char* name, Vec3 place) {
    SceneObject& object = SceneObject::Make(name);
    object.SetPosition(place);
    object.Add<HitArea>();
    object.Add<FingerListener>();
    return object;
  }
  static Vec2 Screen(Vec2 world) { return Camera::Main()->ToScreen(world).XY(); }

  // Though declared last, it is built before the constructor's body runs, which already makes an
  // object.
  TestApp app;
};

}  // namespace

TEST_F(TouchTest, TheNearerAreaTakesThePressAndItsRelease) {
  MakeArea("far", {0, 0, 1});
  // The smaller z is nearer, even by about a ten-millionth.
  MakeArea("near", {0, 0, 0.9999999f});
  FingerDown(1, Screen({}));
  app.step();
  // Out of the unit square: the release still goes to the area that was pressed, but no click
  // comes.
  FingerMove(1, Screen({3, 3}));
  app.step();
  FingerUp(1);
  app.step();
  EXPECT_EQ(told, "near pressed, near left, near released, ");
}

TEST_F(TouchTest, OfEqualDepthsTheEarlierMadeTakesIt) {
  MakeArea("first", {});
  MakeArea("second", {});
  // Down and up fall between two frames, and neither may get lost.
  FingerDown(1, Screen({}));
  FingerUp(1);
  app.step(2);
  EXPECT_EQ(told, "first pressed, first released, first clicked, first left, ");
}

TEST_F(TouchTest, ThreeFingersPressThreeAreasAtOnce) {
  for (const float x : {-2.0f, 0.0f, 2.0f}) {
    MakeArea(x < 0 ? "a" : x > 0 ? "c" : "b", {x, 0});
    // The finger ids are -2, 0 and 2, so zero and negative ones have to work.
    FingerDown(int(x), Screen({x, 0}));
  }
  app.step();
  EXPECT_EQ(told, "a pressed, b pressed, c pressed, ");
  EXPECT_EQ(Fingers().size(), 3u);
}

TEST_F(TouchTest, APressOnNothingIsReported) {
  Vec2 where;
  inputEvents().pressedNothing.Add([&](Vec2 point) { where = point; });
  FingerDown(1, {10, 20});
  app.step();
  EXPECT_EQ(where, (Vec2{10, 20}));
}

TEST_F(TouchTest, SwitchingInputOffEndsAPressUnderWay) {
  MakeArea("tile", {});
  FingerDown(1, Screen({}));
  app.step();
  // The press ends as cancelled, not released, and the second finger reaches nobody.
  SetInputEnabled(false);
  FingerDown(2, Screen({}));
  app.step();
  EXPECT_EQ(told, "tile pressed, tile cancelled, tile left, ");
}
