/*
 * Checks that the icon on a tile shows the song's mood, both the one in force when the tile is
 * made and each one announced later. A mood picks one of four pictures, and the new picture
 * appears only after a short delay.
 */
#include "gameplay/tiles/moods/mood_icons.h"

#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "session/global_service.h"

TEST(MoodIcons, FollowTheSongsMood) {
  MakeGameContent();
  TestApp app;
  MessageBus::Instance()->Initialize();
  // Set before the tile is made, as the icon must start with it: mood 2 shows picture index 1,
  // which is the file field/mood2.
  GlobalService::Instance()->bgIdxMoodChange = 2;
  SceneObject& tile = Instantiate(*LoadResource<Template>("templates/tiles/TileLongCustom"));
  const SpriteRenderer& icon = *tile.GetInChildren<MoodIcons>()->object().Get<SpriteRenderer>();
  const auto picture = [&](int index) {
    return LoadResource<Sprite>("field/mood" + std::to_string(index + 1));
  };
  EXPECT_EQ(icon.sprite.Get(), picture(1).Get());
  // Moods 1 to 4 map to indices 0 to 3, and others are held to that range: 9 gives 3, -1 and 0
  // give 0. Neighbouring cases differ in picture, so the check for the old one after 0.05 seconds
  // always means something.
  const struct { int mood, picture; } cases[] = {{4, 3}, {0, 0}, {3, 2}, {1, 0}, {9, 3}, {-1, 0}};
  int before = 1;
  for (const auto& c : cases) {
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::MoodChange, c.mood));
    app.run(0.05);
    EXPECT_EQ(icon.sprite.Get(), picture(before).Get()) << c.mood;
    app.run(0.1);
    EXPECT_EQ(icon.sprite.Get(), picture(c.picture).Get()) << c.mood;
    before = c.picture;
  }
}
