/*
 * Follows a room whose background picture is replaced by a wave of squares. A phase or fever call
 * starts the wave, squares of the new picture appear by their distance, and at the end the room
 * takes that picture over and the squares vanish. The fixture reads the number of squares from the
 * mesh and compares it with the distances the room reports.
 */
#include "presentation/cosmetics/slice_anim.h"

#include "charts/midi_generator_new.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "gameplay/tiles/tile_base.h"
#include "session/global_service.h"

namespace {

// The app is declared before the room, so it exists when the template is instantiated. Begin runs
// inside its initialiser and makes the content even earlier.
struct RoomTest : testing::Test {
  RoomTest() {
    GlobalService::Instance()->actionPhaseThemes = "DEFAULT";
    room.Init();
    app.run(3);
  }
  static TestApp::Options Begin() {
    MakeGameContent();
    return {};
  }
  const std::string& Picture() const {
    return room.object().Find("Picture")->Get<SpriteRenderer>()->sprite->name;
  }
  // Of the new picture, those that are on their way or there.
  int Squares() const {
    const auto& squares = *room.object().Find("Squares")->Get<MeshRenderer>();
    // Two triangles of three indices make a square, hence the 6. A renderer that is off shows
    // none, whatever its mesh still holds.
    return squares.IsEnabled() ? int(squares.mesh().indices.size() / 6) : 0;
  }
  int SquaresWithin(float distance) const {
    int count = 0;
    for (int i = 0; i < SliceAnim::kRows * SliceAnim::kColumns; ++i)
      count += room.Distance(i / SliceAnim::kColumns, i % SliceAnim::kColumns) < distance;
    return count;
  }
  // Ten of distance a second, after the start of the wave.
  void ExpectWave(float seconds, float speed) const {
    // Allows two frames of lag and one of lead. For 1.2 s at speed 10 the count must lie between
    // the squares nearer than 11.67 and those nearer than 12.17.
    constexpr float kFrame = 1 / 60.0f;
    EXPECT_GE(Squares(), SquaresWithin((seconds - 2 * kFrame) * speed));
    EXPECT_LE(Squares(), SquaresWithin((seconds + kFrame) * speed));
  }

  TestApp app{Begin()};
  SliceAnim& room = *Instantiate(*LoadResource<Template>("themes/SliceAnim")).Get<SliceAnim>();
};

}  // namespace

TEST_F(RoomTest, AStarSendsANewPictureOverTheRoom) {
  EXPECT_EQ(SquaresWithin(18), 144);
  EXPECT_EQ(Squares(), 0);
  room.RunPhase(1);
  app.run(1.2);
  EXPECT_EQ(Picture(), "phase0");
  ExpectWave(1.2f, 10);
  const int before = Squares();
  room.RunPhase(1);  // told twice
  EXPECT_EQ(Squares(), before);

  // The next star comes in the middle of it.
  room.RunPhase(2);
  EXPECT_EQ(Picture(), "phase1");
  EXPECT_EQ(Squares(), 0);
  // At speed 10 all squares, being within 18, are there after 1.8 s, yet the picture changes only
  // between 2.8 and 2.9 s.
  app.run(2.8);
  EXPECT_EQ(Picture(), "phase1");
  EXPECT_EQ(Squares(), 144);
  app.run(0.1);
  EXPECT_EQ(Picture(), "phase2");
  EXPECT_EQ(Squares(), 0);
}

TEST_F(RoomTest, AFeverComesAndGoesFaster) {
  room.RunBgFeverMode(true);
  // 0.78 is 1.2 * 0.65, so the faster wave has covered the same distance of 12.
  app.run(0.78);
  ExpectWave(0.78f, 10 / 0.65f);
  app.run(1.2);
  room.RunPhase(2);  // a star waits for its end
  app.run(3);
  EXPECT_EQ(Picture(), "fever");

  room.RunBgFeverMode(false);
  EXPECT_EQ(Picture(), "fever");
  app.run(0.5);
  // Cuts the fever's end short. The room falls back to phase2, the star that came during the
  // fever, and goes on from there to phase3.
  room.RunPhase(3);  // nothing of the fever's end is left in the next wave
  app.run(1.5);
  EXPECT_EQ(Picture(), "phase2");
  app.run(1.5);
  EXPECT_EQ(Picture(), "phase3");
}

TEST_F(RoomTest, AWaveCanBeginAtATile) {
  MidiGeneratorNew::played().SongBPM = 115;
  const float speed = 0.3475f;
  TileBase& tile = *Instantiate(*LoadResource<Template>("templates/tiles/TileShort")).Get<TileBase>();
  tile.object().SetPosition({-4, -9});  // at the lower left
  // The square under the tile, in row 15 and column 0, becomes the start with distance 0. Each row
  // or column away adds the tempo's 0.3475, so column 8 is at 2.78.
  room.CaclFakeDis(tile);
  EXPECT_EQ(room.Distance(15, 0), 0);
  EXPECT_FLOAT_EQ(room.Distance(14, 0), speed);
  EXPECT_FLOAT_EQ(room.Distance(15, 8), 8 * speed);
}

TEST(Rooms, MoveWithTheTempo) {
  const std::pair<int, float> cases[] = {
      {40, 0.62f}, {60, 0.62f}, {115, 0.3475f}, {170, 0.075f}, {200, 0.075f}};
  // Falls evenly from 0.62 at 60 to 0.075 at 170 and is held at these ends outside. 115 is
  // halfway, which gives 0.3475.
  for (const auto& [tempo, speed] : cases) EXPECT_FLOAT_EQ(SliceAnim::CalcSpeedAnimBG(tempo), speed) << tempo;
}

TEST_F(RoomTest, AnotherThemeChangesItsPictureWithoutAWave) {
  GlobalService::Instance()->actionPhaseThemes = "DEFAULT2";
  room.RunPhase(1);
  app.run(1);
  EXPECT_EQ(Squares(), 0);
  app.run(2);
  EXPECT_EQ(Picture(), "phase1");
}
