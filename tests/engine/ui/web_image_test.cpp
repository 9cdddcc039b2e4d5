/*
 * Gives a WebImage a source that answers late and out of order, and checks that the last address
 * wins and that an answer without a picture brings the default one back.
 */
#include "engine/ui/web_image.h"

#include "engine/app/test_app.h"
#include "engine/draw/texture.h"
#include "engine/time/scheduler.h"

using namespace engine;

TEST(WebImage, DropsAnAnswerThatComesTooLate) {
  TestApp app;
  Sprite& fallback = Sprite::Make(Texture::Make(1, 1, "\xff\xff\xff\xff"));
  SetPictureSource([&](const std::string& address, std::function<void(Ref<Sprite>)> done) {
    CallLater(address == "slow" ? 2 : 1, [address, done] {
      Sprite& picture = Sprite::Make(Texture::Make(1, 1, "\xff\xff\xff\xff"));
      picture.name = address;
      done(address == "missing" ? Ref<Sprite>() : Ref<Sprite>(picture));
    });
  });
  WebImage& image =
      SceneObject::Make("Cover").Add<WebImage>([&](WebImage& i) { i.defaultSprite = fallback; });
  image.SetAddress("slow");
  image.SetAddress("quick");
  EXPECT_EQ(image.sprite, &fallback);
  app.run(1.1);
  EXPECT_EQ(image.sprite->name, "quick");
  // The answer for "slow", which was asked for first, comes during this run and must change
  // nothing.
  app.run(2);
  EXPECT_EQ(image.sprite->name, "quick");
  image.SetAddress("missing");
  app.run(2);
  EXPECT_EQ(image.sprite, &fallback);
  EXPECT_FALSE(image.IsLoading());
}
