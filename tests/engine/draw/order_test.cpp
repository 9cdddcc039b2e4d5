/*
 * Draws small scenes of coloured squares and reads single pixels back to see which square lies on
 * top. The fixture sets up the sorting layers, a camera and a white texture that each square
 * tints. Square adds a renderer to the scene, and Seen steps the app, takes a picture and looks up
 * the pixel at a place in the world. Other tests ask the renderer or the frame's counts instead,
 * so they need a step or a drawn frame before the question.
 */
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "picture.h"

using namespace engine;
using namespace std::string_literals;

namespace {

// Squares of one unit in a plain colour, all over each other at a place.
class DrawOrder : public testing::Test {
 protected:
  DrawOrder() {
    SetSortingLayers({"Below", "Default", "TopLayer"});
    // Size is half the height of the view, so 8 units fill 160 pixels: 20 pixels to a unit, and
    // 2.25 units to each side of the middle.
    camera.size = 4;
    white = Sprite::Make(Texture::Make(1, 1, "\xff\xff\xff\xff"), {0.5f, 0.5f}, 1);
  }
  SpriteRenderer& Square(Colour32 colour, Vec3 place = {}, std::string_view layer = "Default",
                         int order = 0) {
    auto& square = SceneObject::Make("Square").Add<SpriteRenderer>();
    square.sprite = white;
    square.colour = colour;
    square.sortingOrder = order;
    square.SetSortingLayer(layer);
    square.object().SetPosition(place);
    return square;
  }
  // Each call moves the game on by a frame, so changes made before it are in the picture.
  Colour32 Seen(Vec2 place) {
    app.step();
    return Picture::Take(app).At(camera.ToScreen(place).XY());
  }

  const Colour32 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255};
  // Members are made in the order in which they stand, and the camera's object needs a running
  // app, so this one comes first.
  TestApp app{{.screen = {90, 160}}};
  Camera& camera = SceneObject::Make("Camera").Add<Camera>();
  Ref<Sprite> white;
};

TEST_F(DrawOrder, LayerThenOrderThenDepthThenTheNewer) {
  // Each square that should lose is better in a lesser rule: red has the lowest order and the
  // farthest place here, yet its layer wins.
  Square(kRed, {0, 0, -5}, "TopLayer", -3);
  Square(kGreen, {0, 0, -9}, "Default", 100);
  Square(kBlue, {0, 0, -9}, "Below", 200);
  EXPECT_EQ(Seen({0, 0}), kRed);

  Square(kRed, {1, 2, -5}, "Default", 2);
  Square(kGreen, {1, 2, 0}, "Default", 3);
  EXPECT_EQ(Seen({1, 2}), kGreen);

  // Layer, order and depth are all equal, so only the age decides.
  Square(kRed, {-1, 2});
  Square(kGreen, {-1, 2});
  EXPECT_EQ(Seen({-1, 2}), kGreen);
}

TEST_F(DrawOrder, TellsTinyStepsOfDepthApartInEveryFrame) {
  constexpr float kStep = 1e-7f;
  // 7 and 30 share no factor, so each of the 30 depths comes up once, and in an order unlike that
  // of making.
  for (int i = 0; i < 30; ++i) Square(i == 17 ? kGreen : kRed, {0, 0, float((i * 7 + 16) % 30) * kStep});
  // The 17th lies at (17 * 7 + 16) % 30 = 15 steps; what is nearer goes away one by one.
  for (SpriteRenderer* square : FindAllOfType<SpriteRenderer>()) {
    if (square->object().Position().z < 14.5f * kStep) square->SetEnabled(false);
  }
  // One right frame could be luck; the order must also stay the same from frame to frame.
  for (int frame = 0; frame < 5; ++frame) EXPECT_EQ(Seen({0, 0}), kGreen);
}

TEST_F(DrawOrder, TheHigherCameraDrawsOverAllOfTheLower) {
  auto& above = SceneObject::Make("Above").Add<Camera>();
  above.size = 4;
  above.depth = 10;
  above.clears = false;
  // Each camera sees one object layer: this one sees bit 5 with the green square, the other sees
  // bit 0 with the red. Green is behind red by sorting layer, order and depth, so only the order
  // of the cameras can bring it to the top.
  above.layers = 1u << 5;
  camera.layers = 1;
  Square(kRed, {}, "TopLayer", 50);
  SpriteRenderer& low = Square(kGreen, {0, 0, 5}, "Below", -50);
  low.object().layer = 5;
  EXPECT_EQ(Seen({0, 0}), kGreen);
  above.depth = -10;
  EXPECT_EQ(Seen({0, 0}), kRed);  // the other one clears now
}

