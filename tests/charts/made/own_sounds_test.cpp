/*
 * Checks how tiles are found in recordings that players bring themselves. Most sounds are
 * synthetic: Strike adds one decaying note and Struck repeats it at a tempo, so the expected times
 * and counts can be reckoned exactly. Other tests take songs of the game's content, whose scores
 * tell where the notes are. NoteGenerator2 listens to samples in memory, while AudioNoteGenerator
 * goes from an address to stored notes and answers later, so its test has to run the app until
 * then.
 */
#include "charts/made/audio_info.h"
#include "charts/made/note_generator2.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "game_content.h"
#include "kit/review/follow.h"
#include "kit/songs/maker.h"
#include "kit/sound_file.h"

namespace {

constexpr int kRate = 44100;

// A struck note, which falls to a third in a tenth of a second.
void Strike(std::vector<float>& sound, double seconds, int rate) {
  // With the half-strength overtone a strike stays below 0.6 * 1.5 = 0.9, which leaves room below
  // full scale.
  constexpr float volume = 0.6f;
  const auto from = size_t(seconds * rate);
  for (size_t i = 0; i < size_t(rate / 4) && from + i < sound.size(); ++i) {
    const float t = float(i) / float(rate);
    // The factors are radians a second: about 440 Hz and three times that. Adding instead of
    // assigning lets strikes overlap.
    sound[from + i] += volume * std::exp(-t * 10) * (std::sin(t * 2765) + 0.5f * std::sin(t * 8300));
  }
}

std::vector<float> Struck(double beatsPerMinute, double from, double seconds, int rate = kRate) {
  std::vector<float> sound(size_t(seconds * rate));
  // No strike begins in the last half second, so each can ring out its quarter of a second. From
  // 0.3 in 31 s at 120 a minute that makes 61 strikes.
  for (double at = from; at < seconds - 0.5; at += 60 / beatsPerMinute) Strike(sound, at, rate);
  return sound;
}

}  // namespace

TEST(OwnSounds, GetTilesOnTheirNotesAtAnyTempo) {
  const TestApp app;
  MakeGameContent();
  for (const std::string name : {"ode-to-joy", "the-entertainer", "winter"}) {
    std::vector<std::string> errors;
    const auto song = songs::ReadSong(SourceAssetsFolder() + "/songs/" + name + ".song", errors);
    ASSERT_TRUE(song);
    const auto sound = DecodeSoundFile(ContentFolder() + "/songs/" + name + ".ogg", errors.emplace_back());
    ASSERT_TRUE(sound) << errors.back();
    // Half a minute and a little more; samples of the channels are interleaved, hence the factor.
    std::vector<float> beginning(size_t(sound->frequency()) * 32 * size_t(sound->channels()));
    sound->Read(0, beginning);
    const SoundData played(sound->channels(), sound->frequency(), std::move(beginning));
    const songs::Followed followed = songs::FollowPlayed(*song, played, {"1.004", 1.004});
    EXPECT_GE(followed.onNotes, 0.95) << name;
    EXPECT_LE(followed.longestRest, 3.5) << name;
    EXPECT_GE(followed.perSecond, 1) << name;
  }
}

TEST(OwnSounds, GiveEachBeatOneTile) {
  // The last one as in an old voice memo.
  for (const auto& [tempo, rate] : {std::pair(120.0, kRate), {100.4, kRate}, {120.0, 8000}}) {
    SCOPED_TRACE(std::to_string(tempo) + " " + std::to_string(rate));
    const SoundData sound(1, rate, Struck(tempo, 0.3, 31, rate));
    const auto notes = NoteGenerator2::Listen("", sound).notes;
    // 30.2 is 31 - 0.5 - 0.3, the span in which strikes begin. At 100.4 a minute it holds 50.5
    // beats, so 51 tiles with the one at its start.
    ASSERT_EQ(notes.size(), size_t(30.2 * tempo / 60) + 1);
    for (size_t i = 0; i < notes.size(); ++i)
      EXPECT_NEAR(notes[i].timeAppear, 0.3 + double(i) * 60 / tempo, 0.006);
  }
}

