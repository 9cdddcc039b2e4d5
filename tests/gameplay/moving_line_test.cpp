/*
 * Moves the perfect line by touches, by a loss and by the player's setting, and checks that tiles
 * and song still meet on it. The fixture puts the player into the experiment, and its touches are
 * announced straight through the field's event, so they move the line without hitting a tile. The
 * view is 19.2 units high and the line rests 4.8 above its lower edge. Tiles come down 19.2 units
 * a second, so moving the line means moving the tiles that are still out of view.
 */
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "gameplay/field/change_sync_line_base_on_touch.h"
#include "gameplay/played_field.h"

namespace {

// A play of someone whose line follows the hand.
struct MovingLine : PlayedField {
  MovingLine() {
    auto model = std::make_shared<AbTestModel>();
    model->abName = "AB_MOVING_PERFECT_LINE";
    AbtestController::Instance()->listAllAbtestModel = {model};
  }
  float Line() const { return field->perfectLine->Position().y; }
  float Bottom() const { return field->bottom->Position().y; }
  float Top() const { return field->top->Position().y; }
  // A finger at that height of the world, on a tile that doesn't begin the song.
  void Touch(float height) { field->OnTileHit_PointerDown(Tile(1), {0, height}); }
  // Tiles that begin above the view, and so can be moved or taken away without being seen.
  std::vector<TileBase*> Hidden() const {
    std::vector<TileBase*> tiles;
    for (const Ref<TileBase>& tile : field->activeTiles) {
      if (tile->Bottom() > Top()) tiles.push_back(tile.Get());
    }
    return tiles;
  }
};

}  // namespace

TEST(MovingLine, GoesWhereTheHandIs) {
  // The line rests at 4.8. A touch a little below leaves it there, one above draws it up, and it
  // stops at 2.4 and at 12.8, however far out the finger is.
  const struct {
    const char* what;
    float touch, line;  // above the lower edge of the screen
    std::function<void()> change = [] {};
  } cases[] = {
      {"near the line", 2.4f, 4.8f},
      {"above it", 7.8f, 7.8f},
      {"at the very edge", 1, 2.4f},
      {"high up", 18, 12.8f},
      {"in a song that needs its line", 1, 4.8f, [] { MidiGeneratorNew::canMovePerfectLine() = false; }},
      {"not in the experiment", 1, 4.8f, [] { AbtestController::Instance()->listAllAbtestModel.clear(); }},
  };
  for (const auto& each : cases) {
    MovingLine play;
    play.AddTaps(40, 1, 0.25f);
    play.Start();
    // Changed while the song runs, so the settings have to count at the touch and not just at the
    // start.
    each.change();
    play.RunUntil(0);
    play.Touch(play.Bottom() + each.touch);
    EXPECT_NEAR(play.Line() - play.Bottom(), each.line, 0.001f) << each.what;
    play.field->Stop();
    // Stopping brings the line back to its rest for the next song.
    EXPECT_NEAR(play.Line() - play.Bottom(), 4.8f, 0.001f) << each.what;
  }
}

// However early or late that is.
TEST(MovingLine, LetsTheSongBeginWithTheFirstTouch) {
  for (const float above : {4.0f, -2.6f}) {
    MovingLine play;
    play.AddTaps(40, 1, 0.25f);
    play.Start();
    play.Tap(play.RunUntil(above));
    // The line goes to the middle of the touched tile. The half unit leaves room for the way of a
    // frame, and for -2.6, which would be 2.2 above the edge and so under the lowest place of 2.4.
    EXPECT_NEAR(play.Line() - play.Bottom(), 4.8f + above, 0.5f);
    for (int i = 0; i < 8; ++i) {
      TileBase& next = play.RunUntil(0);
      EXPECT_NEAR(play.song->Position() - play.field->delaySync(), next.noteData->timeAppear, 0.02) << above;
      play.Tap(next);
    }
  }
}

TEST(MovingLine, TakesTheTilesAboveAlongInTimeWithTheSong) {
  MovingLine play;
  play.AddTaps(40, 1, 0.25f);
  play.Start();
  play.RunUntil(0);
  const size_t before = play.Hidden().size();
  // The line sinks from 4.8 to 2.4, and the hidden tiles have to come 2.4 lower with it to stay in
  // time.
  play.Touch(play.Bottom() + 1);
  const std::vector<TileBase*> above = play.Hidden();
  EXPECT_EQ(above.size(), before - 1);  // one would have come to lie on a tile in view
  for (const TileBase* tile : above)
    EXPECT_NEAR(tile->Bottom(), play.field->HeightOf(tile->noteData->timeAppearScaleApplied), 0.01f);
  // Tiles that were moved may have been given new lanes, but neighbours must still differ.
  for (size_t i = 1; i < play.field->activeTiles.size(); ++i)
    EXPECT_NE(play.Tile(i).lane, play.Tile(i - 1).lane) << i;
}