TEST_F(DrawOrder, KnowsWhatIsSeenWithoutDrawing) {
  // No picture is taken here; a step alone must settle what is seen. The view ends 2.25 units from
  // the middle, far short of 50.
  const SpriteRenderer& here = Square(kRed);
  const SpriteRenderer& far = Square(kRed, {50, 0});
  app.step();
  EXPECT_TRUE(here.WasSeen());
  EXPECT_FALSE(far.WasSeen());
  here.object().SetActive(false);
  app.step();
  EXPECT_FALSE(here.WasSeen());
}

TEST_F(DrawOrder, MasksShowAndHide) {
  auto& mask = SceneObject::Make("Mask").Add<SpriteMask>();
  mask.sprite = white;
  SpriteRenderer& inside = Square(kRed);
  // Both squares reach 2 units from the middle and the mask only 0.5, so {1, 0} lies in both
  // squares but outside the mask.
  inside.object().SetLocalScale(4);
  inside.maskRule = MaskRule::Inside;
  SpriteRenderer& outside = Square(kBlue, {}, "Below");
  outside.object().SetLocalScale(4);
  outside.maskRule = MaskRule::Outside;
  EXPECT_EQ(Seen({0, 0}), kRed);
  EXPECT_EQ(Seen({1, 0}), kBlue);
}

TEST_F(DrawOrder, ACameraDrawsIntoATextureAtOnce) {
  RenderTexture& texture = RenderTexture::Make(20, 10);
  Square(kRed, {30, 5});
  Camera& other = SceneObject::Make("Other").Add<Camera>();
  other.object().SetPosition({30, 5.25f});
  // The view runs from 4.75 to 5.75 and the square ends at 5.5, so the top quarter stays
  // background.
  other.size = 0.5f;  // sees the lower three quarters in red
  other.background = kBlue;
  other.target = texture;
  other.Render();
  // The camera goes before the pixels are read, so Render must have finished its work without
  // waiting for a frame.
  DestroyNow(other.object());
  const std::string pixels = texture.Pixels();
  // Rows run from the top, 20 pixels of 4 bytes each. The s suffix keeps the zero bytes, which
  // would end a plain literal.
  EXPECT_EQ(pixels.substr(20 * 4 + 10 * 4, 4), "\x00\x00\xff\xff"s);      // second row
  EXPECT_EQ(pixels.substr(8 * 20 * 4 + 10 * 4, 4), "\xff\x00\x00\xff"s);  // last but one

  // At 5 pixels per unit the texture is 4 by 2 units, so 0.9 and -0.9 lie near its upper and lower
  // edge; a picture turned upside down would swap the colours.
  Square({255, 255, 255, 255}).sprite = Sprite::Make(texture, {0.5f, 0.5f}, 5);
  EXPECT_EQ(Seen({0, 0.9f}), kBlue);
  EXPECT_EQ(Seen({0, -0.9f}), kRed);
}

// Pictures that lie apart share calls, whatever is drawn between them.
TEST_F(DrawOrder, TakesFewCalls) {
  const Ref<Sprite> other = Sprite::Make(Texture::Make(1, 1, "\xff\xff\xff\xff"), {0.5f, 0.5f}, 1);
  for (int row = 0; row < 5; ++row) {
    Square(kRed, {0, float(row)});
    Square(kGreen, {0, float(row)}).sprite = other;
  }
  // The rows don't overlap, so all red squares can go in one call and all green ones in the next,
  // though they were made in turns.
  Seen({0, 0});
  EXPECT_EQ(Frame::LastCounts().calls, 2);
  // It has the texture of the red ones but must lie over green ones too, so it can't join the
  // first call.
  Square(kBlue, {0, 0.5f});  // over both
  EXPECT_EQ(Seen({0, 0.5f}), kBlue);
  EXPECT_EQ(Frame::LastCounts().calls, 3);
}

}  // namespace