TEST(OwnSounds, KeepTimeBehindADamagedPlace) {
  const std::string whole = EncodeSound(Struck(60, 0.3, 40), 1, kRate, SoundFormat::Mp3);
  for (const std::string damage : {"emptied", "mixed up", "missing"}) {
    SCOPED_TRACE(damage);
    std::string file = whole, error;
    // The middle of the file is near second 20, so of the places heard below one lies before the
    // damage and two behind it.
    const auto place = file.begin() + ptrdiff_t(file.size() / 2);
    if (damage == "emptied") std::fill_n(place, 8000, '\0');
    if (damage == "mixed up") std::reverse(place, place + 8000);
    if (damage == "missing") file.erase(place, place + 8000);
    const auto sound = DecodeSound(file, error);
    ASSERT_TRUE(sound) << error;
    // Even where bytes are missing the length must hold, or what follows would come too early.
    EXPECT_NEAR(sound->Length(), 40, 0.1);
    std::vector<float> struck(kRate / 20);
    for (const double at : {10.3, 30.3, 38.3}) {
      // The window is 0.05 s long and ends 0.01 s before the strike, when the previous one has
      // long faded. If the sound came more than that too early, it would be heard here; if it came
      // much too late, the next window would be quiet.
      sound->Read(int64_t((at - 0.06) * kRate), struck);
      EXPECT_LT(std::ranges::max(struck), 0.1) << at;
      sound->Read(int64_t(at * kRate), struck);
      EXPECT_GT(std::ranges::max(struck), 0.4) << at;
    }
    // No noise from torn frames.
    std::vector<float> all(size_t(sound->frames()));
    sound->Read(0, all);
    EXPECT_LT(std::ranges::max(all), 1);
  }
}

TEST(OwnSounds, AreHeardWhereLeftAndRightCancelOut) {
  std::vector<float> both;
  // Right is left turned upside down, so a plain average of both channels would be silence.
  for (const float value : Struck(120, 0.3, 31)) both.insert(both.end(), {value, -value});
  EXPECT_EQ(NoteGenerator2::Listen("", SoundData(2, kRate, std::move(both))).notes.size(), 61u);
}

// Its strings tremble as they fade.
TEST(OwnSounds, HaveNoTileInTheirLastChord) {
  MakeGameContent();
  TestApp app;  // with the content of the game
  std::vector<std::string> errors;
  const auto song = songs::ReadSong(SourceAssetsFolder() + "/songs/little-night-music.song", errors);
  ASSERT_TRUE(song);
  const auto sound =
      DecodeSoundFile(ContentFolder() + "/songs/little-night-music.ogg", errors.emplace_back());
  ASSERT_TRUE(sound) << errors.back();
  const int64_t begin = sound->frames() - 32 * sound->frequency();
  std::vector<float> end(size_t(32 * sound->frequency() * sound->channels()));
  sound->Read(begin, end);
  const auto notes =
      NoteGenerator2::Listen("", SoundData(sound->channels(), sound->frequency(), std::move(end))).notes;
  ASSERT_FALSE(notes.empty());
  // The score counts from the start of the song and the notes from the start of the excerpt, so
  // the excerpt's beginning is taken off.
  const double last = song->PlaceOf(song->notes.back().on) - double(begin) / sound->frequency();
  EXPECT_LT(notes.back().timeAppear, last + 0.05);
}

TEST(OwnSounds, HaveNoTileInTheNoiseBeforeTheMusic) {
  std::vector<float> sound = Struck(110, 10, 40);
  uint32_t noise = 1;
  for (float& value : sound)
    value += 0.002f * (float((noise = noise * 1664525 + 1013904223) >> 8) / float(1 << 23) - 1);
  const auto notes = NoteGenerator2::Listen("", SoundData(1, kRate, std::move(sound))).notes;
  ASSERT_FALSE(notes.empty());
  EXPECT_NEAR(notes[0].timeAppear, 10, 0.01);
}

TEST(OwnSounds, AreCountedInHalfBeats) {
  AudioInfo info;
  info.SamplesPerSecond = kRate;
  // Tempos are brought into 80 to 200 by doubling or halving in whole numbers: 79 becomes 158 and
  // 201 becomes 100.
  for (const auto& [measured, kept] :
       {std::pair(60, 120), {79, 158}, {80, 80}, {200, 200}, {201, 100}, {400, 200}}) {
    info.SetTempo(measured);
    EXPECT_EQ(info.BPM, kept);
  }
  info.SetTempo(120);
  // Half a beat at 120 is a quarter of a second: 44100 / 4.
  EXPECT_EQ(info.StepSamples, 11025);

  // Stereo: silence, then a sharp rise. The grid begins a little before it, and silence has no window.
  std::vector<float> data(2 * 2 * kRate);
  // Indices count samples of both channels, so the sound lasts from 0.5 s to 1.5 s.
  std::fill(data.begin() + kRate, data.end() - kRate, 0.5f);
  const AudioInfo::Peaks grid = info.GetSampleEvent(data, 2, true);
  // Windows begin at 43500, 300 frames before the rise, and follow every 22050 samples, which is
  // 11025 frames of two channels. The fifth begins at 131700, just before the sound ends at
  // 132300.
  ASSERT_EQ(grid.size(), 5u);
  EXPECT_EQ(grid[0].begin.index, kRate - 600);
  EXPECT_EQ(grid[1].begin.index - grid[0].begin.index, 22050);
  EXPECT_FLOAT_EQ(grid[1].avgPeak, 0.5f);
}

