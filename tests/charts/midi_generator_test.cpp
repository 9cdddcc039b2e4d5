/*
 * Turns small MIDI charts into tiles and checks their kinds, lanes, times and speeds, and what
 * happens to broken ones. Read calls Parse, which takes a ChartTask and returns everything in a
 * ParsedChart; Generate goes the way of a real play, where the chart's header changes the song's
 * row and callbacks bring the result. Told writes tiles as short text, so that a whole chart can
 * be compared in one line. GenerateNotes leaves results in statics such as played() and
 * tickPerTile(), which stay until another chart replaces them. In these charts a second has 960
 * ticks unless a tempo says otherwise.
 */
#include "charts/midi_generator_new.h"

#include "charts/crypto_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/data/crypto.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "small_charts.h"

using Cantrel::NoteData;
using Cantrel::NoteList;

namespace {

// Three sections without bounds of their own. The unit of 250 is in milliseconds here: 0.25 * 960
// gives tiles of 240 ticks.
ChartTask Task(float noteTimeUnit = 250) {
  ChartTask task;
  task.sections = {{0, 0, 0}, {1, 1, 1}, {}};
  task.noteTimeUnit = noteTimeUnit;
  task.beginDistanceBySecond = 1500;
  return task;
}

// Parse reports failures in the chart's error and doesn't throw, so a test that expects tiles has
// to look at it, as this does.
ParsedChart Read(const std::string& bytes, ChartTask task = Task()) {
  ParsedChart chart = MidiGeneratorNew::Parse(bytes, std::move(task));
  EXPECT_EQ(chart.error, "");
  return chart;
}

// "Slide 0@0-995(2:995)": kind, lane, first and last tick, then lane and ticks of each point. "x2" are taps,
// "&" a companion phase, "!" a lane that stays.
std::string Told(const NoteList& notes) {
  std::string text;
  for (const auto& note : notes) {
    if (!text.empty()) text += " ";
    text += std::string(EnumName(note->type)) + " " + std::to_string(note->laneIndex) + "@" +
            std::to_string(note->midiTimeOn) + "-" + std::to_string(note->midiTimeOff());
    // Plain tiles have no segments at all, which the first condition catches. The ticks are
    // lengths, not positions: the segments of a slide add up to the slide.
    for (size_t i = 0; note->segmentLane && i < note->segmentLane->size(); ++i) {
      text += (i ? " " : "(") + std::to_string(note->segmentLane->at(i)) + ":" +
              std::to_string(note->segmentMidi->at(i)) + (i + 1 == note->segmentLane->size() ? ")" : "");
    }
    if (note->numberOfTap) text += "x" + std::to_string(note->numberOfTap);
    if (note->inCompanionPhase) text += "&";
    if (note->forceLanePos) text += "!";
  }
  return text;
}

// What a player's game is told about a song.
struct Outcome {
  NoteList notes;
  std::optional<SpeedList> speeds;
  std::string error;
  int completed = 0, failed = 0;
};

// The callbacks fill a local by reference, so they have to be called before GenerateNotes returns.
// The song isn't const: the header's values are written into it.
Outcome Generate(const std::string& bytes, ConfigSongDataItem& song) {
  Outcome outcome;
  MidiGeneratorNew().GenerateNotes(
      bytes, &song, {},
      [&](const NoteList& notes, const std::optional<SpeedList>& speeds) {
        ++outcome.completed;
        outcome.notes = notes;
        outcome.speeds = speeds;
      },
      [&](const std::string& error) {
        ++outcome.failed;
        outcome.error = error;
      });
  return outcome;
}

// Puts a fresh row into the caller's pointer and returns a reference to it. The pointer has to
// outlive the reference, and a further call with the same pointer replaces the row.
ConfigSongDataItem& Song(std::shared_ptr<ConfigSongDataItem>& song, float noteTimeUnit = 250) {
  song = std::make_shared<ConfigSongDataItem>();
  song->str_SongClip = "0;0;0";
  song->str_SongSpeed = "1;1;1";
  song->beginDistanceBySecond = 1500;
  song->noteTimeUnit = noteTimeUnit;
  return *song;
}

// Three touching notes of half a tile each, which can join into one of 360 ticks. The velocity of
// the first chooses what they become.
const ChartNotes kRun = {{97, 0, 120, 110}, {97, 120, 240}, {97, 240, 360}};
const ChartNotes kBigRun = {{97, 0, 120, 127}, {97, 120, 240}, {97, 240, 360}};
// The second note begins while the first still sounds, which ties them into a slide. The third
// shares a mere 5 ticks with the second and stays apart.
const ChartNotes kChain = {{96, 0, 1000}, {98, 500, 995}, {99, 990, 1400}};
const ChartNotes kDoubleChain = {{96, 0, 1000, 110}, {99, 500, 1300}, {97, 1200, 1500}};

}  // namespace

