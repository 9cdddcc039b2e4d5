// How a run is lost, and where it goes on.

#include "gameplay/played_field.h"
#include "gameplay/scene/revive_pieces.h"
#include "gameplay/scoring/game_play_lose_logic.h"

namespace {

struct LostField : PlayedField {
  LostField() {
    // The loss is told some time after the run has ended, so it is counted apart from isEnded.
    GamePlayLoseLogic::OnGameLose().Add([this] { ++losses; });
    mark = SceneObject::Make("Mark").Add<SpriteRenderer>();
    GamePlayLoseLogic::Instance()->SetSpriteLose(*mark);
  }
  // Touches nothing until a tile is missed. It needs a started field with a note on it, since only
  // isEnded stops the loop.
  void Miss() {
    while (!field->isEnded) app.step();
  }

  int losses = 0;  // that everybody was told of
  Ref<SpriteRenderer> mark;
};

}  // namespace

TEST(Losing, TakesAMissedTileBackToTheLineWhereTheSongGoesOn) {
  LostField play;
  play.AddTaps(40, 1, 0.5f);
  play.Start();
  play.Miss();
  TileBase& missed = play.Tile(0);
  EXPECT_LT(play.Above(missed), -2);
  play.app.run(0.45);
  // The loss is told about half a second after the end: not yet at 0.45 s, but by 0.55 s, when the
  // tile is back on the line.
  EXPECT_EQ(play.losses, 0);
  play.app.run(0.1);
  EXPECT_EQ(play.losses, 1);
  EXPECT_NEAR(play.Above(missed), 0, 0.01f);
  EXPECT_TRUE(play.mark->object().IsActive());  // it is seen to be the one
  EXPECT_EQ(play.mark->object().Position(), missed.object().Position());

  play.app.run(2);
  play.field->Continue();
  EXPECT_FALSE(play.mark->object().IsActive());
  EXPECT_FALSE(play.field->isPlaying);
  // Continue leaves the song standing; the touch on the lost tile sets it going.
  play.Tap(missed);
  ASSERT_TRUE(play.field->isPlaying);
  const TileBase& next = play.RunUntil(0);
  EXPECT_NEAR(play.song->Position() - play.field->delaySync(), next.noteData->timeAppear, 0.02);
}

TEST(Losing, MarksATouchWhereNoTileWas) {
  LostField play;
  play.AddTaps(40, 1, 0.5f);
  play.Start();
  const TileBase& next = play.RunUntil(2);
  const float left = play.field->left->Position().x, width = play.field->tileSizeX;
  // The first tile lies on lane 0, so 1.3 widths from the left is a bare spot on lane 1. The mark
  // goes to that lane's middle, at 1.5 widths, and to the tile's lower edge, not to the finger.
  play.Press(1, {left + 1.3f * width, next.Bottom() + 2});
  play.app.step();
  ASSERT_TRUE(play.field->isEnded);
  EXPECT_TRUE(play.mark->object().IsActive());
  EXPECT_NEAR(play.mark->object().Position().x, left + 1.5f * width, 0.001f);
  EXPECT_FLOAT_EQ(play.mark->object().Position().y, next.Bottom());
  play.app.run(0.95);
  EXPECT_EQ(play.losses, 0);
  play.app.run(0.1);
  EXPECT_EQ(play.losses, 1);
  EXPECT_NEAR(play.Above(next), 0, 0.01f);
  play.app.run(2);
  EXPECT_FALSE(play.mark->object().IsActive());
}

TEST(Losing, IsOverAtOnceWhereOnlyRedTilesAreLeft) {
  LostField play;
  play.Add(1);
  for (int i = 0; i < 4; ++i) play.Add(2 + float(i), 1, Cantrel::NoteDataType::Red_Tile_Single);
  play.Start();
  play.Tap(play.RunUntil(0));
  play.app.run(0.5);
  const float height = play.field->cam->object().Position().y;
  // Counted from the end, where the four red tiles are, whether or not the tapped one has left the
  // list.
  const TileBase& red = play.Tile(play.field->activeTiles.size() - 4);
  play.Press(2, {play.field->LaneCentre(3), red.Bottom() + 2});
  play.app.step();
  ASSERT_TRUE(play.field->isEnded);
  // Told in the frame of the mistake itself, and the camera doesn't go back.
  EXPECT_EQ(play.losses, 1);
  play.app.run(1);
  EXPECT_EQ(play.field->cam->object().Position().y, height);
}

// It touches that one, which reaches over the upper edge of the view.
TEST(Losing, KeepsTheNoteAtTheEndOfAHeldOne) {
  LostField play;
  play.Add(1);
  play.Add(1.5f, 1, Cantrel::NoteDataType::Multi, 0.5f);
  const Cantrel::NoteData& after = play.Add(2, 2);
  play.AddTaps(4, 2.5f, 0.5f);
  play.Start();
  play.Miss();
  play.app.run(0.6);
  ASSERT_EQ(play.losses, 1);
  const auto isAfter = [&](const Ref<TileBase>& tile) { return tile->noteData.get() == &after; };
  const auto kept = std::ranges::find_if(play.field->activeTiles, isAfter);
  ASSERT_NE(kept, play.field->activeTiles.end());
  // The notes at 1 and 2 s are one second apart, which is 19.2 units.
  EXPECT_NEAR((*kept)->Bottom() - play.Tile(0).Bottom(), 19.2f, 0.01f);
}

TEST(Losing, EndsWithTheSongThatThePlayerLeaves) {
  LostField play;
  play.AddTaps(40, 1, 0.5f);
  play.Start();
  play.Miss();
  // Leaves within the half second, so the loss that is still due must be dropped.
  play.field->Stop();
  play.app.run(2);
  EXPECT_EQ(play.losses, 0);
}

TEST(Losing, ShowsThePlaceOfAMissedPairOnItsOuterLane) {
  // The partner lies two lanes away: a miss on lane 1 is shown on 3, where its partner is, and one
  // on 2 is shown on 0.
  for (const auto& [missed, shown] : {std::pair(0, 0), {1, 3}, {2, 0}, {3, 3}}) {
    LostField play;
    play.Add(1, missed, Cantrel::NoteDataType::Dual_Multi, 0.5f);
    play.Add(1, (missed + 2) % 4, Cantrel::NoteDataType::Dual_Multi, 0.5f);
    play.Start();
    TileBase& tile = play.RunUntil(0);
    tile.lane = missed;
    EXPECT_EQ(LaneToRevive(tile), shown);
  }
}
