/*
 * Checks that the field and its sound stay together: through changes of speed, pauses, uneven
 * frames, long hitches and a second loop. The tests lay out notes, start the field and step the
 * app by hand, then compare the song's position with the field's time or with the height of the
 * tiles. At the usual speed the field climbs 19.2 units a second, which turns heights into
 * seconds. The sound runs 0.03 s ahead of the field, so most comparisons take that delay off
 * first. The parameterized test at the end repeats this for whole songs with different charts.
 */
#include <set>

#include "allocations.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "gameplay/played_field.h"
#include "session/counter.h"
#include "session/global_service.h"

// Field and sound, held together.

using Cantrel::NoteDataType;

TEST(FieldTime, TheFirstTileIsOnTheLineWithItsSound) {
  PlayedField play;
  play.AddTaps(4, 12, 1);
  play.Start();
  play.app.run(1);
  const float height = play.field->cam->object().Position().y;
  play.app.run(1);
  EXPECT_NEAR(play.field->cam->object().Position().y - height, 19.2f, 0.01f);
  EXPECT_NEAR(play.Above(play.Tile(0)), 0.5f * 19.2f, 0.05f);
  play.app.run(0.5);
  EXPECT_NEAR(play.Above(play.Tile(0)), 0, 0.05f);
  EXPECT_NEAR(play.song->Position(), 12.03, 0.005);
  EXPECT_EQ(play.song->volume, 1);
}

// Developers play at half the speed, or begin to in the middle.
TEST(FieldTime, TheSongFollowsTheTimeOfTheGame) {
  PlayedField play;
  play.AddTaps(60, 1, 0.5f);
  play.field->SetAutoplay(true);
  play.Start();
  for (const float scale : {1.0f, 0.5f, 2.0f}) {
    Time().SetScale(scale);
    play.app.run(4);
    const double heard = play.field->GetAudioTime() - play.field->delaySync();
    EXPECT_NEAR(heard, play.field->elapsedTime(), 0.03) << scale;
  }
}

// Frames come unevenly; the field mustn't show it.
TEST(FieldTime, ClimbsInEvenSteps) {
  PlayedField play;
  play.AddTaps(60, 1, 0.5f);
  play.field->SetAutoplay(true);
  play.Start();
  play.app.run(5);
  const SceneObject& camera = play.field->cam->object();
  const double startTime = Time().GameTime();
  const float startHeight = camera.Position().y;
  float before = 0, worst = 0;
  for (int frame = 0; frame < 600; ++frame) {
    const float from = camera.Position().y;
    // A step lasts 1/60 s by itself, so the hitch only adds the difference, which is negative for
    // the short frames.
    play.app.hitch(Dice().Range(0.013f, 0.020f) - 1.0 / 60);
    play.app.step();
    const float step = camera.Position().y - from;
    // The first second is left for the movement to settle, which also avoids dividing by the zero
    // that before starts with. After that, neighbouring steps may differ by 3% at most, although
    // the frames themselves last between 13 and 20 ms.
    if (frame > 60) worst = std::max(worst, std::abs(step / before - 1));
    before = step;
  }
  EXPECT_LT(worst, 0.03f);
  // Even steps alone could still add up to a wrong speed, so the whole climb is measured too. It
  // may be off by what the field covers in 0.02 s.
  EXPECT_NEAR(camera.Position().y - startHeight, (Time().GameTime() - startTime) * 19.2, 0.02 * 19.2);
}

// Tiles, events and judgements come from what is there already.
TEST(FieldTime, NothingIsAllocatedWhileTheFieldPlays) {
  PlayedField play;
  play.AddTaps(200, 1, 0.07f);
  play.field->SetAutoplay(true);
  play.Start();
  // Lets the field play for a while before counting, so that whatever is set up on first use isn't
  // counted.
  play.app.run(6);
  GlobalService::Instance()->SetInGamePlay(true);
  EXPECT_EQ(CountAllocations([&] { play.app.run(6); }), 0);
  // Shows that tiles really were being hit; a field standing still would allocate nothing either.
  EXPECT_GT(counter().perfect, 100);
}

// Sound that goes on long after the last note may be a second round, but only if that leaves the notes whole.
TEST(FieldTime, ALoopLastsAsLongAsItsNotes) {
  // Half the sound is a loop only if the last note fits into it. Of 50 s, half is 25 s: enough for
  // a last note at 20 s, but not for one at 30 s, so that song keeps its full 50 s.
  const struct { double song, lastNote, loop; } songs[] = {{40, 30, 40}, {50, 30, 50}, {50, 20, 25}};
  for (const auto& song : songs) {
    PlayedField play;
    play.AddTaps(2, 1, float(song.lastNote) - 1);
    play.songLength = song.song;
    play.field->SetAutoplay(true);
    play.Start();
    const double start = Time().GameTime();
    while (play.field->isPlaying) play.app.step();
    // The first touch comes 2.5 s after the start, and a second stays for what is still to be seen.
    EXPECT_NEAR(Time().GameTime() - start, song.loop + 3.5, 0.1) << song.song;
  }
}