// A tile is 240 ticks long.
TEST(MidiGenerator, ShapesTheTilesOfAMainTrack) {
  using Switch = bool ChartSwitches::*;
  // Each chart is read twice, first with the task's switches as they are, then with the one named
  // in element off. Where on and off are equal, that element must not touch such notes. A lane is
  // the note modulo 4: 96 is lane 0, 103 is lane 3 and 82 is lane 2. The partner of a pair lies
  // two lanes further, so lane 1 goes with lane 3. A split slide ends each part where the next
  // note begins: starts at 0, 500, 1000, 1500 and the end at 2000 give segments of 1000, 500 and
  // 500.
  const struct {
    const char* what;
    const char* track;
    ChartNotes notes, support;
    Switch element;
    const char *on, *off;
  } cases[] = {
      {"a run", "main", kRun, {}, &ChartSwitches::LongDotTile, "Multi_Sfx 1@0-360", "Multi 1@0-360"},
      {"a big tile",
       "main",
       kBigRun,
       {},
       &ChartSwitches::BigTile,
       "Big_Tile 1@0-360x2!",
       "Multi_Sfx 1@0-360"},
      {"two quiet short notes that touch",
       "main",
       {{97, 0, 120, 90}, {97, 124, 240, 90}},
       {},
       &ChartSwitches::BigTile,
       "Single 1@124-240",
       "Single 1@124-240"},
      {"a loud short note before a long one",
       "main",
       {{97, 0, 120, 110}, {97, 120, 600}},
       {},
       &ChartSwitches::BigTile,
       "Multi 1@120-600",
       "Multi 1@120-600"},
      {"a slide",
       "main",
       kChain,
       {},
       &ChartSwitches::SliderTile,
       "Slide 0@0-995(2:995) Multi 3@990-1400",
       "Multi 0@0-500 Multi 2@500-995 Multi 3@990-1400"},
      {"the tiles of a split slide lie apart",
       "main",
       {{97, 0, 600}, {96, 500, 1100}, {97, 1000, 1600}, {96, 1500, 2000}},
       {},
       &ChartSwitches::SliderTile,
       "Slide 1@0-2000(0:1000 1:500 0:500)",
       "Multi 1@0-500 Multi 3@500-1000 Multi 1@1000-1500 Multi 0@1500-2000"},
      {"a split slide that stays in its lane",
       "main",
       {{97, 0, 1000}, {97, 500, 1600}},
       {},
       &ChartSwitches::SliderTile,
       "Slide 1@0-1000(1:1000)",
       "Multi 1@0-1000"},
      {"a pair of slides",
       "main",
       kDoubleChain,
       {},
       &ChartSwitches::Intensity,
       "Dual_Slide 2@0-1500(1:1200 3:300) Dual_Slide 0@0-1500(3:1200 1:300)",
       "Dual_Multi 2@0-1500(3:1200 1:300) Dual_Multi 0@0-1500(3:1200 1:300)"},
      {"a pair",
       "main",
       {{97, 0, 120, 100}},
       {},
       &ChartSwitches::Intensity,
       "Dual_Single 3@0-120 Dual_Single 1@0-120",
       "Single 1@0-120"},
      {"two hands",
       "main",
       {{96, 120, 200}, {98, 240, 300, 120}, {99, 480, 500}},
       {{85, 0, 480}},
       &ChartSwitches::CompanionTile,
       "Multi 1@0-480&! Single 0@120-200&! Single 2@240-300&! Single 3@480-500",
       "Single 0@120-200! Single 2@240-300! Single 3@480-500"},
      {"unmarked notes make no slide in main2",
       "main2",
       {{96, 0, 1000, 90}, {98, 500, 995, 90}},
       {},
       &ChartSwitches::SliderTile,
       "Multi 0@0-1000! Multi 2@500-995!",
       "Multi 0@0-1000! Multi 2@500-995!"},
      {"flicks",
       "main2",
       {{97, 0, 120, 97}},
       {},
       &ChartSwitches::WavyAndFlickNote,
       "Single_Flick 1@0-120!",
       "Single 1@0-120!"},
      {"notes beyond the lanes",
       "main",
       {{103, 0, 120}, {82, 480, 600}},
       {},
       &ChartSwitches::BigTile,
       "Single 3@0-120 Single 2@480-600",
       "Single 3@0-120 Single 2@480-600"},
  };
  TestApp app;
  for (const auto& test : cases) {
    std::vector<MidiTrack> tracks = {Track(test.track, test.notes)};
    if (!test.support.empty()) tracks.push_back(Track("support", test.support));
    ChartTask task = Task();
    // The task is passed by copy, so the same one can be used again with a switch turned off.
    EXPECT_EQ(Told(Read(Chart(tracks), task).notes), test.on) << test.what;
    task.switches.*test.element = false;
    EXPECT_EQ(Told(Read(Chart(tracks), task).notes), test.off) << test.what << ", off";
  }
}

