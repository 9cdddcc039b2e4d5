/*
 * Writes small song texts, turns them into a MIDI chart and a sound, and compares the results with
 * values worked out by hand. Text supplies the fixed header, Parse reads the whole and reports its
 * errors, and Notes flattens one track of the chart, read back from its bytes, into a string.
 * Other tests read the chart's header, measure the decoded sound against the note times, or look
 * at the first error of a faulty text. The last one reads the real songs under assets, by a
 * relative path, so it needs the working directory that holds them.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <set>
#include <thread>

#include "charts/chart_key.h"
#include "charts/midi/midi_file.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/catalogue.h"
#include "kit/content/texts.h"
#include "kit/review/check.h"
#include "kit/songs/maker.h"
#include "kit/sound/mastering.h"

namespace {

using songs::Song;
using Kind = MidiEvent::Kind;

std::string Text(const std::string& head, const std::string& music) {
  return "title Test\nartist Nobody\nid 7\nqrd q\ntempo 120\nbars 4/4\nscroll 1900\n" + head +
         "part melody piano\npart left piano from C2\n" + music;
}

// An unreadable text fails the test through its errors, and an empty Song is returned so that the
// caller can go on without an empty optional.
Song Parse(const std::string& text) {
  std::vector<std::string> errors;
  auto song = songs::ParseSong(text, "test.song", errors);
  for (const std::string& error : errors) ADD_FAILURE() << error;
  return song.value_or(Song{});
}

// The notes of a track as "note:velocity@on-off", on and off in ticks after the first note.
std::string Notes(const Song& song, const std::string& track) {
  // The pointers kept below lead into this chart's events, so it has to outlive the loop.
  auto chart = MidiFile::Read(songs::MakeChart(song));
  std::string text;
  for (const MidiTrack& each : chart->tracks) {
    if (each.name != track) continue;
    std::map<int, const MidiEvent*> open;
    // Times count from the first note of the track, so whatever silence the maker puts before the
    // music does not show in the expected strings.
    const MidiEvent* first = nullptr;
    for (const MidiEvent& event : each.events) {
      if (event.kind == Kind::NoteOn) {
        if (!first) first = &event;
        // A lane is free again once its NoteOff has come. A second NoteOn before that is a
        // failure, because its NoteOff could not be told from the first one's.
        EXPECT_TRUE(open.try_emplace(event.note, &event).second) << "two notes of one lane overlap";
      } else if (event.kind == Kind::NoteOff) {
        // An off without an on makes at() throw, which fails the test.
        const MidiEvent* on = open.at(event.note);
        open.erase(event.note);
        // A note is written when it ends, so notes that overlap are listed by their ends and not
        // by their beginnings.
        text += " " + std::to_string(on->note) + ":" + std::to_string(on->velocity) + "@" +
                std::to_string(on->tick - first->tick) + "-" + std::to_string(event.tick - first->tick);
      }
    }
  }
  return text;
}

// One tile is 240 ticks here.
TEST(Songs, MarksBecomeTheNotesThatTheGameReads) {
  // A written unit is a quarter of 480 ticks, two tiles long: C5:4 lasts 4 * 480 = 1920 ticks, and
  // in "C5^ . E5v ." the third place begins at 960. Four notes in one unit, as in the run, get 120
  // ticks each.
  const struct {
    const char *what, *chart, *melody, *notes;
  } cases[] = {
      {"taps are half a tile", "main", "C5! . . .", " 97:80@0-120"},
      {"a hold", "main", "C5:4", " 97:80@0-1920"},
      {"a pair", "main", "C5= . . .", " 97:110@0-120"},
      {"flicks", "main2", "C5^ . E5v .", " 96:98@0-120 98:96@960-1080"},
      {"notes of a slide overlap", "main2", "C5:2~ G5:2", " 97:127@0-248 98:127@1-960"},
      {"a run begins with two that touch", "main", "(C5 D C D)&:1 . . .",
       " 97:110@0-120 97:80@120-240 97:80@240-360 97:80@360-480"},
      {"a big tile takes as many taps as it has notes", "main", "(C5 C C)@ .",
       " 97:127@0-120 97:80@120-240 97:80@480-600 97:80@960-1080"},
  };
  for (const auto& test : cases) {
    Song song = Parse(Text(std::string("chart ") + test.chart + "\n",
                           std::string("section A\n  melody ") + test.melody + "\n"));
    EXPECT_EQ(Notes(song, test.chart), test.notes) << test.what;
  }
}

// Section A has two bars of four quarters, which at 120 a minute take 4 s, so section B starts at
// 4 and the clip reads "0;4". The starts are in written time, before a section's speed is applied.
TEST(Songs, TheHeaderSaysWhatTheSongsRowSays) {
  Song song = Parse(Text("chart main\nprotected\n",
                         "section A\n  melody C5 D E F | G A B C\n"
                         "section B speed 2\n  melody C5 D E F | G A B C\n"));
  EXPECT_EQ(song.SongClip(), "0;4");
  EXPECT_EQ(song.SongSpeed(), "1;2");
  EXPECT_EQ(song.ChartFile(), "test.bin");
  auto chart = MidiFile::Read(songs::MakeChart(song));
  // The header is JSON in the second event of the first track. ASSERT stops here if another kind
  // of event stands there, as its text would be no header to parse.
  ASSERT_EQ(chart->tracks[0].events[1].kind, Kind::Text);
  engine::Json header = engine::Json::Parse(chart->tracks[0].events[1].text).value;
  EXPECT_EQ(header["str_SongClip"].AsText(), song.SongClip());
  EXPECT_EQ(header["str_SongSpeed"].AsText(), song.SongSpeed());
  EXPECT_EQ(header["beginDistanceBySecond"].AsNumber(), 1900);
  // A tile of 240 ticks lasts 0.25 s, since 960 ticks pass in a second at this tempo; that fits
  // 250 in milliseconds.
  EXPECT_EQ(header["noteTimeUnit"].AsNumber(), 250);
  EXPECT_EQ(header["isCrypto"].AsInt(), 1);
}

// Negative sharps are flats. D/F# ends on a D chord, whose major key has 2 sharps, and C#m gives
// the minor key with 4. In the third case the key line wins over the chords: Db major has 5 flats,
// though the harmony ends on D.
TEST(Songs, TheChartSaysTheKeyOfTheLastChord) {
  const struct {
    const char *head, *harmony;
    int sharps;
    bool minor;
  } cases[] = {{"", "G | D/F#", 2, false}, {"", "A | C#m", 4, true}, {"key Db\n", "G | D", -5, false}};
  for (const auto& c : cases) {
    const Song song =
        Parse(Text(std::string("chart main\n") + c.head,
                   std::string("section A\n  melody C5 D E F | G A B C\n  harmony ") + c.harmony + "\n"));
    // The event is copied, because the file it was read from is a temporary that is gone after
    // this statement.
    const MidiEvent key = MidiFile::Read(songs::MakeChart(song))->tracks[0].events.back();
    ASSERT_EQ(key.kind, Kind::KeySignature) << c.harmony;
    EXPECT_EQ(key.sharps, c.sharps) << c.harmony;
    EXPECT_EQ(key.minor, c.minor) << c.harmony;
  }
}

// Each click of the finished file lies where the chart, read back, has its note: through a pick-up, and
// through sections that sound faster than they are written.
TEST(Songs, SoundAndChartMeetToTheFrame) {
  Song song = Parse(Text("chart main\n",
                         "section A\n  pickup 1\n  melody C5 | D E F G | A B C\n"
                         "section B speed 1.15\n  pickup 1\n  melody C5 | D E:1.5 F:.5 G | A B C\n"
                         "section C speed 1.35\n  melody C5 D E F | (G A) (B C D) E F\n"));
  sound::Stereo heard = sound::DecodeOgg(songs::MakeSound(song, true));
  auto chart = MidiFile::Read(songs::MakeChart(song));
  engine::Json header = engine::Json::Parse(chart->tracks[0].events[1].text).value;
  // The starts and speeds come from the chart's own header and not from the Song, so the header is
  // tested along with the notes.
  std::vector<double> starts, speeds;
  for (const std::string& start : engine::Split(header["str_SongClip"].AsText(), ';'))
    starts.push_back(std::stod(start));
  for (const std::string& speed : engine::Split(header["str_SongSpeed"].AsText(), ';'))
    speeds.push_back(std::stod(speed));
  int clicks = 0;
  for (const MidiEvent& event : chart->tracks[1].events) {
    if (event.kind != Kind::NoteOn) continue;
    double left = event.tick / 960.0, place = 0;  // seconds at 120 quarters a minute
    // Adds up the time spent in each section, divided by that section's speed, up to the note.
    // With starts 0 and 4 and speeds 1 and 1.15, a note written at 6.3 s sounds at 4 + 2.3 / 1.15
    // = 6 s. Sections that start at or after the note add nothing.
    for (size_t i = 0; i < starts.size() && left > starts[i]; ++i) {
      double end = i + 1 < starts.size() ? std::min(left, starts[i + 1]) : left;
      place += (end - starts[i]) / speeds[i];
    }
    long expected = std::lround(place * sound::kRate), highest = expected - 40;
    // Looks for the loudest sample of the left channel within 40 frames of the expected place. Of
    // equal peaks the earliest is kept, and it may be one frame off at most.
    for (long at = expected - 40; at < expected + 40; ++at) {
      if (std::abs(heard.left[size_t(at)]) > std::abs(heard.left[size_t(highest)])) highest = at;
    }
    EXPECT_NEAR(double(highest), double(expected), 1) << "tick " << event.tick;
    ++clicks;
  }
  // Sections A and B have 1 + 4 + 3 = 8 notes each and section C has 4 + 2 + 3 + 2 = 11. The count
  // keeps the test from passing when the track has lost notes.
  EXPECT_EQ(clicks, 27);
}

TEST(Songs, FaultsAreToldWithTheirLine) {
  const struct {
    // A std::string and not a pointer, since Text returns a temporary that would be gone before
    // the loop reads it.
    std::string text, error;
  } cases[] = {
      {Text("chart main\n", "section A\n  melody C5 D E\n"),
       "test.song:12: bar 1 of the passage has 3 units, not 4"},
      {Text("chart main\n", "section A\n  melody C5 D E H\n"), "test.song:12: \"H\" is no note"},
      {Text("chart main\n", "section A\n  harmony C | Hm\n"), "test.song:12: \"Hm\" is no chord"},
      {Text("chart main\n", "section A\n  melody C5:4^\n"), "test.song:12: flicks are for main2 charts"},
      {Text("chart main\n", "section A\n  melodie C5:4\n"),
       "test.song:12: \"melodie\" is neither a part nor a setting"},
      {Text("chart main\ngenre Old Songs\n", "section A\n  melody C5:4\n"),
       "test.song:9: a genre with a blank is dropped by the game"},
      {"title A\tB\n", "test.song:1: a song has no tabs: the song table is cut at them"},
      {"title My Tutorial\n", "test.song:1: the main list leaves out titles with \"tutorial\""},
  };
  for (const auto& test : cases) {
    std::vector<std::string> errors;
    EXPECT_FALSE(songs::ParseSong(test.text, "test.song", errors));
    // Without this stop, errors[0] would read past the end of an empty list. Further errors may
    // follow; the first is the one compared.
    ASSERT_FALSE(errors.empty()) << test.error;
    EXPECT_EQ(errors[0], test.error);
  }
}

// The left hand holds C3 for all four units while the melody taps on the second and fourth.
// Without a lanes line no complaint may come; with "lanes 1" a tap falls into the held lane and is
// reported.
TEST(Songs, NoTileBeginsInAHeldLane) {
  const struct {
    const char *lanes, *complaint;
  } cases[] = {{"", ""}, {"  lanes 1\n", "at 0.6 s a tile begins in lane 0, which is held"}};
  for (const auto& test : cases) {
    const Song song = Parse(Text("chart main\n", std::string("section A\n  support left\n") + test.lanes +
                                                     "  melody . C4! . C6!\n  left C3:4\n"));
    const std::vector<std::string> complaints = songs::Misread(song);
    EXPECT_EQ(complaints.empty() ? "" : complaints[0], test.complaint);
  }
}

// The same song is the same file whatever was made before it, or its version would change by itself.
TEST(Songs, ATonesSoundDoesNotDependOnTheOneBefore) {
  auto play = [](std::initializer_list<const char*> names) {
    sound::Stereo tone;
    // Each call plays in a new thread, so that it does not meet a synth already used by the other
    // call. The tone is written there and read after join, and each name overwrites the one
    // before, so just the last instrument's sound is returned.
    std::thread([&] {
      for (const char* name : names) {
        tone = sound::Synth::OfThisThread().Play(*sound::FindInstrument(name), 71, 64, 9000);
      }
    }).join();
    return tone.left;
  };
  EXPECT_EQ(play({"harpsichord"}), play({"guitar", "harpsichord"}));
}

// The programme as a whole: every song reads, no two share an id, and together they bring every kind of tile.
TEST(Songs, TheProgrammeIsComplete) {
  std::set<std::string> kinds, ids, titles;
  std::vector<kit::Language> languages;
  for (const char* name : {"English", "Japanese", "Vietnamese"})
    languages.push_back(kit::Language::Read(std::string("assets/text/") + name));
  int count = 0;
  for (const auto& file : std::filesystem::directory_iterator("assets/songs")) {
    if (file.path().extension() != ".song") continue;
    std::vector<std::string> errors;
    auto song = songs::ReadSong(file.path(), errors);
    // Stops the whole test at the first song that cannot be read, since the lines below
    // dereference it.
    ASSERT_TRUE(song) << (errors.empty() ? "" : errors[0]);
    ++count;
    // Both kinds of id go into one set, so a song's id may not equal another song's qrdID either,
    // nor its own.
    EXPECT_TRUE(ids.insert(std::to_string(song->id)).second && ids.insert(song->qrdID).second) << song->file;
    EXPECT_TRUE(titles.insert(song->title).second) << song->title;
    EXPECT_EQ(song->sections.size(), 3u) << song->file;
    for (const kit::Language& language : languages) {
      if (song->artist == "Traditional" || song->artist == "Brasswick") continue;
      // Apart from the two names skipped above, an artist needs a short form under this key in
      // each of the three languages.
      const std::string key = "Short." + kit::ArtistId(song->artist);
      EXPECT_TRUE(std::ranges::any_of(language.texts, [&](auto& text) { return text.key == key; })) << key;
    }
    std::string chart = songs::MakeChart(*song);
    EXPECT_THAT(songs::Misread(*song), testing::IsEmpty()) << song->file;
    // Protecting a chart and opening it with the same phrase and id has to give back the same
    // bytes.
    EXPECT_EQ(ChartKey("a phrase", "12345678").Open(songs::ProtectChart(chart, "a phrase", "12345678")),
              chart);
    for (const songs::Tile& tile : song->tiles) kinds.insert(songs::KindOf(tile));
  }
  EXPECT_GE(count, 62);
  // The kinds are gathered over all songs together, so one song with a slide is enough for
  // "Slide". Taking a song out can therefore fail here although the others are unchanged.
  for (const char* kind : {"Single", "Multi", "Dual_Single", "Dual_Multi", "Slide", "Dual_Slide", "Multi_Sfx",
                           "Dual_Multi_Sfx", "Companion_Tile", "Big_Tile", "Single_Flick"}) {
    EXPECT_TRUE(kinds.count(kind)) << kind;
  }
}

}  // namespace