// A song that a source of the scene plays, as some players and the tutorial have it.
TEST(FieldTime, ASourceKeepsTimeToo) {
  PlayedField play;
  // Has to be set before Setup, which is called by hand here because the clip is handed over with
  // it.
  preferences().SetInt("gm_use_superpowered", 0);
  play.AddTaps(20, 1, 0.5f);
  play.setup.scaleBegin = 1.25f;
  play.setup.clip = MakeClip("song", 30 * 8000, 1, 8000);
  play.field->Setup(std::move(play.setup));
  play.field->SetAutoplay(true);
  ASSERT_TRUE(play.field->StartGame());
  play.app.run(5);
  play.field->Pause();
  play.app.run(1);
  play.field->Resume();
  play.app.run(1);
  // The source counts in the clip's own time, which runs 1.25 times as fast as the field's. The
  // second spent in the pause must show on neither side.
  EXPECT_NEAR(play.field->source->time(), (play.field->elapsedTime() + 0.03) * 1.25, 0.02);
  EXPECT_GT(play.field->source->time(), 5);
  EXPECT_TRUE(play.field->isPlaying);
}

// What the frame of the touch held of the time before it is none of the field's.
TEST(FieldTime, ASongThatATouchStartsIsWithItsFieldWhateverTheFrame) {
  for (const double frame : {0.02, 0.18, 0.5}) {
    PlayedField play;
    play.AddTaps(20, 1, 1);
    play.Start();
    const TileBase& tile = play.RunUntil(0.1f);
    play.field->Pause();
    play.app.run(1);
    // Lengthens the frame that holds the touch to the given time. If the song or the field took
    // that time for its own, the two would be apart by up to half a second.
    play.app.hitch(frame - 1 / 60.0);
    play.Press(1, tile);
    play.app.run(0.2);
    ASSERT_TRUE(play.field->isPlaying);
    const double heard = play.field->GetAudioTime() - play.field->delaySync();
    EXPECT_NEAR(heard, play.field->elapsedTime(), 0.005) << frame;
  }
}

// The game stood still right after the tap.
TEST(FieldTime, EvenTheFirstTileFallsAWhile) {
  PlayedField play;
  play.AddTaps(2, 1, 1);
  play.Start();
  play.app.hitch(8);
  play.app.step();
  // Even 8 s without a frame leave the tile 0.2 s above the line, or 3.84 units, so that the
  // player can still see it coming.
  EXPECT_NEAR(play.Above(play.Tile(0)), 0.2f * 19.2f, 0.01f);
}

namespace {

// One kind of song for the test below. The arrange function changes the notes or the row after the
// plain taps are laid out and before the field starts.
struct Drift {
  const char* what;
  void (*arrange)(PlayedField& play);
  bool inSecondLoop = false;
};
// GoogleTest finds this by its name and argument type, and a failure then shows the words instead
// of the bytes of the struct.
void PrintTo(const Drift& drift, std::ostream* out) {
  *out << drift.what;
}

void SetTempo(PlayedField& play) {
  play.row->speedByTempo = std::make_shared<SpeedList>(SpeedList{{0, 19.2f}, {40, 26}, {110, 15}});
}
// Two sections of another speed: in the sound, what follows comes sooner or later than in the chart.
void SetSections(PlayedField& play) {
  play.setup.trackDuration = "0;60;120";
  play.setup.trackScale = "1;1.25;0.8";
  // The times in the sound are worked out by hand. The middle minute at 1.25 takes 48 s and ends
  // at 108 s, so a note at 150 s in the chart is heard at 108 + 30 / 0.8 = 145.5 s.
  for (const auto& note : play.setup.notes) {
    const float t = note->timeAppear;
    note->timeAppearScaleApplied = t < 60 ? t : t < 120 ? 60 + (t - 60) / 1.25f : 108 + (t - 120) / 0.8f;
    note->indexTrack = t < 60 ? 1 : t < 120 ? 2 : 3;
  }
}
void AddBigTiles(PlayedField& play) {
  Cantrel::NoteList& notes = play.setup.notes;
  // Each big tile lasts 3 s, so the four notes that follow it at steps of 0.75 s, up to the very
  // end of it, are taken out. The second index counts in the list already shortened by the first.
  for (const size_t at : {50u, 150u}) {
    notes[at]->type = NoteDataType::Big_Tile;
    notes[at]->durationScaleApplied = notes[at]->duration = 3;
    notes[at]->numberOfTap = 3;
    notes.erase(notes.begin() + ptrdiff_t(at) + 1, notes.begin() + ptrdiff_t(at) + 5);
  }
}
void SetWindow(PlayedField& play) {
  play.row->startTime = 20;
  play.row->endTime = 170;
  // Of the 180 notes that remain the last is at 135.25 s, before the end of the window.
  play.setup.notes.resize(180);
}

}  // namespace

