/*
 * Checks which notes the older generators make of a MIDI file or a chart, and with which time,
 * type, section and lane. Made writes a small MIDI file, sets the song to play in GlobalService
 * and runs the generator, which leaves its result in the fixture's notes. The song has to be set
 * before generating, since its id, sections and speeds take part in the result. The chart test
 * runs its own generator and compares it with the one today's field uses.
 */
#include "legacy/notes/chart_note_generator.h"

#include <gtest/gtest.h>

#include "../charts/small_charts.h"
#include "charts/midi_generator_new.h"
#include "engine/app/test_app.h"
#include "session/global_service.h"

using Cantrel::Difficulty, Cantrel::NoteDataType;

namespace {

struct Written {
  uint32_t tick, length;  // 960 a second
  int note;
};

struct OlderNotes : testing::Test {
  // The notes as "time type duration", or the error.
  std::string Made(const std::vector<Written>& written, Difficulty difficulty = Difficulty::Easy,
                   int songId = 1) {
    MidiFile file;
    file.tracks.emplace_back();
    for (const Written& note : written) {
      file.tracks[0].events.push_back(MidiEvent::On(note.tick, note.note, 90));
      file.tracks[0].events.push_back(MidiEvent::Off(note.tick + note.length, note.note));
    }
    // Each note adds its on and off together, so notes that overlap would be out of time order.
    // The sort is stable, so events at the same tick keep the order they were written in.
    std::ranges::stable_sort(file.tracks[0].events, {}, &MidiEvent::tick);
    const auto song = std::make_shared<ConfigSongDataItem>();
    song->id = songId;
    song->str_SongClip = "0;2";
    song->str_SongSpeed = "1;2";
    GlobalService::Instance()->SetSongToPlay(song, "", GAME_PLAY_MODE::NORMAL, "");
    std::string text;
    // Cleared so that a failed run returns the error alone and not the notes of the run before.
    notes.clear();
    Cantrel::MidiNoteGenerator().GenerateNotes(
        file.Write(), difficulty, [](auto&&...) {}, [this](const Cantrel::NoteList& made) { notes = made; },
        [&text](const std::string& error) { text = error; });
    for (const auto& note : notes)
      text +=
          std::to_string(int(note->timeAppear * 1000 + 0.5f)) + ":" + std::to_string(int(note->type)) + " ";
    return text;
  }
  TestApp app;
  Cantrel::NoteList notes;
};

}  // namespace

TEST_F(OlderNotes, ArePickedByPitchAndDistance) {
  // 960 ticks are 1000 ms, so 144 ticks give 150 and 48 give 50, which is too close to the note
  // before and is dropped. Two notes 2 ticks apart merge into one of type 4, but not for song 5. A
  // length of 86 ticks, 89.6 ms, is type 0, and 87 ticks, 90.6 ms, is type 1.
  for (const auto& [written, difficulty, song, made] :
       std::vector<std::tuple<std::vector<Written>, Difficulty, int, std::string>>{
           {{{0, 40, 100}, {960, 40, 103}}, Difficulty::Advanced, 1, "0:0 "},
           {{{0, 40, 110}}, Difficulty::Easy, 1, "0:0 "},
           {{{0, 40, 72}, {2, 40, 74}}, Difficulty::Easy, 1, "0:4 "},
           {{{0, 40, 72}, {2, 40, 74}}, Difficulty::Easy, 5, "0:0 "},
           {{{0, 40, 72}, {48, 40, 74}, {144, 40, 74}}, Difficulty::Easy, 1, "0:0 150:0 "},
           {{{0, 86, 72}, {960, 87, 72}}, Difficulty::Easy, 1, "0:0 1000:1 "},
           {{{0, 40, 60}}, Difficulty::SuperHard, 1, "there are no notes of this difficulty"}})
    EXPECT_EQ(Made(written, difficulty, song), made);
}

TEST_F(OlderNotes, AreAsManyAsTodaysFieldHasInAnOldChartOfTheGame) {
  const std::string chart = Chart(
      {::Track("piano", {{40, 0, 80}, {55, 480, 560}, {72, 960, 1440}, {60, 1920, 2000}, {90, 2400, 2480}})},
      R"({"str_SongClip": "0;1;2", "str_SongSpeed": "1;1;1", "beginDistanceBySecond": 1500})");
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->id = 1;
  GlobalService::Instance()->SetSongToPlay(song, "", GAME_PLAY_MODE::NORMAL, "");
  Cantrel::ChartNoteGenerator().GenerateNotes(
      chart, Difficulty::Easy, [](auto&&...) {}, [this](const Cantrel::NoteList& made) { notes = made; },
      [](const std::string& error) { ADD_FAILURE() << error; });
  // The notes of a chart may arrive in a later frame, so they are waited for.
  ASSERT_TRUE(app.runUntil([this] { return !notes.empty(); }));
  EXPECT_EQ(notes.size(), MidiGeneratorNew::Parse(chart, MidiGeneratorNew::TaskOf(*song)).notes.size());
}

TEST_F(OlderNotes, FollowTheSongsSectionsAndChangeTheSide) {
  std::vector<Written> written;
  for (uint32_t second = 0; second < 6; ++second) written.push_back({second * 960, 40, 72});
  Made(written);
  ASSERT_EQ(notes.size(), 6u);
  // The song's second section starts at 2 seconds with speed 2, so the note at 4 seconds lands at
  // 2 / 1 + 2 / 2 = 3.
  EXPECT_FLOAT_EQ(notes[4]->timeAppearScaleApplied, 3) << "two seconds at double speed";
  std::vector<int> events;
  for (const auto& note : notes) events.push_back(note->noteEvent);
  // The first three notes and the last one carry an event of their own; those between have -1.
  EXPECT_EQ(events, (std::vector{1, 2, 3, -1, -1, 6}));
  // Neighbours differ in whether their lane is odd or even, so no two notes in a row fall on the
  // same side.
  for (size_t i = 1; i < notes.size(); ++i) EXPECT_NE(notes[i]->laneIndex % 2, notes[i - 1]->laneIndex % 2);
}
