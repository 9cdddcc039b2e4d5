/*
 * Opens song files in several formats and checks when they are ready, where they start and how
 * they end. Opening isn't done when Open returns: the app has to step first, and until then the
 * song is Opening and has a length of 0. Play, Seek and SetSpeed may come before that and are kept
 * for later. The tests listen to RecordedSound, which holds what the app has played.
 */
#include "engine/sound/song_voice.h"

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "kit/sound_file.h"

using namespace engine;

namespace {

std::string SaveClicks(const TestApp& app, SoundFormat format, double seconds = 120) {
  // Nothing in the name tells what it is.
  const std::string path = app.dataFolder() + "/song";
  WriteFile(path, EncodeSound(ClickSamples(seconds, 44100, 2), 2, 44100, format));
  return path;
}

}  // namespace

TEST(SongVoice, AnyFormatStartsExactlyWhereItIsSought) {
  for (const SoundFormat format :
       {SoundFormat::Wav, SoundFormat::Flac, SoundFormat::Ogg, SoundFormat::Mp3, SoundFormat::M4a}) {
    TestApp app;
    SetTestBuffers(256);
    SongVoice song(mixer());
    song.Open(SaveClicks(app, format));
    EXPECT_EQ(song.Length(), 0);
    app.step(2);
    ASSERT_EQ(song.state(), SongVoice::State::Ready);
    EXPECT_NEAR(song.Length(), 120, 0.06);
    song.Seek(99.99);  // it fades in
    song.Play();
    // What was recorded before goes, so that the times of the clicks count from here. From 99.99
    // the next 2.5 seconds hold the clicks of 100, 101 and 102.
    RecordedSound().clear();
    app.run(2.5);
    const std::vector<double> clicks = FindClicks(RecordedSound());
    ASSERT_EQ(clicks.size(), 3) << int(format);
    EXPECT_NEAR(clicks[0], 0.01, 0.001) << int(format);
    EXPECT_NEAR(clicks[1], 1.01, 0.001) << int(format);
    EXPECT_GT(Peak(RecordedSound()), 0.6) << int(format);
  }
}

TEST(SongVoice, WhatIsAskedWhileItOpensHoldsWhenItIsReady) {
  TestApp app;
  SongVoice song(mixer());
  song.Open(SaveClicks(app, SoundFormat::Flac));
  song.SetSpeed(2);
  song.Seek(30);
  song.Play();
  EXPECT_EQ(song.state(), SongVoice::State::Opening);
  EXPECT_EQ(song.Position(), 30);
  EXPECT_FALSE(song.IsPlaying());
  app.run(1);
  EXPECT_TRUE(song.IsPlaying());
  // One second at the speed of 2 from the place sought: 30 + 2.
  EXPECT_NEAR(song.Position(), 32, 0.1);
}

TEST(SongVoice, OpensTheSongThatJustEndedAsItIs) {
  TestApp app;
  SongVoice song(mixer());
  const std::string path = SaveClicks(app, SoundFormat::Ogg, 2);
  song.Open(path);
  app.step(2);
  const void* const first = song.Sound().get();
  song.Close();
  song.Open(path);
  app.step(2);
  // The same address means that the sound was taken over as it was, not read from the file again.
  EXPECT_EQ(song.Sound().get(), first);
}

TEST(SongVoice, KeepsStepWithTheClock) {
  TestApp app;
  SongVoice song(mixer());
  song.Open(SaveClicks(app, SoundFormat::Flac, 200));
  app.step(2);
  song.Play();
  app.run(180);
  // Three minutes are long enough for a small error in the rate to add up, and the song of 200
  // seconds doesn't end before them.
  EXPECT_NEAR(song.Position(), 180, 0.005);
}

TEST(SongVoice, StopsAtItsEndUntilItIsSoughtAgain) {
  TestApp app;
  SongVoice song(mixer());
  song.Open(SaveClicks(app, SoundFormat::Wav, 3));
  app.step(2);
  song.Play();
  app.run(4);
  EXPECT_EQ(song.Position(), 3);
  song.Play();
  app.run(0.1);
  EXPECT_FALSE(song.IsPlaying());
  song.Seek(1);
  // The wish to play outlasts the end of the song, so a seek is enough to set it going without
  // another Play.
  EXPECT_TRUE(song.IsPlaying());
}

TEST(SongVoice, WhatCannotPlayEndsInFailure) {
  // 16 minutes of silence, one more than allowed. The rate of 8000 with one channel keeps them
  // small.
  std::vector<float> tooLong(size_t(8000) * 60 * 16);
  const std::pair<std::string, const char*> cases[] = {
      {"no sound at all", "song doesn't open"},
      {EncodeSound({}, 2, 44100, SoundFormat::Wav), "no sound in it"},
      {EncodeSound(tooLong, 1, 8000, SoundFormat::Flac), "longer than 15 minutes"},
  };
  for (const auto& [bytes, reason] : cases) {
    TestApp app;
    WriteFile(app.dataFolder() + "/song", bytes);
    SongVoice song(mixer());
    song.Open(app.dataFolder() + "/song");
    app.step(2);
    EXPECT_EQ(song.state(), SongVoice::State::Failed);
    EXPECT_EQ(app.logged(reason), 1) << reason;
  }
}
