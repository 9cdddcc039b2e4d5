/*
 * Checks the reading and writing of MIDI files, the reckoning of ticks into seconds, the scaling
 * of times by section speeds and the protection of charts. Bytes and FileOf build tiny files by
 * hand, so that a test can hold sequences that MidiFile itself wouldn't write. The tempo tests
 * fill a MidiFile directly and pass it to TempoMap without going through bytes.
 */
#include "charts/midi/midi_file.h"

#include "catalogue/song_sections.h"
#include "charts/chart_key.h"
#include "charts/midi/tempo_map.h"
#include "charts/note_time.h"
#include "engine/data/crypto.h"

namespace {

using Kind = MidiEvent::Kind;

std::string Bytes(std::initializer_list<int> values) {
  return std::string(values.begin(), values.end());
}

// One track of format 0, with the division's high byte first. The track's length is put into a
// single byte, so a track may have 255 bytes at most.
std::string FileOf(const std::string& track, int division = 480) {
  return "MThd" + Bytes({0, 0, 0, 6, 0, 0, 0, 1, division >> 8, division & 0xFF}) + "MTrk" +
         Bytes({0, 0, 0, int(track.size())}) + track;
}

TEST(MidiFile, ReadsWhatItWrote) {
  MidiFile file;
  file.ticksPerQuarter = 192;
  file.tracks.push_back({"", {MidiEvent::TempoAt(0, 625000), MidiEvent::TextAt(0, R"({"isCrypto":1})")}});
  // Given in the wrong order on purpose: writing has to sort by tick. The gap of 20000 - 130 =
  // 19870 needs three bytes as a variable length number.
  file.tracks.push_back({"main", {MidiEvent::Off(20000, 99), MidiEvent::On(130, 99, 80)}});
  auto read = MidiFile::Read(file.Write());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->ticksPerQuarter, 192);
  ASSERT_EQ(read->tracks.size(), 2u);
  EXPECT_EQ(read->tracks[0].events[0].microsecondsPerQuarter, 625000u);
  EXPECT_EQ(read->tracks[0].events[1].text, R"({"isCrypto":1})");
  const MidiTrack& main = read->tracks[1];
  EXPECT_EQ(main.name, "main");
  ASSERT_EQ(main.events.size(), 3u);  // its name is an event too
  EXPECT_EQ(main.events[1].kind, Kind::NoteOn);
  EXPECT_EQ(main.events[1].velocity, 80);
  EXPECT_EQ(main.events[2].tick, 20000u);
  EXPECT_EQ(main.events[2].delta, 19870u);
}

TEST(MidiFile, KeepsTheRunningStatusAndPassesOverSystemEvents) {
  // The second and third notes leave out their status byte, and velocity 0 makes the third an end.
  // The system event is passed over, and a status must be given anew behind it. Ticks run 0, 10,
  // 20, 25, and the end of the track at 25 is the fifth event.
  auto read =
      MidiFile::Read(FileOf(Bytes({0, 0x90, 60, 100, 10, 62,   90,   10, 60, 0, 0, 0xF0, 2, 1, 0xF7,  //
                                   5, 0x80, 62, 0,   0,  0xFF, 0x2F, 0})));
  ASSERT_TRUE(read);
  const auto& events = read->tracks[0].events;
  ASSERT_EQ(events.size(), 5u);
  EXPECT_EQ(events[1].note, 62);
  EXPECT_EQ(events[2].kind, Kind::NoteOff);
  EXPECT_EQ(events[4].tick, 25u);
}

TEST(MidiFile, RefusesDamagedFiles) {
  const struct {
    const char* what;
    std::string bytes;
  } cases[] = {
      {"nothing", ""},
      {"another kind of file", "OggS and so on"},
      {"frames a second", FileOf(Bytes({0, 0xFF, 0x2F, 0}), 0xE728)},
      {"half a track", FileOf(Bytes({0, 0x90, 60, 100})).substr(0, 24)},
      {"half an event", FileOf(Bytes({0, 0x90, 60}))},
      {"a text longer than the track", FileOf(Bytes({0, 0xFF, 1, 0xFF, 0xFF, 0xFF, 0x7F, 65}))},
      {"data without a status", FileOf(Bytes({0, 60, 100}))},
  };
  for (const auto& test : cases) {
    std::string error;
    EXPECT_FALSE(MidiFile::Read(test.bytes, &error)) << test.what;
    EXPECT_NE(error, "") << test.what;
  }
}

TEST(TempoMap, AddsUpTheTempos) {
  MidiFile file;
  // The later tempo comes first, so the map has to sort. Tick 1920 is two quarters of 0.5 s and
  // two of 0.25 s, and a tempo already holds at its own tick.
  file.tracks.push_back({"", {MidiEvent::TempoAt(960, 250000), MidiEvent::TempoAt(0, 500000)}});
  TempoMap tempos(file);
  EXPECT_FLOAT_EQ(tempos.SecondsAt(480), 0.5f);
  EXPECT_FLOAT_EQ(tempos.SecondsAt(1920), 1.5f);
  EXPECT_FLOAT_EQ(tempos.SecondsPerTick(960), 0.25f / 480);
}

TEST(TempoMap, UntilTheFirstTempoThereAre120QuartersAMinute) {
  MidiFile file;
  EXPECT_FLOAT_EQ(TempoMap(file).SecondsAt(960), 1);
  file.tracks.push_back({"", {MidiEvent::TempoAt(960, 250000)}});
  const TempoMap tempos(file);
  EXPECT_FLOAT_EQ(tempos.SecondsPerTick(0), 0.5f / 480);
  EXPECT_FLOAT_EQ(tempos.SecondsAt(1920), 1.5f);
}

TEST(NoteTime, FollowsTheSpeedsOfTheSections) {
  std::vector<float> starts = {0, 35, 70}, speeds = {1, 2, 1};
  // The second section lasts 35 / 2 = 17.5 s at double speed, so the third starts at 52.5. A note
  // at 40 comes to 35 + 5 / 2 = 37.5, one at 80 to 52.5 + 10.
  std::vector<float> scaled = ScaledSectionStarts(starts, speeds);
  EXPECT_EQ(scaled, (std::vector<float>{0, 35, 52.5f}));
  EXPECT_FLOAT_EQ(ScaledNoteTime(35, starts, speeds, scaled), 35);
  EXPECT_FLOAT_EQ(ScaledNoteTime(40, starts, speeds, scaled), 37.5f);
  EXPECT_FLOAT_EQ(ScaledNoteTime(80, starts, speeds, scaled), 62.5f);
}

TEST(ChartKey, OpensWhatThePassPhraseProtected) {
  ChartKey key("night recital", Bytes({1, 2, 3, 4, 5, 6, 7, 8}));
  EXPECT_EQ(key.Open(*engine::FromHex("8d8b87dbd26ad5e54fd964e6280ec547")), "MThd");
  EXPECT_EQ(engine::ToHex(key.Protect("MThd")), "8d8b87dbd26ad5e54fd964e6280ec547");
  // Protected bytes come in blocks of 16, and this text has 15.
  EXPECT_FALSE(key.Open("fifteen bytes !"));
}

}  // namespace
