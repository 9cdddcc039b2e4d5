#include <set>

#include "engine/app/test_app.h"
#include "game_content.h"
#include "gameplay/field/bare_field.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"

// Every kind of note on one field, over sections and tempos, by itself from the first to the last.
TEST(MadeSong, PlaysEveryKindOfTile) {
  MakeGameContent();
  TestApp app({.firstScene = "Field"});
  app.step(2);
  BareField& scene = *FindOfType<BareField>();
  GamePlayCore& field = *scene.field;
  std::set<Cantrel::NoteDataType> kinds;
  field.OnTileHit_PointerDown.Add([&](TileBase& tile, Vec3) { kinds.insert(tile.noteData->type); });
  scene.ShowSample();
  int frames = 0;
  while (!field.isEndLastTile && ++frames < 60 * 120) app.step();
  EXPECT_TRUE(field.isEndLastTile);
  EXPECT_FALSE(field.isEnded) << field.reasonGameLose;
  EXPECT_EQ(kinds.size(), 17u);
  EXPECT_EQ(counter().perfect, counter().tile_hit);
  EXPECT_EQ(field.SpeedTracks().size(), 3u);
  for (const LogLine& line : app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}