class FieldDrift : public testing::TestWithParam<Drift> {};

// Songs of three minutes on a sound card whose clock runs a little fast, with a hitch now and then.
TEST_P(FieldDrift, EveryTileCrossesTheLineWithItsSound) {
  for (const int frameRate : {60, 144}) {
    PlayedField play;
    const auto frame = [&] {
      play.app.hitch(1.0 / frameRate - 1.0 / 60);
      play.app.step();
    };
    play.AddTaps(230, 1, 0.75f);
    GetParam().arrange(play);
    // Over 200 s this adds up to 0.04 s, twice what is allowed below, so a field that never
    // corrected itself would fail.
    play.songRate = 1.0002;
    play.songLength = GetParam().inSecondLoop ? 40 : 200;
    // Keeps the notes within the 40 s of the loop: the fiftieth is at 37.75 s.
    if (GetParam().inSecondLoop) play.setup.notes.resize(50);
    play.OfferEndless([](const EndlessAnswers& answers) { answers.yes(); });
    const Cantrel::NoteList notes = play.setup.notes;
    play.field->SetAutoplay(true);
    play.Start();
    if (GetParam().inSecondLoop) {
      while (play.field->currentLoop == 0) play.app.step();
      play.app.run(10);
      play.field->Pause();
      play.app.run(3);
      // Autoplay is off for the moment, so it is the test's own tap on the next tile that ends the
      // pause, although that tile is still more than 3 units up.
      play.field->SetAutoplay(false);
      TileBase* next = nullptr;
      for (const Ref<TileBase>& tile : play.field->activeTiles) {
        if (!next && !tile->isHit) next = tile.Get();
      }
      ASSERT_TRUE(next);
      EXPECT_GT(play.Above(*next), 3);
      play.Tap(*next);
      ASSERT_TRUE(play.field->isPlaying);
      play.field->SetAutoplay(true);
    }

    std::set<int> crossed;
    size_t measured = 0;
    double worst = 0;
    int untilHitch = frameRate * 7;
    const bool isWindow = play.row->IsHaveStartEndTime();
    const double delay = isWindow ? 0 : 0.03;
    const double scale = play.field->CurrentScale();
    while (!play.field->isEndLastTile) {
      if (--untilHitch == 0) {
        play.app.hitch(0.3);
        untilHitch = frameRate * 7;
      }
      frame();
      ASSERT_FALSE(play.field->isEnded);
      for (const Ref<TileBase>& tile : play.field->activeTiles) {
        const float above = play.Above(*tile);
        // Each tile is measured once, in the first frame that finds it on or below the line.
        if (above > 0 || !crossed.insert(tile->globalIndex).second) continue;
        ++measured;
        // Zero or negative, since the tile has already crossed: 0.192 units below the line at a
        // speed of 19.2 is 0.01 s ago. Adding it takes the sound back to the moment of crossing,
        // so the length of a frame doesn't count as an error.
        const double since = above / play.field->currentCameraSpeed;
        // The song's position is in the time of the sound, so it is divided by the scale, and the
        // start of a window is taken off to compare it with the note's time.
        const double heard = play.song->Position() / scale + since - play.row->startTime / scale;
        const double late = heard - delay - tile->noteData->timeAppearScaleApplied / scale;
        worst = std::max(worst, std::abs(late));
      }
    }
    EXPECT_LT(worst, 0.02) << frameRate << " frames a second";
    EXPECT_GE(crossed.size(), GetParam().inSecondLoop ? 30 : notes.size() - 2);
    EXPECT_GE(measured, crossed.size() * 9 / 10);
  }
}

INSTANTIATE_TEST_SUITE_P(Songs, FieldDrift,
                         testing::Values(Drift{"one speed", [](PlayedField&) {}},
                                         Drift{"sections", SetSections}, Drift{"three tempos", SetTempo},
                                         Drift{"two big tiles", AddBigTiles}, Drift{"a window", SetWindow},
                                         Drift{"a second loop with a pause", [](PlayedField&) {}, true}),
                         [](const auto& info) {
                           // GoogleTest allows no spaces in these names, so "three tempos" becomes
                           // "three_tempos".
                           std::string name;
                           for (const char c : std::string_view(info.param.what)) name += c == ' ' ? '_' : c;
                           return name;
                         });