// Two albums have a "Track 01" each.
TEST(OwnSounds, KeepTheirNotesByTheirAddress) {
  TestApp app;
  const std::string folder = app.dataFolder() + "/music";
  // Different tempos tell the two apart: notes kept by the file's name alone would give 100 for
  // both.
  for (const auto& [album, tempo] : {std::pair("first", 100), {"second", 120}})
    WriteFile(folder + "/" + album + "/Track 01.flac",
              EncodeSound(Struck(tempo, 0.3, 31), 1, kRate, SoundFormat::Flac));
  const std::string first = "file://" + folder + "/first/Track 01.flac",
                    second = "file://" + folder + "/second/Track 01.flac";
  int started = 0;
  AudioNoteGenerator::Notes notes;
  std::string error;
  const auto take = [&](const AudioNoteGenerator::Notes& made) { notes = made; };
  const auto fail = [&](const std::string& why) { error = why; };
  const auto add = [&](const std::string& path, const std::string& copy = "") {
    // Both are cleared first, or the wait below would end at once with the answer of the previous
    // call.
    notes = nullptr, error = "";
    AudioNoteGenerator::GetNoteData(
        path, take, fail, [&] { ++started; }, copy);
    app.runUntil([&] { return notes || !error.empty(); });
    return notes ? int(notes->bpm) : 0;
  };
  EXPECT_EQ(add(first), 100);
  EXPECT_EQ(add(second), 120);
  EXPECT_EQ(started, 2);
  app.kill();
  EXPECT_EQ(add(first), 100);
  EXPECT_EQ(add(second), 120);
  // The notes outlive the app: had it listened again, the count would have risen.
  EXPECT_EQ(started, 2);

  // A play needs the notes alone, and they bring a chart of their own.
  DeleteFile(folder + "/second/Track 01.flac");
  notes = nullptr;
  AudioNoteGenerator::GetNoteData(second, take, fail);
  ASSERT_TRUE(app.runUntil([&] { return bool(notes); }));
  EXPECT_EQ(notes->data.size(), 61u);
  EXPECT_EQ(notes->data[1]->type, Cantrel::NoteDataType::Single);
  EXPECT_EQ(AudioNoteGenerator::CurrentNoteData()->duration, 31);

  // Nothing can be written where a folder has that name.
  WriteFile(app.dataFolder() + "/Full.local/file", "");
  WriteFile(folder + "/Full.flac", EncodeSound(Struck(100, 0.3, 31), 1, kRate, SoundFormat::Flac));
  EXPECT_EQ(add(folder + "/Full.flac"), 0);
  EXPECT_TRUE(error.starts_with(AudioNoteGenerator::kNoRoom)) << error;

  // The addresses below lead nowhere, so the sound has to come from the copy.
  const std::string copy = folder + "/copy";
  // 29 seconds of a steady level, one second short of half a minute.
  WriteFile(copy, EncodeSound(std::vector<float>(29 * 8000, 0.5f), 1, 8000, SoundFormat::Flac));
  EXPECT_EQ(add("file:///gone/Short.mp3", copy), 0);
  EXPECT_TRUE(error.starts_with(AudioNoteGenerator::kTooShort)) << error;
  const std::string whole = EncodeSound(Struck(100, 0.3, 70), 1, kRate, SoundFormat::Flac);
  WriteFile(copy, whole.substr(0, whole.size() / 4));  // it isn't short, but damaged
  EXPECT_EQ(add("file:///gone/Torn.flac", copy), 0);
  EXPECT_TRUE(error.starts_with(AudioNoteGenerator::kUnreadable)) << error;
  WriteFile(copy, "a picture");
  EXPECT_EQ(add("file:///gone/Picture.mp3", copy), 0);
  EXPECT_EQ(error, AudioNoteGenerator::kUnreadable);
}
