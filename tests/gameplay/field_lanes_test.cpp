#include "charts/midi_generator_new.h"
#include "engine/data/random.h"
#include "gameplay/played_field.h"

// Where tiles fall, seen as they are played.

using Cantrel::NoteDataType;

namespace {

constexpr int kTile = 100;  // ticks

struct Lanes : PlayedField {
  Lanes() { MidiGeneratorNew::tickPerTile() = kTile; }

  // A note that follows the one before after `gap` ticks.
  Cantrel::NoteData& Add(int chartLane, int gap = kTile, NoteDataType type = NoteDataType::Single) {
    const int after = setup.notes.empty() ? 0 : setup.notes.back()->midiTimeOff() + gap;
    Cantrel::NoteData& note = PlayedField::Add(1 + float(after) / 400, chartLane, type);
    note.midiTimeOn = after;
    note.midiDuration = 10;
    note.forceLanePos = false;
    return note;
  }
  // The lanes of all notes as they were when each was hit.
  std::vector<int> Play() {
    std::vector<int> lanes;
    field->OnTileHit_PointerDown.Add([&](TileBase& tile, Vec3) { lanes.push_back(tile.lane); });
    field->SetAutoplay(true);
    Start();
    while (!field->isEndLastTile) app.step();
    return lanes;
  }
};

}  // namespace

TEST(FieldLanes, FreeTilesChangeSidesAndDifferEachTime) {
  std::vector<int> before;
  for (int play = 0; play < 2; ++play) {
    Lanes field;
    for (int i = 0; i < 60; ++i) {
      field.Add(2);
      if (i % 10 == 9) {
        field.Add(1, kTile, NoteDataType::Dual_Single);
        field.Add(1, -10, NoteDataType::Dual_Single);
      }
    }
    if (play == 1) Dice().Seed(99);
    const std::vector<int> lanes = field.Play();
    ASSERT_EQ(lanes.size(), 72u);
    for (size_t i = 1; i < lanes.size(); ++i) {
      const bool isPartner = i % 12 == 11;
      if (isPartner) {
        EXPECT_EQ(lanes[i], (lanes[i - 1] + 2) % 4);
      } else {
        EXPECT_NE(lanes[i] % 2, lanes[i - 1] % 2) << i;
      }
    }
    EXPECT_NE(lanes, before);
    before = lanes;
  }
}

// Lane 1 before the fixed one takes its neighbours back to the chart as far as they would collide.
TEST(FieldLanes, AFixedLaneTakesJoinedTilesBackToTheChart) {
  Lanes field;
  for (int i = 0; i < 20; ++i) {
    field.Add(3);
    field.Add(0, 20);
    field.Add(1, 20);
    field.Add(2, 20).forceLanePos = true;
  }
  const std::vector<int> lanes = field.Play();
  ASSERT_EQ(lanes.size(), 80u);
  for (size_t i = 0; i < lanes.size(); i += 4) {
    EXPECT_EQ(lanes[i + 3], 2);
    EXPECT_EQ(lanes[i + 2], 1);
    EXPECT_NE(lanes[i + 1], 1);
    EXPECT_NE(lanes[i + 1], lanes[i]);
  }
}

// Otherwise two fingers would meet in one place. The first chart fixes the lanes; in the second a fixed lane
// takes the pair back to the chart.
TEST(FieldLanes, EachSlideOfAPairStaysInItsHalf) {
  for (const bool isFixed : {true, false}) {
    Lanes field;
    for (int i = 0; i < 10; ++i) {
      for (const int lane : {0, 2}) {
        Cantrel::NoteData& slide = field.Add(lane, lane == 0 ? kTile : -10, NoteDataType::Dual_Slide);
        slide.forceLanePos = isFixed;
        slide.duration = slide.durationScaleApplied = 0.2f;
        slide.segmentLane = {lane, 3 - lane};
        slide.segmentMidi = {5, 10};
        slide.segmentDurationScaled = {0.1f, 0.1f};
        slide.laneSlider = 3 - lane;
      }
      field.Add(i % 4, 20);
      field.Add((i + 1) % 4, 20).forceLanePos = true;
    }
    int slides = 0;
    field.field->OnTileHit_PointerDown.Add([&](TileBase& tile, Vec3) {
      if (!tile.dual_tile) return;
      ++slides;
      EXPECT_EQ(tile.endSliderLane, tile.lane ^ 1);
      for (const int lane : *tile.SegmentLanes()) EXPECT_EQ(lane / 2, tile.lane / 2);
    });
    field.Play();
    EXPECT_EQ(slides, 20);
  }
}

TEST(FieldLanes, TwoHandsKeepToTheirSides) {
  Lanes field;
  for (int i = 0; i < 40; ++i) {
    Cantrel::NoteData& note = field.Add(0);
    note.inCompanionPhase = true;
    note.nodeID = i % 4 ? MidiGeneratorNew::NOTE_MAIN : MidiGeneratorNew::NOTE_SUPPORT;
  }
  const std::vector<int> lanes = field.Play();
  for (size_t i = 0; i + 4 < lanes.size(); i += 4) {
    EXPECT_TRUE(lanes[i] == 0 || lanes[i] == 3) << i;  // the supporting hand stays outside
    for (size_t main = i + 1; main < i + 3; ++main) EXPECT_NE(lanes[main] / 2, lanes[i] / 2) << main;
    // The main hand's last note makes room for the supporting one.
    EXPECT_EQ(lanes[i + 3], lanes[i] == 0 ? 1 : 2) << i;
  }
}

// In some songs a section's first notes give way to a longer one before them.
TEST(FieldLanes, LeaveOutBothNotesOfAPair) {
  PlayedField play;
  MidiGeneratorNew::played().checkOverlappedNotes = true;
  play.Add(1, 0, NoteDataType::Multi, 2);
  for (const int lane : {0, 2}) play.Add(2, lane, NoteDataType::Dual_Single).noteEvent = 1;
  play.Add(4, 1);
  play.Start();
  play.app.step();
  ASSERT_EQ(play.field->activeTiles.size(), 2u);
  EXPECT_FLOAT_EQ(play.Tile(1).Bottom(), play.field->HeightOf(4));
}