TEST(MidiGenerator, ATileIsAsLongAsTheSongSays) {
  TestApp app;
  const std::string chart =
      Chart({Track("main", {{96, 0, 240}, {98, 480, 721}, {97, 1000, 1040}, {97, 1010, 1020}})});
  const ParsedChart parsed = Read(chart);
  EXPECT_EQ(parsed.tickPerTile, 240);
  EXPECT_EQ(Told(parsed.notes), "Single 0@0-240 Multi 2@480-721 Single 1@1000-1040 Single 1@1010-1020");
  EXPECT_EQ(parsed.notes[0]->duration, 0);
  EXPECT_FLOAT_EQ(parsed.notes[1]->duration, 241 / 960.0f);
  // Half a second a quarter makes 240 ticks 0.25 s, and 4.8 / 0.25 = 19.2.
  EXPECT_EQ(parsed.speeds, SpeedList({{0, 4.8f / (0.5f / 480 * 240)}}));

  MidiFile faster;
  // 480 ticks in 0.48 s make a tick of 1 ms, so 250 ms would be 250 ticks exactly. The float
  // quotient comes out as 251, and charts are played with that value.
  faster.tracks = {{"", {MidiEvent::TempoAt(0, 480000)}}, Track("main", {{96, 0, 240}})};
  EXPECT_EQ(Read(faster.Write()).tickPerTile, 251) << "in single precision";
}

TEST(MidiGenerator, SectionsMoveTheNotesAndMarkTheirBorders) {
  TestApp app;
  ChartNotes notes;
  // With sections at 0, 35 and 70 s the notes fall into groups of 1, 2, 34, then 40, 60, then 80,
  // 90, 91. The first and last note of each group get the events 1 to 6, and those between get -1.
  for (const uint32_t second : {1, 2, 34, 40, 60, 80, 90, 91})
    notes.push_back({96, second * 960, second * 960 + 99});
  const std::string chart =
      Chart({Track("main", notes)}, R"({"str_SongClip":"0;35;70","str_SongSpeed":"1;2;1"})");
  std::shared_ptr<ConfigSongDataItem> row;
  ConfigSongDataItem& song = Song(row);
  // Asking fills the row's list while its sections still start at 0. The header's sections have to
  // replace that list, or the check at the end would find the old one.
  EXPECT_EQ(song.SongTrackClipScaled().size(), 3u);  // kept from before the header is known
  // The second play starts from a row that the first has changed already, and has to come out the
  // same.
  for (int play = 1; play <= 2; ++play) {
    const Outcome outcome = Generate(chart, song);
    ASSERT_EQ(outcome.notes.size(), 8u);
    std::string events;
    for (const auto& note : outcome.notes) events += std::to_string(note->noteEvent) + " ";
    EXPECT_EQ(events, "1 -1 2 3 4 5 -1 6 ") << "play " << play;
    // 35 + 5 / 2, as the second section runs at double speed; the note at 80 comes to 52.5 + 10.
    EXPECT_FLOAT_EQ(outcome.notes[3]->timeAppearScaleApplied, 37.5f);
    EXPECT_FLOAT_EQ(outcome.notes[5]->timeAppearScaleApplied, 62.5f);
    EXPECT_TRUE(outcome.notes[7]->isLastNote);
  }
  EXPECT_EQ(song.SongTrackClipScaled(), std::vector<float>({0, 35, 52.5f}));
}

