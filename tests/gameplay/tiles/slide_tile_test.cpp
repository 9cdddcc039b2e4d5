/*
 * Plays slides, tiles whose path wanders over lanes while a finger follows it. The fixture starts
 * a slide and puts a finger where its path meets the perfect line; Follow then keeps it there
 * frame by frame. Tests that leave the finger still or move the tile by hand show when the fill
 * ends and how it is rounded. The remaining test checks where a slide may be begun.
 */
#include "gameplay/tiles/slide/slide_tile.h"
#include "gameplay/played_field.h"
#include "session/counter.h"

namespace {

// A slide over the lanes 0, 2 and 1, with a finger on the perfect line.
struct Slide : PlayedField {
  Slide() {
    // The three lists have one entry for each segment, and the durations add up to the note's 1.5
    // seconds. They are filled in before the next Add, so the reference isn't used after it.
    Cantrel::NoteData& note = Add(2, 0, Cantrel::NoteDataType::Slide, 1.5f);
    note.segmentLane = {0, 2, 1};
    note.segmentMidi = {480, 480, 480};
    note.segmentDurationScaled = {0.5f, 0.5f, 0.5f};
    Add(8);
    field->OnTileHit_Completed.Add([this](TileBase& tile) { completed = tile.bonus; });
    Start();
    RunUntil(0);
    FingerDown(1, Finger());
    app.step();
  }
  // The cast is unchecked, so this may be called only while the slide is tile 0.
  SlideTile& slide() { return static_cast<SlideTile&>(Tile(0)); }
  // Where the path crosses the line.
  Vec2 Finger() {
    // Takes the path's x at the line's height in the world and turns that point into screen
    // pixels. The answer changes as the tile moves down, so it has to be asked for again each
    // frame.
    const float line = field->perfectLine->Position().y;
    return field->cam->ToScreen({slide().GetPosXByY(line), line}).XY();
  }
  void Follow(double seconds) {
    // Counts 60 frames to a second. The finger moves before each step, so the frame sees it on the
    // path as it was at the frame's start.
    for (int frames = int(seconds * 60); frames > 0; --frames) {
      FingerMove(1, Finger());
      app.step();
    }
  }
  std::optional<int> completed;
};

}  // namespace

TEST(SlideTile, FollowsTheFingerOverTheLanes) {
  Slide play;
  EXPECT_TRUE(play.slide().isHit);
  const float first = play.Finger().x;
  play.Follow(0.9);
  // After 0.9 seconds the path is in lane 2, two lanes from where it began; the 50 pixels allow
  // for the bends.
  EXPECT_NEAR(play.Finger().x - first, 2 * play.field->tileSizeX * play.field->cam->PixelsPerUnit(), 50);
  EXPECT_FALSE(play.completed);
  play.Follow(0.7);
  // 0.9 + 0.7 seconds outlast the slide's 1.5. Its bonus is 6, which is 1.5 seconds at four rows a
  // second.
  EXPECT_EQ(play.completed, 6);
  EXPECT_EQ(play.slide().GetCompletePercent(), 1);
  EXPECT_EQ(counter().score, 5 + 6);
}

TEST(SlideTile, FillsInThousandthsAndIsFullFrom99Percent) {
  PlayedField play;
  Cantrel::NoteData& note = play.Add(2, 0, Cantrel::NoteDataType::Slide, 1);
  note.segmentLane = {0};
  note.segmentMidi = {480};
  note.segmentDurationScaled = {1};
  play.Start();
  auto& slide = static_cast<SlideTile&>(play.RunUntil(0));
  const float finger = play.field->perfectLine->Position().y, length = slide.contentSize.y;
  slide.Hit({0, finger});
  // The fill is a strip of its own, and its limitY over the tile's length is the share that is
  // drawn.
  const LineMesh& fill = slide.object().Find("Fill")->Get<SlideTileRenderer>()->strip();
  // Reached shares are rounded to thousandths: 0.98949 gives 0.989 and 0.9896 gives 0.99, from
  // where the fill is drawn full. The third case goes back to 0.98 and must keep 0.989, so it
  // depends on the case before it.
  const struct {
    float reached, percent, drawn;
  } cases[] = {
      {0.5004f, 0.5f, 0.5f}, {0.98949f, 0.989f, 0.989f}, {0.98f, 0.989f, 0.989f}, {0.9896f, 0.99f, 1}};
  for (const auto& c : cases) {
    const Vec3 place = slide.object().Position();
    // Moves the tile so that the point 1.25 above the finger lies at the wanted share of its
    // length, because the fill runs that far ahead of the finger.
    slide.object().SetPosition({place.x, finger + 1.25f - c.reached * length, place.z});
    slide.UpdatePosition(0, 0);
    EXPECT_FLOAT_EQ(slide.GetCompletePercent(), c.percent) << c.reached;
    EXPECT_FLOAT_EQ(fill.limitY / length, c.drawn) << c.reached;
  }
}

TEST(SlideTile, EndsItsFillWhenThePathLeavesTheFinger) {
  Slide play;
  // No FingerMove here, so the path bends away from the finger and the fill stops partway.
  play.app.run(1.2);  // it lies still
  const float filled = play.slide().GetCompletePercent();
  EXPECT_GT(filled, 0.3f);
  EXPECT_LT(filled, 0.8f);
  // Coming back doesn't help, and it costs nothing.
  play.Follow(0.3);
  EXPECT_EQ(play.slide().GetCompletePercent(), filled);
  // 2.5 seconds have passed since the press, so the slide's end is long gone without a completion
  // or a loss.
  play.app.run(1);
  EXPECT_FALSE(play.completed);
  EXPECT_FALSE(play.field->isEnded);
}

TEST(SlideTile, BeginsOnlyAtItsLowerEnd) {
  PlayedField play;
  Cantrel::NoteData& note = play.Add(2, 0, Cantrel::NoteDataType::Slide, 1);
  note.segmentLane = {0, 1};
  note.segmentMidi = {480, 480};
  note.segmentDurationScaled = {0.5f, 0.5f};
  // Comes 0.2 seconds after the slide begins, in a lane its path doesn't visit, so both tiles are
  // on the field together.
  play.Add(2.2f, 3);
  play.Start();
  TileBase& slide = play.RunUntil(0);
  // Just over one tile height above the slide's position, which is already too high to begin it.
  // The miss is ignored and the later tap on the same slide still counts.
  play.Press(1, slide.object().Position() + Vec3(0, slide.tileSizeY + 0.01f));
  play.app.step();
  EXPECT_FALSE(slide.isHit || play.field->isEnded);
  // The path is wider than it looks, but never takes the press on another tile.
  play.Tap(slide);
  EXPECT_TRUE(slide.isHit);
  TileBase& next = play.RunUntil(0);
  play.Tap(next);
  EXPECT_TRUE(next.isHit);
}
