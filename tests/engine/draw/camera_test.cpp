/*
 * Checks the camera's conversions between world and screen, which scene tree it shows, and how
 * places in a window map to the drawn screen. Each test starts a TestApp before it makes objects
 * or sets a screen. The first two rest on a screen of 720 by 1280, whose middle is {360, 640}.
 */
#include "engine/draw/camera.h"

#include "engine/app/test_app.h"
#include "engine/draw/screen.h"
#include "engine/input/touch.h"

using namespace engine;

namespace {

TEST(Camera, ConvertsBetweenWorldAndScreen) {
  TestApp app({.screen = {720, 1280}});
  Camera& camera = SceneObject::Make("Camera").Add<Camera>();
  camera.object().SetPosition({100, 5000, -10});
  EXPECT_FLOAT_EQ(camera.WorldRect().height, 19.2f);
  EXPECT_FLOAT_EQ(camera.WorldRect().width, 10.8f);
  // The camera's own place falls on the middle of the screen, and z becomes the distance from it:
  // -1 - (-10) = 9.
  EXPECT_EQ(camera.ToScreen({100, 5000, -1}), (Vec3{360, 640, 9}));
  for (const float turned : {0.0f, 30.0f}) {
    camera.object().SetRotation(turned);
    const Vec3 back = camera.ToWorld(camera.ToScreen({102, 5003}).XY());
    EXPECT_NEAR(back.x, 102, 1e-3);
    // Floats near 5000 lie about 0.0005 apart, so y gets more room than x.
    EXPECT_NEAR(back.y, 5003, 2e-3);
  }
}

TEST(Camera, MayShowOneTreeOnly) {
  TestApp app({.screen = {720, 1280}});
  SceneObject &hall = SceneObject::Make("Hall"), &popup = SceneObject::Make("Popup");
  SceneObject::Make("Key", &hall).Add<HitArea>();
  Camera &below = hall.Add<Camera>(), &above = popup.Add<Camera>();
  below.only = hall;
  above.only = popup;
  // The higher camera looks at the same place, but its tree has no HitArea, so the one hit must
  // come through the lower.
  above.depth = 1;
  const std::vector<TouchHit> hits = HitsAt({360, 640});
  ASSERT_EQ(hits.size(), 1u);
  EXPECT_EQ(hits[0].camera, &below);
}

TEST(Screen, KeepsItsShapeInAWindowOfAnySize) {
  TestApp app;
  struct Case {
    Vec2 window, upperLeft, lowerRight;  // of the view in the window
  };
  // The view takes the largest scale that fits: for 1000 by 640 that is min(1000 / 720, 640 /
  // 1280) = 0.5, which leaves (1000 - 360) / 2 = 320 at each side. Window y runs down and screen y
  // runs up.
  for (const auto& [window, upperLeft, lowerRight] :
       {Case{{360, 640}, {0, 0}, {360, 640}}, Case{{1000, 640}, {320, 0}, {680, 640}},
        Case{{360, 1000}, {0, 180}, {360, 820}}}) {
    SetFakeScreen({720, 1280}, {}, 320, window);
    EXPECT_EQ(WindowToScreen(upperLeft), (Vec2{0, 1280}));
    EXPECT_EQ(WindowToScreen(lowerRight), (Vec2{720, 0}));
  }
  // The splash lowers the size that is drawn; a press stays where it is seen.
  SetRenderSize(640, 1136);
  EXPECT_EQ(ScreenSize(), (Vec2{640, 1136}));
  EXPECT_EQ(WindowToScreen({360, 820}), (Vec2{640, 0}));
}

}  // namespace