TEST(MidiGenerator, PlaysAPartOfASong) {
  TestApp app;
  ChartTask task = Task();
  task.startTime = 10;
  task.endTime = 20;
  const ParsedChart chart =
      Read(Chart({Track("main", {{96, 9504, 9510}, {97, 11520, 11600}, {98, 19296, 19300}})}), task);
  EXPECT_EQ(Told(chart.notes), "Single 1@11520-11600 Single 1@11520-11600");
  EXPECT_EQ(chart.notes[0]->timeAppear, 10);
  EXPECT_FLOAT_EQ(chart.notes[1]->timeAppear, 12);
}

TEST(MidiGenerator, MoodsAndMotifsComeFromTheirTracks) {
  // The motif starts at tick 960 together with the second note of the main track, which is why
  // that note keeps its lane.
  TestApp app;
  const std::vector<MidiTrack> tracks = {Track("main", {{96, 480, 500}, {97, 960, 999}}),
                                         Track("motif_main", {{60, 960, 999}}),
                                         Track("relation", {{0, 480, 490, 20},
                                                            {0, 960, 970, 38},
                                                            {0, 1000, 1001, 20},
                                                            {9, 1100, 1101, 99},
                                                            {0, 1920, 1930, 39},
                                                            {1, 1920, 1930, 125},
                                                            {5, 2880, 2890, 95}})};
  ChartTask task = Task();
  ParsedChart chart = Read(Chart(tracks), task);
  std::string moods;
  for (const MoodChange& mood : chart.moods)
    moods += ToText(mood.time, 3) + ":" + std::to_string(mood.mood) + " ";
  // Seven signals leave three moods, at ticks 960, 1920 and 2880. The two signals at 1920 make one
  // change between them.
  EXPECT_EQ(moods, "1.000:0 2.000:1 3.000:3 ");
  EXPECT_EQ(app.logged("duplicate signal moodchange"), 1);
  EXPECT_EQ(Told(chart.notes), "Single 0@480-500 Single 1@960-999!");
  task.switches = ChartSwitches::AllOff();
  chart = Read(Chart(tracks), task);
  EXPECT_TRUE(chart.moods.empty());
  // Without its switches a chart brings no speeds at all, which isn't the same as an empty list.
  EXPECT_FALSE(chart.speeds);
  EXPECT_EQ(Told(chart.notes), "Single 0@480-500 Single 1@960-999");
  // Now notes without a motif beside them keep their lanes too.
  task.switches.forceMotif = true;
  EXPECT_EQ(Told(Read(Chart(tracks), task).notes), "Single 0@480-500! Single 1@960-999!");
}

