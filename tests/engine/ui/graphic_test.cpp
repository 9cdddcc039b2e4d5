/*
 * Checks pictures of the UI in two ways. One test reads the geometry an Image makes, without
 * stepping the app, and compares the shown part of the sprite with the size of the screen. The
 * other steps the app, takes a picture of the result and reads single pixels from it.
 */
#include "engine/ui/graphic.h"

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "picture.h"

using namespace engine;

TEST(Picture, OfARoomKeepsItsShapeOnEveryScreen) {
  TestApp app;
  SceneObject& room = SceneObject::Make("Room");
  UiRect& place = room.Add<UiRect>();
  Image& image = room.Add<Image>();
  image.sprite = LoadResource<Sprite>("room/phase0");
  image.fillsShape = true;
  // The last size repeats the first, so anything kept from the sizes between would show.
  for (const Vec2 screen : {Vec2(588, 1307), Vec2(588, 784), Vec2(588, 400), Vec2(588, 1307)}) {
    place.sizeDelta = screen;
    const Geometry& shape = image.Shape();
    const Rect bounds = shape.Bounds();
    EXPECT_EQ(Vec2(bounds.width, bounds.height), screen);

    const Vec2 low = shape.vertices[0].uv, high = shape.vertices[2].uv, whole = image.sprite->Size();
    // Each side is the screen length that one pixel of the sprite gets, across and upwards; equal
    // sides mean no distortion. The v coordinate falls from vertex 0 to vertex 2, hence low.y -
    // high.y.
    EXPECT_NEAR(screen.x / ((high.x - low.x) * whole.x), screen.y / ((low.y - high.y) * whole.y), 0.01f)
        << "a moon is an egg";
    EXPECT_LE(std::max({low.x, low.y, high.x, high.y}), 1) << "an edge is seen";
    EXPECT_GE(std::min({low.x, low.y, high.x, high.y}), 0);
  }
}

TEST(ClipArea, FadesWhatItHoldsNearItsEndsOnly) {
  TestApp app{{.screen = {100, 100}}};
  const Camera& camera = SceneObject::Make("Camera").Add<Camera>();
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  const auto make = [](const char* name, SceneObject& parent) -> SceneObject& {
    SceneObject& made = SceneObject::Make(name, &parent);
    made.Add<UiRect>().SetSize({400, 400});
    return made;
  };
  SceneObject& row = make("Row", canvas);
  ClipArea& ends = row.Add<ClipArea>();
  ends.fadeLeft = ends.fadeRight = 80;
  SceneObject& cover = make("Cover", row);
  const Ref<Sprite> white = Sprite::Make(Texture::Make(1, 1, "\xff\xff\xff\xff"));
  SceneObject& picture = make("Picture", cover);
  for (SceneObject* const one : {&cover, &picture}) one->Add<Image>().sprite = white;
  // Also when it lies in a mask, and in an area of its own.
  for (const char* const inside : {"a row", "a mask", "another area"}) {
    // The rounds build on each other: the cover keeps its mask when it gets an area of its own.
    picture.SetActive(inside != std::string_view("a row"));
    if (inside == std::string_view("a mask")) cover.Add<PictureMask>().showsPicture = false;
    if (inside == std::string_view("another area")) cover.Add<ClipArea>();
    app.step(2);
    const Picture seen = Picture::Take(app);
    // The row reaches from -200 to 200. At -160 a point is 40 of the 80 fading units inside, so
    // white shows at half, 128; at -115 it is 85 inside and full.
    for (const auto& [x, light] :
         {std::pair(-205, 0), {-160, 128}, {-115, 255}, {0, 255}, {115, 255}, {160, 128}, {205, 0}}) {
      const Vec2 at = camera.ToScreen(row.ToWorld({float(x), 0, 0})).XY();
      EXPECT_NEAR(int(seen.At(at).r), light, 12) << x << " in " << inside;
    }
  }
}
