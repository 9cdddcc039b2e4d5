#include "engine/ui/graphic.h"

#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"

using namespace engine;

TEST(Picture, OfARoomKeepsItsShapeOnEveryScreen) {
  TestApp app;
  SceneObject& room = SceneObject::Make("Room");
  UiRect& place = room.Add<UiRect>();
  Image& image = room.Add<Image>();
  image.sprite = LoadResource<Sprite>("room/phase0");
  image.fillsShape = true;
  for (const Vec2 screen : {Vec2(588, 1307), Vec2(588, 784), Vec2(588, 400), Vec2(588, 1307)}) {
    place.sizeDelta = screen;
    const Geometry& shape = image.Shape();
    const Rect bounds = shape.Bounds();
    EXPECT_EQ(Vec2(bounds.width, bounds.height), screen);

    const Vec2 low = shape.vertices[0].uv, high = shape.vertices[2].uv, whole = image.sprite->Size();
    EXPECT_NEAR(screen.x / ((high.x - low.x) * whole.x), screen.y / ((low.y - high.y) * whole.y), 0.01f)
        << "a moon is an egg";
    EXPECT_LE(std::max({low.x, low.y, high.x, high.y}), 1) << "an edge is seen";
    EXPECT_GE(std::min({low.x, low.y, high.x, high.y}), 0);
  }
}