TEST(MidiGenerator, TheHeaderChangesTheSong) {
  TestApp app;
  std::shared_ptr<ConfigSongDataItem> row;
  ConfigSongDataItem& song = Song(row);
  song.isChangePitch = true;
  // Where both tracks are present main2 is played, as lane 1 shows. The header's shorter tile
  // makes the 240 ticks a long one; with the row's 250 they would be a short one.
  const std::vector<MidiTrack> tracks = {Track("main", {{96, 0, 240}}), Track("main2", {{97, 0, 240}})};
  EXPECT_EQ(
      Told(
          Generate(Chart(tracks, R"({"gameSpeedIncrease":0,"addExtraDistance":7,"noteTimeUnit":0.11})"), song)
              .notes),
      "Multi 1@0-240!");
  EXPECT_FALSE(song.isChangePitch);
  // The header's 0 doesn't arrive here, unlike its extra distance.
  EXPECT_EQ(song.gameSpeedIncrease, 0.25f);
  EXPECT_EQ(song.addExtraDistance, 7);
  EXPECT_FALSE(MidiGeneratorNew::canMovePerfectLine());
  EXPECT_TRUE(MidiGeneratorNew::played().checkOverlappedNotes);

  // The first track holds too few events for a chart of the old kind, and its name differs in the
  // capital letter. The static from the previous chart stays as it was.
  const Outcome old = Generate(Chart({Track("Main", {{60, 0, 240}})}, "a comment"), song);
  EXPECT_EQ(old.completed, 0) << "fewer than eleven events: only the first track is read";
  EXPECT_FALSE(MidiGeneratorNew::canMovePerfectLine()) << "a chart without a main track leaves it";
}

TEST(MidiGenerator, ChoosesTheTutorialForWhatIsNew) {
  TestApp app;
  ConfigManager::Instance()->configsFrb->newGameplayConfig =
      R"({"generalEnabled": true, "sliderTile": "enable,song_start", "bigTile": "enable,song_start"})";
  ChartNotes notes = kChain;
  // Moved by 2400 ticks, well behind the slide's end at 1400, so the two elements don't run into
  // each other.
  for (const ChartNote& note : kBigRun)
    notes.push_back({note.note, note.on + 2400, note.off + 2400, note.velocity});
  const std::string chart = Chart({Track("main", notes)});
  std::shared_ptr<ConfigSongDataItem> row;
  // The number kept in the preferences tells what was shown before. From 0 the slide's chart
  // offers tutorial 1, from 1 it offers 3, and with 7 there is nothing left to teach.
  for (const auto& [seen, tutorial] : {std::pair(0, 1), std::pair(1, 3), std::pair(7, 0)}) {
    preferences().SetInt("music_tut", seen);
    Generate(chart, Song(row));
    EXPECT_EQ(MidiGeneratorNew::played().music_tut, tutorial) << seen;
  }
}

TEST(MidiGenerator, OldChartsTellTheirTilesByTheNote) {
  TestApp app;
  // The note itself chooses the kind here. Two of one family at the same tick become a pair, but
  // 60 with 100 stay two tiles. Note 113 is short although it lasts 200 ticks, 110 gives no tile,
  // and 11 is a mood signal.
  const ChartNotes notes = {{11, 960, 970},    {60, 960, 1000},   {64, 960, 1000},   {60, 1920, 2400},
                            {64, 1920, 2400},  {100, 2880, 3360}, {101, 2880, 3360}, {60, 3840, 4000},
                            {100, 3840, 4000}, {113, 4800, 5000}, {110, 5000, 5200}, {120, 5760, 6000},
                            {90, 6720, 6730}};
  const ParsedChart chart = Read(Chart({Track("piano", notes)}), Task(0.05f));
  std::string kinds;
  for (const auto& note : chart.notes)
    kinds += std::to_string(note->nodeID) + " " + std::string(EnumName(note->type)) + ", ";
  EXPECT_EQ(
      kinds,
      "60 Dual_Single, 64 Dual_Single, 60 Dual_Multi, 64 Dual_Multi, 100 Dual_Multi_Sfx, 101 Dual_Multi_Sfx, "
      "60 Multi, 100 Multi_Sfx, 113 Single, 120 Companion_Tile, 90 Single, ");
  EXPECT_TRUE(chart.notes[0]->tutorial2_firstNote);
  ASSERT_EQ(chart.moods.size(), 1u);
  EXPECT_EQ(chart.moods[0].mood, 12);
  // The mood changes half a tile of 86 ticks before its note at one second, so at about 0.955.
  EXPECT_FLOAT_EQ(chart.moods[0].time, 1 - 0.5f * 86 / 960);
}

