/*
 * Plays tiles with rules of their own: flicks that want a stroke, big tiles that want several
 * taps, and red ones that may be left alone. Each test adds notes, starts a field and runs until
 * the tile is there, then sends fingers or keys and steps the app so that they are handled.
 * Outcomes are read from the tile, the field and the shared counter. The last test calls Hit
 * directly on several kinds, to show that a pending revive stops them all.
 */
#include "engine/draw/text_renderer.h"
#include "gameplay/played_field.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "services/haptics.h"
#include "session/counter.h"

// Flicks, big tiles and red ones.

using Cantrel::NoteDataType;

TEST(Flick, WantsAStrokeTheWayItsArrowPoints) {
  // 96 and 98 want opposite strokes along y, 97 and 99 along x, and 0 is played with the same
  // stroke as 98. The 10 pixels across in two cases show that a stroke needn't be straight.
  const struct {
    int velocity;
    Vec2 way;
  } cases[] = {{96, {0, -60}}, {97, {-60, 10}}, {98, {10, 60}}, {99, {60, 0}}, {0, {0, 60}}};
  for (const auto& c : cases) {
    PlayedField play;
    play.Add(2, 1, NoteDataType::Single_Flick).velocity = c.velocity;
    // A later note keeps the song going, so isEnded tells of a loss and not of the end.
    play.Add(4);
    play.Start();
    TileBase& tile = play.RunUntil(0);
    play.Tap(tile);  // a tap, or a trembling finger, is nothing
    EXPECT_FALSE(tile.isHit || play.field->isEnded);
    const Vec2 start = play.field->cam->ToScreen(tile.object().Position() + Vec3(0, 2.4f)).XY();
    FingerDown(1, start);
    play.app.step();
    // The hit is checked before each move, so neither resting nor a move of a tenth, 6 pixels, may
    // count. Only the full 60 pixels play the tile.
    for (const float share : {0.0f, 0.1f, 1.0f}) {
      EXPECT_FALSE(tile.isHit);
      FingerMove(1, start + c.way * share);
      play.app.step();
    }
    EXPECT_TRUE(tile.isHit) << c.velocity;
    // Back again is no mistake.
    FingerMove(1, start - c.way);
    // The finger is still down and now strokes the opposite way, which would be wrong for a tile
    // not yet played.
    play.app.step();
    EXPECT_FALSE(play.field->isEnded);
  }
}

// A key can't stroke: it plays the tile as it goes down, whatever its arrow says.
TEST(Flick, IsPlayedByAKey) {
  for (const int velocity : {96, 97, 98, 99}) {
    PlayedField play;
    play.Add(2, 1, NoteDataType::Single_Flick).velocity = velocity;
    play.Add(4);
    play.Start();
    TileBase& tile = play.RunUntil(0);
    KeyDown("F");
    play.app.step();
    EXPECT_TRUE(tile.isHit) << velocity;
    KeyUp("F");
    play.app.step(2);
    // Exactly one perfect hit, even after the key has gone up again and two more frames have
    // passed.
    EXPECT_EQ(counter().perfect, 1);
    EXPECT_FALSE(play.field->isEnded);
  }
}

TEST(Flick, LosesOnceByTheWrongStroke) {
  PlayedField play;
  // 98 wants a stroke along y, while the finger below moves along x.
  play.Add(2, 1, NoteDataType::Single_Flick).velocity = 98;
  play.Start();
  int losses = 0;
  play.field->OnGameEndClickWrong.Add([&](TileBase&, Vec3) { ++losses; });
  const Vec2 start = play.field->cam->ToScreen(play.RunUntil(0).object().Position() + Vec3(0, 2.4f)).XY();
  FingerDown(1, start);
  // The finger goes on the wrong way after the loss, to 70 and then 90 pixels, and the loss must
  // still be reported only once. Each move gets a frame of its own.
  for (const float way : {0.0f, 50.0f, 70.0f, 90.0f}) {
    play.app.step();
    FingerMove(1, start + Vec2{way, 0});
  }
  play.app.step(2);
  EXPECT_EQ(losses, 1);
  EXPECT_EQ(play.field->reasonGameLose, "wrong_note");
}