TEST(MovingLine, CutsALongTileThatWouldReachIntoTheView) {
  MovingLine play;
  play.AddTaps(4, 1, 0.25f);
  TileBase* held = nullptr;
  const Cantrel::NoteData& note = play.Add(2, 0, Cantrel::NoteDataType::Multi, 1);
  play.Start();
  play.RunUntil(0);
  for (const Ref<TileBase>& tile : play.field->activeTiles) {
    if (tile->noteData.get() == &note) held = tile.Get();
  }
  ASSERT_TRUE(held);
  const float end = held->GetYTop(), length = held->contentSize.y;
  ASSERT_GT(held->Bottom(), play.Top());
  play.Touch(play.Bottom() + 1);
  // The end moves down with the line by 4.8 - 2.4 = 2.4, as it has to stay in time. The start
  // can't come into view, so the tile gets shorter instead.
  EXPECT_NEAR(held->GetYTop(), end - 2.4f, 0.01f);
  EXPECT_LT(held->contentSize.y, length - 1);
}

// After a loss the lost tile lies on the line, and the others follow it as in the song. Where the line never
// moved, nothing does.
TEST(MovingLine, LetsTheSongGoOnAtALostTile) {
  for (const bool hasMoved : {false, true}) {
    MovingLine play;
    play.AddTaps(40, 1, 0.5f);
    play.Start();
    play.RunUntil(0);
    if (hasMoved) play.Touch(play.Bottom() + 1);
    while (!play.field->isEnded) play.app.step();
    const size_t count = play.field->activeTiles.size();
    TileBase& lost = play.Tile(0);
    SceneObject& camera = play.field->cam->object();
    // A missed tile is below the line, so Above is negative and the camera goes down until the
    // line lies on the tile's middle. This has to come before the call, which takes the lost tile
    // as the place where the song goes on.
    camera.SetPosition(camera.Position() + Vec3(0, play.Above(lost)));
    play.field->object().Get<ChangeSyncLineBaseOnTouch>()->ChangeSyncLineFirstTileOrDeadAtTile(lost);
    EXPECT_EQ(play.field->activeTiles.size(), count);
    for (const TileBase* tile : play.Hidden()) {
      const float seconds = tile->noteData->timeAppear - lost.noteData->timeAppear;
      EXPECT_NEAR(tile->Bottom() - lost.Bottom(), seconds * 19.2f, 0.01f) << hasMoved;
    }
    EXPECT_NEAR(play.field->elapsedTime(), lost.noteData->timeAppearScaleApplied, 0.001f);
  }
}

// A big tile is higher than others: its middle meets the line at its time.
TEST(MovingLine, LeavesABigTileInTimeAfterALoss) {
  PlayedField play;
  play.AddTaps(8, 1, 0.5f);
  Cantrel::NoteData& big = play.Add(6, 1, Cantrel::NoteDataType::Big_Tile, 1);
  big.numberOfTap = 3;
  play.Start();
  TileBase& lost = play.RunUntil(0);
  // Eight taps come before it, so the big tile has index 8.
  TileBase& tile = play.Tile(8);
  ASSERT_EQ(tile.noteData.get(), &big);
  const float place = tile.Bottom();
  play.field->object().Get<ChangeSyncLineBaseOnTouch>()->ChangeSyncLineFirstTileOrDeadAtTile(lost);
  EXPECT_NEAR(tile.Bottom(), place, 0.01f);
}

TEST(MovingLine, StandsWhereThePlayerHasFixedIt) {
  for (const bool isFixed : {false, true}) {
    PlayedField play;
    preferences().SetFloat("PREF_PERFECT_LINE_POSITION", 0.5f);
    preferences().SetInt("PREF_IS_FIXED_PERFECT_LINE", isFixed);
    ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();
    // Half of the 19.2 units is the middle of the view, at 0. If the line isn't fixed, the stored
    // height is passed over and it stays at a quarter, -4.8.
    EXPECT_FLOAT_EQ(play.field->perfectLine->Position().y, isFixed ? 0 : -4.8f);
    EXPECT_EQ(play.field->syncLine->Position().y, play.field->perfectLine->Position().y);
    play.AddTaps(3, 2, 1);
    play.Start();
    const TileBase& first = play.RunUntil(0);
    KeyDown("D");  // the keys press there, too
    play.app.step();
    EXPECT_TRUE(first.isHit);
  }
}