TEST(MidiGenerator, OldChartsTakeTheTileFromTheBeginDistance) {
  TestApp app;
  ChartNotes notes;
  for (uint32_t i = 0; i < 1000; ++i) notes.push_back({60, i * 480, i * 480 + 10});
  const std::string bytes = Chart({Track("piano", notes)});
  // In these rows the tile is 1.125 times the distance: 900 gives 1012.5, taken as 1013, while 40
  // gives 45 and 16 gives 18. Distances of 0 and 901 lie outside and get 86 ticks and no tempo.
  const struct {
    float distance, tickPerTile, tempo;
  } cases[] = {{901, 86, 0}, {0, 86, 0}, {900, 1013, 120}, {40, 45, 240}, {16, 18, 360}};
  std::shared_ptr<ConfigSongDataItem> row;
  for (const auto& test : cases) {
    ConfigSongDataItem& song = Song(row, 0);
    song.beginDistanceBySecond = test.distance;
    for (int play = 1; play <= 2; ++play) {
      const Outcome outcome = Generate(bytes, song);
      EXPECT_EQ(MidiGeneratorNew::tickPerTile(), test.tickPerTile) << test.distance;
      // The comparison serves as a count, so this list is empty for tempo 0 and has one entry
      // otherwise.
      const SpeedList tempo(test.tempo > 0, {-1, test.tempo});
      EXPECT_EQ(outcome.speeds.value_or(SpeedList()), tempo);
      MidiGeneratorNew::SetSpeeds(outcome.speeds, song);
      EXPECT_FALSE(song.speedByTempo);
      EXPECT_NEAR(song.speedByRiveZod, test.tempo / 120 * 19.1f, 0.01f);
      for (size_t i = 1; i < outcome.notes.size(); ++i) {
        // Lanes 0 and 3 are neighbours round the edge, so 3 is as good a step as 1. A step of 0
        // would be the same lane, and 2 the partner's.
        const int way = std::abs(outcome.notes[i]->laneIndex - outcome.notes[i - 1]->laneIndex);
        EXPECT_EQ(way % 2, 1) << "a lane follows itself or its partner";
      }
    }
  }
}

TEST(MidiGenerator, EachFailureIsToldOnce) {
  TestApp app;
  const std::string chart = Chart({Track("main", {{96, 0, 240}})});
  MidiFile lone;
  // An end without a beginning; Chart can't make one, so the file is put together by hand.
  lone.tracks = {{"main", {MidiEvent::TempoAt(0, 500000), MidiEvent::Off(5, 96)}}};
  const struct {
    // The last case has no track by name, so it goes to the reader of old charts and fails there.
    // The case before it has one speed for the three sections of the row.
    std::string bytes, error;
  } cases[] = {
      {"", "BeginParse: MIDI file is empty"},
      {chart.substr(0, chart.size() / 2), "Midi Failed to Load!"},
      {lone.Write(), "ParseME: exception: note 96 ends at tick 5 and never began"},
      {Chart({Track("main", {})}), "ParseME: exception: the main track has no notes"},
      {Chart({Track("main", {{96, 0, 240}})}, R"({"str_SongSpeed":"1"})"),
       "ParseME: exception: the song has more sections than speeds"},
      {Chart({}), "ParseOld: exception: there are no notes"},
  };
  std::shared_ptr<ConfigSongDataItem> row;
  for (const auto& test : cases) {
    const Outcome outcome = Generate(test.bytes, Song(row));
    EXPECT_EQ(outcome.error, test.error);
    EXPECT_EQ(outcome.failed, 1) << test.error;
    EXPECT_EQ(outcome.completed, 0) << test.error;
  }
}

