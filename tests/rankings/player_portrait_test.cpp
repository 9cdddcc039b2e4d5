/*
 * Checks which picture a portrait shows while requests for pictures are answered late or not at
 * all. The picture source is replaced by one that only records each address with its callback, so
 * the test decides when an answer comes and which sprite it brings. One portrait is then shown for
 * one player after another, and its sprite and flag are compared after each step.
 */
#include "rankings/pictures/player_portrait.h"

#include <gtest/gtest.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "playerdata/player_data_service.h"

namespace {

TEST(PlayerPortrait, ShowsOnlyThePictureOfWhomItShows) {
  // The comma operator runs MakeGameContent() before the app is built; its right side is what
  // firstScene gets.
  TestApp app{{.firstScene = (MakeGameContent(), "")}};
  WriteFile(app.dataFolder() + "/settings.json",
            R"({"playerPictureUrl": "http://people", "rankedArtUrl": "http://art"})");
  app.restart();
  std::vector<std::pair<std::string, std::function<void(Ref<Sprite>)>>> asked;
  SetPictureSource([&](const std::string& address, auto done) { asked.emplace_back(address, done); });
  PlayerPortrait& portrait =
      *Instantiate(*LoadResource<Template>("templates/rankings/PlayerPortrait")).Get<PlayerPortrait>();
  const Ref<Sprite> late = LoadResource<Sprite>("avatar/avatar_2"),
                    right = LoadResource<Sprite>("avatar/avatar_3");

  portrait.Show({.userId = "a1"});
  // The same player again must not lead to a second request.
  portrait.Show({.userId = "a1"});
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_TRUE(asked[0].first.starts_with("http://people/a1/picture"));
  EXPECT_EQ(portrait.picture->sprite, portrait.defaultOther);

  portrait.Show({.userId = "a2", .avatarType = "Epic_7", .frameType = "f1"});
  ASSERT_EQ(asked.size(), 3u);
  EXPECT_EQ(asked[1].first, "http://art/Battle_Mode/Avatars/Epic/Epic_7.png");
  EXPECT_EQ(asked[2].first, "http://art/Battle_Mode/RankedFrames/f1.png");
  // The answer for a1 comes when the portrait already shows a2, so it must be dropped.
  asked[0].second(late);
  EXPECT_EQ(portrait.picture->sprite, portrait.defaultOther);
  asked[1].second(right);
  EXPECT_EQ(portrait.picture->sprite, right);

  // Guests have no picture on the web, but may have a frame and one of the game's own.
  portrait.Show({.userId = "UserId_12", .avatarType = "Epic_7", .country = "fr"});
  // Still 3: neither the guest's id nor Epic_7 may be asked for, and the picture of a2 must give
  // way to the default.
  EXPECT_EQ(asked.size(), 3u);
  EXPECT_EQ(portrait.picture->sprite, portrait.defaultOther);
  EXPECT_TRUE(portrait.flag->object().IsActive());
  portrait.Show({.userId = "UserId_12", .avatarType = "avatar_3"});
  EXPECT_EQ(portrait.picture->sprite, right);
  // Who plays here looks as at home.
  Profile().SetAvatarId("avatar_2");
  portrait.Show({.isMe = true, .userId = "UserId_12", .country = "nowhere"});
  EXPECT_EQ(portrait.picture->sprite, late);
  EXPECT_FALSE(portrait.flag->object().IsActive());
  Profile().SetAvatarId("avatar_3");
  // The same data as before, but the profile's face has changed, so equal data alone is no reason
  // to skip the work.
  portrait.Show({.isMe = true, .userId = "UserId_12", .country = "nowhere"});
  EXPECT_EQ(portrait.picture->sprite, right) << "a new face";
}

}  // namespace
