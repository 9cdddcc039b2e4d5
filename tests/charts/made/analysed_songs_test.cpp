/*
 * Builds analyses of songs in memory, packed and encrypted as the generator expects them, and
 * checks the tiles, moods and errors that come out. Analysis writes the record and Contained wraps
 * it; Generate runs the whole way through MidiGeneratorNew, while two tests call the combiner and
 * the reader directly. The results of a chart are also left in the static played(), which holds
 * the last one generated. Tests that go through Generate need a TestApp and the key from
 * GlobalKey.
 */
#include "base/files/encryption.h"
#include "charts/made/onset_combiner.h"
#include "charts/midi_generator_new.h"
#include "engine/app/test_app.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "onset_file_generated.h"

namespace {

namespace schema = ViravEroSchema;

// The space at the end counts: it brings the text to 32 bytes before Base64.
const std::string kKey = engine::ToBase64("twenty kettles sing in the dark ");

struct Onset {
  uint32_t time, duration;
  uint16_t midi = 60;
  uint8_t power = 100;
};

// A readable line that begins with a percent sign, then the encrypted bytes, then a tail of 83
// bytes. The refusals below take these parts away one at a time.
std::string Contained(std::string_view packed, const std::string& key) {
  return "%a song\n" + ViravEro::ViravEroDecrypt::Encrypt(packed, key, "sixteen letters.") +
         std::string(83, '-');
}

// Flatbuffers can't nest tables while one is being built, so the rows, beats and segments are
// finished before the general record that refers to them.
std::string Analysis(const std::vector<Onset>& melody, const std::string& key, float lastMood = 0.9f) {
  flatbuffers::FlatBufferBuilder file;
  std::vector<flatbuffers::Offset<schema::OnsetMelody>> rows;
  for (const Onset& onset : melody)
    rows.push_back(schema::CreateOnsetMelody(file, onset.time, onset.duration, onset.power, 0, onset.midi));
  const std::vector<flatbuffers::Offset<schema::OnsetBeat>> beats = {schema::CreateOnsetBeat(file)};
  std::vector<flatbuffers::Offset<schema::NovelSegment>> segments;
  // Three segments of rising arousal, which are to become moods 1, 2 and 4. The last value can be
  // replaced to test one that is no number.
  for (const auto& [time, arousal] : {std::pair(0u, 0.1f), {16000u, 0.5f}, {17000u, lastMood}})
    segments.push_back(schema::CreateNovelSegment(file, time, 1000, 0, 0, 0, 0, arousal));
  // The empty place in the list and the repeated n are deliberate: the list must still read as 1,
  // 2, 3, and the later n wins.
  schema::FinishGeneralBuffer(
      file, schema::CreateGeneralDirect(file, "1", 120, 60000, 0, 0, "[1, 2,, 3]", "", "Pop=0.9,Jazz=0.1",
                                        "a=0.5, v=-1, n=calm, n=happy", "", &beats, nullptr, nullptr, &rows,
                                        nullptr, &segments));
  return Contained(
      engine::Pack({reinterpret_cast<char*>(file.GetBufferPointer()), file.GetSize()}, engine::Packing::Gzip),
      key);
}

struct Generated {
  Cantrel::NoteList notes;
  float speed = 0;
  std::string error;
};
// The callbacks write into a local by reference, so this works because they are called before
// GenerateRiveZod returns.
Generated Generate(const std::string& file) {
  Generated made;
  ConfigSongDataItem song;
  MidiGeneratorNew::GenerateRiveZod(
      file, song, {}, [&](const auto& notes, float speed) { made.notes = notes, made.speed = speed; },
      [&](const std::string& error) { made.error = error; });
  return made;
}

}  // namespace

TEST(AnalysedSongs, BecomeTilesOneTileApart) {
  TestApp app;
  const std::string key = GlobalKey::GetOnsetKey();
  // 100 onsets a minute, so that a tick is 6.25 ms; the closest are a quarter of a second apart.
  std::vector<Onset> melody;
  for (uint32_t i = 0; i < 40; ++i) melody.push_back({600 + i * 600, 300, uint16_t(60 + i)});
  // Onset 29 is at 600 + 29 * 600 = 18000, so this one comes at 18250, before the next at 18600,
  // and the melody stays in order of time.
  melody.insert(melody.begin() + 30, {melody[29].time + 250, 200, 200});
  ViravEro::TPMSettings density(100, 25, 300, 30);
  const Generated made = Generate(Analysis(melody, key));
  ASSERT_EQ(made.error, "");
  // 4.8 / 0.25, the same speed that a MIDI chart gets for a tile of a quarter of a second.
  EXPECT_NEAR(made.speed, 19.2f, 0.001f);
  ASSERT_GE(made.notes.size(), 39u);
  // The pitch climbs by one with each onset, and behind lane 3 it starts again at lane 0.
  const int lanes[] = {0, 1, 2, 3, 0};
  for (size_t i = 0; i < 5; ++i) EXPECT_EQ(made.notes[i]->laneIndex, lanes[i]) << i;
  const PlayedChart& played = MidiGeneratorNew::played();
  ASSERT_EQ(played.moodMapListNew.size(), 3u);
  // The first segment begins at 0, yet the first change of mood has to wait until after 15.
  EXPECT_GT(played.moodMapListNew[0].time, 15);
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(played.moodMapListNew[size_t(i)].mood, (std::array{1, 2, 4})[size_t(i)]);
  EXPECT_EQ(played.SongBPM, 120);
}