TEST(BigTile, CountsItsTapsDown) {
  PlayedField play;
  play.Add(2, 1, NoteDataType::Big_Tile, 1).numberOfTap = 3;
  play.Add(6);
  play.Start();
  TileBase& tile = play.RunUntil(1);
  // A big tile is two lanes wide.
  EXPECT_NEAR(tile.GetSizeRender().x, 2 * play.field->tileSizeX, 0.1f);
  int judged = 0;
  // Counts the judgements separately from the number shown, because the two part ways at the last
  // tap.
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add([&](const OnTileHit_PointerDownArgs&) { ++judged; });
  const TextRenderer& count = *tile.object().GetInChildren<TextRenderer>();
  EXPECT_EQ(count.text, "3");
  // One tap more than the three wanted: the number stops at 0 and doesn't go below, but the fourth
  // press is judged like the others.
  for (const char* left : {"2", "1", "0", "0"}) {
    play.Press(1, tile);
    play.app.step();
    FingerUp(1);
    play.app.step();
    EXPECT_EQ(count.text, left);
  }
  EXPECT_EQ(judged, 4);
}

TEST(RedTile, BreaksWhenItIsTouchedAndMayPass) {
  for (const NoteDataType type : {NoteDataType::Red_Tile_Single, NoteDataType::Red_Tile_Multi}) {
    PlayedField play;
    const float length = type == NoteDataType::Red_Tile_Multi ? 0.5f : 0;
    play.Add(2, 1, type, length);
    // This second red tile is never touched. It must leave the field without a loss and without
    // adding to tile_hit.
    play.Add(3, 2, type, length);
    play.Add(4.5f, 3);
    play.Start();
    HapticType felt = HapticType::None;
    haptics().onPlayed.Add([&](HapticType played) { felt = played; });
    TileBase& broken = play.RunUntil(0);
    play.Tap(broken);
    EXPECT_TRUE(broken.isHit);
    EXPECT_EQ(felt, HapticType::MediumImpact);
    // Breaking a red tile counts as a hit.
    EXPECT_EQ(counter().tile_hit, 1);
    play.app.run(2);
    EXPECT_FALSE(play.field->isEnded);
    // Both red tiles are gone by now, and only the ordinary one at 4.5 is left. Hitting that makes
    // 2, so the red tile that passed wasn't counted.
    EXPECT_EQ(play.field->activeTiles.size(), 1u);
    play.Tap(play.RunUntil(0));
    EXPECT_EQ(counter().tile_hit, 2);
  }
}

TEST(RedTile, IsHiddenInAFever) {
  PlayedField play;
  MessageBus::Instance()->Initialize();
  play.Add(2, 1, NoteDataType::Red_Tile_Single);
  play.Add(5);
  play.Start();
  TileBase& tile = play.RunUntil(0);
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::FeverModeColor, Colour{1, 0.5f, 0}));
  EXPECT_FALSE(tile.sprite->IsEnabled());
  // Touches lane 3 while the hidden tile is in lane 1. A press beside it must not lose the game.
  play.Press(2, {play.field->LaneCentre(3), tile.Bottom() + 2});
  play.app.step();
  FingerUp(2);
  EXPECT_FALSE(play.field->isEnded);
  // The default colour ends the fever, after which the same tile is shown and can be broken again.
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::FeverModeColor, Colour()));
  EXPECT_TRUE(tile.sprite->IsEnabled());
  play.Tap(tile);
  EXPECT_TRUE(tile.isHit);
}

TEST(Tiles, AreDeafWhileAFreeReviveIsOffered) {
  for (const NoteDataType type : {NoteDataType::Single, NoteDataType::Multi, NoteDataType::Slide,
                                  NoteDataType::Big_Tile, NoteDataType::Red_Tile_Single}) {
    PlayedField play;
    // Only Single has no length. The tap count matters for the big tile, which is hit by the first
    // of its three taps.
    play.Add(2, 1, type, type == NoteDataType::Single ? 0 : 0.5f).numberOfTap = 3;
    play.Start();
    TileBase& tile = play.RunUntil(0);
    // Deaf first, then the same call without the block: that it hits the second time shows the
    // place was right and the flag alone had stopped it.
    for (const bool isDeaf : {true, false}) {
      play.field->isBlockOnFreeRevive = isDeaf;
      tile.Hit(tile.object().Position() + Vec3(0, 1));
      EXPECT_EQ(tile.isHit, !isDeaf) << int(type);
    }
  }
}
