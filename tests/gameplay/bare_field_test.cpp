#include "gameplay/bare_field.h"

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "game_content.h"
#include "gameplay/counter.h"

// A song of the game, from its choice in the list to its last tile.
TEST(BareField, PlaysASongFromTheListToItsLastTile) {
  MakeGameContent();
  TestApp app({.firstScene = "Field"});
  app.step(2);
  BareField& scene = *FindOfType<BareField>();
  ASSERT_FALSE(scene.songs().empty());
  scene.Choose(0);
  app.run(1);
  ASSERT_TRUE(scene.startTile->object().IsActive());
  const Vec3 start = scene.startTile->object().Position();
  // A second tap in the same moment changes nothing.
  for (const int finger : {1, 2}) FingerDown(finger, scene.field->cam->ToScreen({start.x, start.y + 2}).XY());
  app.step();
  for (const int finger : {1, 2}) FingerUp(finger);
  app.step();
  ASSERT_TRUE(scene.field->isPlaying);
  EXPECT_FALSE(scene.startTile->object().IsActive());

  scene.field->SetAutoplay(true);
  int frames = 0;
  while (!scene.field->isEndLastTile && ++frames < 60 * 300) app.step();
  EXPECT_TRUE(scene.field->isEndLastTile);
  EXPECT_FALSE(scene.field->isEnded);
  EXPECT_GT(counter().perfect, 50);
  EXPECT_EQ(counter().perfect, counter().tile_hit);
  EXPECT_GE(counter().score, 5 * counter().perfect);
  for (const LogLine& line : app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}
