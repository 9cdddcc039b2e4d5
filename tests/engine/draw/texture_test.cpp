/*
 * Checks textures from file to graphics card: PNG written and read back, pixels told in plain
 * colours wherever they are, sizes read from JPEG headers, and sprites found by name. Broken, cut
 * or oversized files must give null or false and not a picture. Tests that need files write them
 * to a folder of their own, run the app in an inner block, and delete the folder after the app has
 * closed.
 */
#include "engine/draw/texture.h"

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

TEST(Texture, PngKeepsEveryPixel) {
  TestApp app;
  std::string pixels;
  // 37 is odd, so the 140 bytes all differ and a swapped row, column or channel shows up. Alpha
  // varies too, and the colours under it must come back unchanged.
  for (int i = 0; i < 7 * 5 * 4; ++i) pixels += char(i * 37);
  const std::string png = Texture::Make(7, 5, pixels).ToPng();
  const Texture* const read = Texture::Decode(png);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->width(), 7);
  EXPECT_EQ(read->Pixels(), pixels);
  EXPECT_FALSE(Texture::Decode(png.substr(0, 20)));
  EXPECT_FALSE(Texture::Decode("<html>not found</html>"));
  std::string huge = png;
  // The width stands in bytes 16 to 19, after 8 bytes of signature, 4 of length and 4 of type.
  // Byte 17 is its second highest and makes it 0x7f0007.
  huge[17] = '\x7f';  // a width of two million
  EXPECT_FALSE(Texture::Decode(huge));
}

// Whoever asks for them gets plain colours, whether the pixels are on their way to the card or there.
TEST(Texture, TellsItsPixelsWhereTheyAreMadeReadyForTheCard) {
  // The process number keeps test programs that run side by side out of each other's folder.
  const std::string folder = testing::TempDir() + "premultiplied-" + std::to_string(getpid());
  {
    TestApp app({.contentFolder = folder});
    // A full red, a half clear colour of 200, 100, 40 at alpha 128, and a fully clear pixel, for
    // which a division by alpha must not fail.
    const std::string pixels = {'\xff', 0, 0, '\xff', '\xc8', 'd', '(', '\x80', 0, 0, 0, 0};
    WriteFile(folder + "/glass.png", Texture::Make(3, 1, pixels).ToPng());
    ASSERT_TRUE(Device::Open(false));
    app.step();
    const Ref<Texture> glass = LoadResource<Texture>("glass");
    EXPECT_TRUE(glass->IsComing()) << "no frame waits for it";
    SceneObject::Make("Camera").Add<Camera>();
    // The picture has to be in view, so that the screenshot below brings it to the card before the
    // second round.
    SceneObject::Make("Glass").Add<SpriteRenderer>().sprite = Sprite::Make(*glass);
    for (const char* where : {"in memory", "on the card"}) {
      const std::string told = glass->Pixels();
      ASSERT_EQ(told.size(), pixels.size());
      for (size_t i = 0; i < pixels.size(); ++i)
        EXPECT_NEAR(uint8_t(told[i]), uint8_t(pixels[i]), 1) << where << ", byte " << i;
      app.screenshot(folder + "/shot.png");
    }
  }
  DeleteFolder(folder);
}

// A JPEG that ends where its pixels would begin.
std::string JpegHeader(const std::string& before, int width, int height, int scans = 1) {
  // JPEG numbers have their high byte first.
  const auto two = [](int number) { return std::string{char(number >> 8), char(number)}; };
  // The 11 counts itself (2), the depth (1), height and width (4), the number of components (1)
  // and one component (3). The last zero is added as a char because a literal would lose it.
  const std::string size = "\xff\xc2" + two(11) + "\x08" + two(height) + two(width) + "\x01\x01\x11" + '\0';
  std::string file = "\xff\xd8" + before + size;
  for (int i = 0; i < scans; ++i) file += "\xff\xda" + two(8) + std::string("\x01\x01\0\0\0\0", 6);
  return file + "\xff\xd9";
}

TEST(Texture, ASmallFileIsNoLargePicture) {
  int width, height;
  EXPECT_TRUE(ReadPictureSize(JpegHeader("", 4096, 4096), width, height));
  EXPECT_EQ(width, 4096);
  // Its own size after one that belongs to nobody, and after marks that other readers stumble over.
  EXPECT_TRUE(ReadPictureSize(JpegHeader(std::string("\xff\x01\0\xff\xff", 5), 30, 20), width, height));
  EXPECT_EQ(width, 30);
  // Too many pixels, too many scans over a small picture, a mark without a length before the size,
  // and a frame of 16 by 16 before the one of 60000. The size that counts must be found in each.
  for (const std::string& file : {
           JpegHeader("", 8000, 8000),
           JpegHeader("", 300, 200, 1000),
           JpegHeader("\xff\x01", 60000, 60000),
           JpegHeader(std::string("\xff\xc0\0\x0b\x08\0\x10\0\x10\x01\x01\x11\0", 13), 60000, 60000),
       }) {
    EXPECT_FALSE(ReadPictureSize(file, width, height)) << width << " x " << height;
  }
}

TEST(Texture, ACutPngIsNone) {
  TestApp app;
  std::string png = Texture::Make(40, 30, std::string(40 * 30 * 4, 'x')).ToPng();
  EXPECT_FALSE(Texture::Decode(png.substr(0, 60)));
  // A PNG ends with a chunk of 12 bytes that holds no pixels. Cutting 20 reaches into what stands
  // before it, while cutting 5 stays inside it.
  EXPECT_FALSE(Texture::Decode(png.substr(0, png.size() - 20)));
  EXPECT_TRUE(Texture::Decode(png.substr(0, png.size() - 5)));  // all of its pixels are there
}

TEST(Sprite, IsFoundInItsAtlasOrAsAFile) {
  const std::string folder = testing::TempDir() + "atlas-" + std::to_string(getpid());
  {
    TestApp app({.contentFolder = folder});
    WriteFile(folder + "/atlas/kit.png", Texture::Make(100, 50, "").ToPng());
    WriteFile(folder + "/covers/moon.png", Texture::Make(30, 60, "").ToPng());
    WriteFile(
        folder + "/atlas/kit.json",
        R"({"page": "atlas/kit.png", "sprites": {"kit/button": {"rect": [10, 20, 40, 20], "pivot": [0.5, 0],
                  "border": [1, 2, 3, 4], "perUnit": 200}}})");
    const Ref<Sprite> button = LoadResource<Sprite>("Kit/Button");
    ASSERT_TRUE(button);
    EXPECT_EQ(LoadResource<Sprite>("kit/button"), button);
    // 40 by 20 pixels at 200 per unit.
    EXPECT_EQ(button->Size(), (Vec2{0.2f, 0.1f}));
    // The rect as shares of the page of 100 by 50: 10 / 100, 20 / 50, 40 / 100 and 20 / 50.
    EXPECT_EQ(button->Uv(), (Rect{0.1f, 0.4f, 0.4f, 0.4f}));
    EXPECT_EQ(button->border, (Border{1, 2, 3, 4}));
    // No atlas lists this one, so the whole file becomes the sprite, at 100 pixels per unit.
    EXPECT_EQ(LoadResource<Sprite>("covers/moon")->Size(), (Vec2{0.3f, 0.6f}));
    EXPECT_FALSE(LoadResource<Sprite>("covers/sun"));
  }
  DeleteFolder(folder);
}

}  // namespace