TEST(MidiGenerator, SurvivesDamagedCharts) {
  TestApp app;
  // A fixed seed, so that a chart which fails can be met again.
  Random dice(7);
  const std::string header = R"({"str_SongClip":"0;1;2","str_SongSpeed":"1;2;1","beginDistanceBySecond":40})";
  const std::string charts[] = {
      Chart({Track("main", kChain), Track("support", kRun), Track("relation", {{0, 700, 710}})}, header),
      Chart({Track("main2", kBigRun), Track("support", {{85, 0, 300}})}, header),
      Chart({Track("piano", {{60, 0, 100}, {11, 0, 50}, {64, 0, 100}, {100, 300, 900}, {120, 960, 1500}})},
            header)};
  int played = 0;
  for (int i = 0; i < 10000; ++i) {
    std::string bytes = charts[i % 3];
    for (int changes = dice.Range(0, 4); changes > 0; --changes)
      bytes[size_t(dice.Range(0, int(bytes.size())))] = char(dice.Range(0, 256));
    if (dice.Chance(0.1)) bytes.resize(size_t(dice.Range(0, int(bytes.size()))));
    const ParsedChart chart = MidiGeneratorNew::Parse(bytes, Task());
    // A chart has either an error or notes: both or neither would leave the play without a clear
    // answer.
    EXPECT_NE(chart.error.empty(), chart.notes.empty());
    // Damaged numbers mustn't make notes out of nothing, and the size of the file bounds them.
    EXPECT_LE(chart.notes.size(), bytes.size());
    played += chart.error.empty();
  }
  // Without this the test would also pass if each chart were refused.
  EXPECT_GT(played, 1000);
}

// Protected with another program.
TEST(CryptoHelper, OpensProtectedNoteFiles) {
  TestApp::Options options;
  options.contentFolder = testing::TempDir() + "protected_notes";
  // The key has to lie in the content folder before the app starts on it.
  ASSERT_TRUE(
      WriteFile(options.contentFolder + "/GameKey.xml",
                R"(<Object><GameKey midiKey="night recital" midiSalt="0102030405060708"/></Object>)"));
  TestApp app(options);
  const std::string bytes = *FromHex("8d8b87dbd26ad5e54fd964e6280ec547");
  std::string error;
  EXPECT_EQ(CryptoHelper::DeCryptMidiFile(bytes, &error), "MThd") << error;
  // A file that opens to nothing is a success with an empty text, which differs from the absent
  // value of a failure.
  EXPECT_EQ(CryptoHelper::DeCryptMidiFile(*FromHex("dcf09925647768444c804971141a6144")), "");
  // Without its first byte it has 15 left, which is no whole block.
  EXPECT_FALSE(CryptoHelper::DeCryptMidiFile(bytes.substr(1), &error));
  EXPECT_NE(error, "");
}

TEST(NoteData, ACopyStandsOnItsOwn) {
  NoteData note;
  EXPECT_EQ(note.ToString(),
            "[NoteData] indexTrack: 0 noteOrder: 0 timeAppear: 0 timeAppearScaleApplied: 0 duration: 0 "
            "durationScaleApplied: 0 noteEvent: -1 speedBegin: 1 type: Single nodeID: 0 stringIndex: 0 "
            "timeKeepSong: 0.2 isLastNote: False");
  note.segmentLane = {1, 2};
  note.dataDic["moodChangeCode"] = 3;
  const auto copy = note.Clone();
  // Changing the copy's lane mustn't reach the original, so the list has to be copied and not
  // shared. The dictionary is left behind, and a list that was absent stays absent.
  copy->segmentLane->at(0) = 3;
  EXPECT_EQ(note.segmentLane->at(0), 1);
  EXPECT_TRUE(copy->dataDic.empty());
  EXPECT_FALSE(copy->segmentMidi);
  const Json json = WriteJson(note);
  // The type is written as a number here, while ToString writes its name.
  EXPECT_EQ(json["type"].AsInt(-1), 0);
  EXPECT_EQ(json["segmentLane"].size(), 2u);
}

TEST(MidiGenerator, LeavesOutWhatThePlayerDoesntMeetYet) {
  // The general switch rules over the single ones, so the slide follows it. The big tile isn't
  // named in the config and stays off either way.
  for (const bool isOn : {true, false}) {
    TestApp app;
    ConfigManager::Instance()->configsFrb->newGameplayConfig =
        std::string(R"({"sliderTile": "enable,song_start", "generalEnabled": )") +
        (isOn ? "true}" : "false}");
    const ChartSwitches switches = MidiGeneratorNew::TaskOf(ConfigSongDataItem()).switches;
    EXPECT_EQ(switches.SliderTile, isOn);
    EXPECT_FALSE(switches.BigTile);
  }
}