TEST(AnalysedSongs, FillTheSilencesOfTheVoice) {
  using ViravEro::NoteData;
  const auto notes = [](std::initializer_list<std::pair<float, float>> all) {
    ViravEro::Notes made;
    for (const auto& [time, duration] : all) made.push_back({.Time = time, .Duration = duration});
    return made;
  };
  ViravEro::Notes voice = notes({{1, 0.5f}, {3, 0.5f}});
  // The voice has priority 0 and keeps its notes whole; the last argument is the priority of what
  // fills its gaps. The note at 1.2 begins inside the voice's 1 to 1.5 and goes. The one at 2
  // would last until 7 and is cut to 1, since the voice returns at 3.
  ViravEro::OnsetCombiner::CombineWithLowerPriority(
      10, voice, notes({{0.2f, 0.1f}, {1.2f, 1}, {1.6f, 0.1f}, {2, 5}}), {}, 1);
  std::vector<std::tuple<float, float, int>> is;
  for (const NoteData& note : voice) is.emplace_back(note.Time, note.Duration, note.Priority);
  EXPECT_EQ(is, (std::vector<std::tuple<float, float, int>>{
                    {0.2f, 0.1f, 1}, {1, 0.5f, 0}, {1.6f, 0.2f, 1}, {2, 1, 1}, {3, 0.5f, 0}}));
}

TEST(AnalysedSongs, SayWhatTheyAre) {
  const ViravEro::ViravEroGenerator file(Analysis({{1000, 100}}, kKey), true, kKey);
  const auto meta = file.GetSongMeta();
  ASSERT_TRUE(meta);
  EXPECT_EQ(meta->PowerFreq, (std::vector<float>{1, 2, 3}));
  EXPECT_EQ(meta->Mood.ValenceType, ViravEro::SongMood::ValenceEnum::Happy);
  EXPECT_FLOAT_EQ(meta->Mood.ArousalValue, 0.5f);
  EXPECT_EQ((*meta->Genres)[1].Genre, ViravEro::SongGenre::GenreEnum::Jazz);
}

TEST(AnalysedSongs, AreRefusedKindly) {
  TestApp app;
  const std::string key = GlobalKey::GetOnsetKey(),
                    good = Analysis({{1000, 100}, {2000, 100}, {3000, 100}}, key);
  // 70 MiB of spaces pack into very little, so the limit has to be applied to the unpacked size.
  const std::string bomb = Contained(engine::Pack(std::string(70 << 20, ' '), engine::Packing::Gzip), key);
  // The good file comes first, to show that the others fail by their damage and not by the way
  // they are built. Exactly 83 bytes behind the header are a tail with no content. Cutting 100
  // bytes takes the tail and 17 encrypted bytes.
  const std::pair<std::string, const char*> cases[] = {
      {good, ""},
      {"", "GenBot: data null"},
      {"<html>\n", "GenBot: exception: ViravEro:Metadata: Wrong clear header Format!"},
      {"%  \nabc", "GenBot: exception: ViravEro:Metadata: Empty clear header!"},
      {"%a\n", "GenBot: exception: ViravEro:Metadata: wrong clear header first and end char?"},
      {"%a\n" + std::string(83, 'A'), "GenBot: exception: ViravEro:Metadata: content is too small?"},
      {Analysis({{1000, 100}}, kKey), "GenBot: exception: Unable to decrypt file"},
      {good.substr(0, good.size() - 100), "GenBot: exception: Unable to decrypt file"},
      {Contained("no gzip", key), "GenBot: exception: the analysis is damaged or too large"},
      {Contained(engine::Pack("no record", engine::Packing::Gzip), key),
       "GenBot: exception: the analysis is damaged"},
      {bomb, "GenBot: exception: the analysis is damaged or too large"},
      {Analysis({{1000, 100}, {2000, 100}, {4294967295, 100}}, key),
       "GenBot: exception: an onset lies beyond any song's end"},
      {Analysis({{1000, 100}, {2000, 100}, {3000, 100}}, key, std::numeric_limits<float>::quiet_NaN()),
       "GenBot: exception: a mood is no number"},
  };
  for (const auto& [file, error] : cases) EXPECT_EQ(Generate(file).error, error);
}
