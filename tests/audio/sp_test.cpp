/*
 * Drives the song player through the static SP calls and through CantrelNativeAudio, using sound
 * files written into the test app's data folder. Opening finishes only after the app has stepped,
 * so tests step twice before they rely on a file's length or play it. Commands that reach the
 * player appear as lines in the app's log, which shows both what was sent and what was held back.
 */
#include "audio/sp.h"

#include "audio/audio_questions.h"
#include "audio/cantrel_native_audio.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "kit/sound_file.h"

using namespace engine;

namespace {

std::string SaveTone(const TestApp& app, const std::string& name, double seconds) {
  std::vector<float> samples(size_t(seconds * 8000));
  Tone(440, seconds, 8000, 1)->Read(0, samples);
  WriteFile(app.dataFolder() + "/" + name, EncodeSound(samples, 1, 8000, SoundFormat::Flac));
  return app.dataFolder() + "/" + name;
}

}  // namespace

TEST(SP, SendsOnlyWhatChangesAndWhatIsInRange) {
  TestApp app;
  SP::Init(true);
  // The lambda keeps its own place in the log, so each call returns only the lines added since the
  // one before.
  auto sent = [&app, before = app.log().size()]() mutable {
    std::vector<std::string> lines;
    for (; before < app.log().size(); ++before) lines.push_back(app.log()[before].text);
    return lines;
  };
  using Lines = std::vector<std::string>;
  sent();

  SP::SetVolume(1);
  SP::SetPlayingPosition(5);
  EXPECT_EQ(sent(), Lines{"Seek 0"});  // nothing is open
  const std::string song = SaveTone(app, "song", 180);
  SP::OpenAudio(song, 1, true);
  EXPECT_EQ(sent(), (Lines{"SetPreservePitch 1", "SetPlayingSpeed 1", "OpenFile " + song}));
  // Opening the same path again, or one that doesn't exist, sends nothing. The song's length is
  // not known until the steps below, so a seek to 20 is still cut to 0.
  SP::OpenAudio(song, 2);
  SP::OpenAudio(song + " that isn't there", 2);
  SP::SetPlayingPosition(20);
  EXPECT_EQ(sent(), Lines{"Seek 0"});
  app.step(2);
  ASSERT_TRUE(SP::isReadyToPlay());
  EXPECT_EQ(SP::duration(), 180);

  struct Call {
    std::function<void()> make;
    Lines lines;
  };
  CantrelNativeAudio& audio = *CantrelNativeAudio::Instance();
  sent();
  // Each row starts from the state the previous one left. Changes as small as 0.0005 are not sent.
  // SetPlayingSpeed keeps to 1 at the least and 4 at the most, so slower than normal needs
  // SetSlowdown, which stops at 1. Positions are held between 0 and the 180 s length.
  const Call calls[] = {
      {[] { SP::SetVolume(0.5f); }, {"SetVolume 0.5"}},
      {[] { SP::SetVolume(1.5f); }, {"SetVolume 1"}},
      {[] { SP::SetVolume(0.9995f); }, {}},
      {[] { SP::SetPlayingSpeed(5); }, {"SetPlayingSpeed 4"}},
      {[] { SP::SetPlayingSpeed(0.8f); }, {"SetPlayingSpeed 1"}},
      {[] { SP::SetPlayingSpeed(1.0004f); }, {}},
      {[] { SP::SetSlowdown(0.5f); }, {"SetPlayingSpeed 0.5"}},
      {[] { SP::SetSlowdown(3); }, {"SetPlayingSpeed 1"}},
      {[] { SP::SetPlayingPosition(200); }, {"Seek 180"}},
      {[] { SP::SetPlayingPosition(-1); }, {"Seek 0"}},
      {[&] { audio.SetChangePitch(true); }, {"SetPreservePitch 0"}},
      {[&] { audio.SetChangePitch(true); }, {}},
      {[&] { audio.PlayAtPostion(10, 0.7f, 2); }, {"SetPlayingSpeed 2", "SetVolume 0.7", "Seek 10", "Play"}},
      {[] { SP::CloseAudio(); }, {"CloseFile"}},
      {[] { SP::CloseAudio(); }, {}},
  };
  for (size_t i = 0; i < std::size(calls); ++i) {
    calls[i].make();
    EXPECT_EQ(sent(), calls[i].lines) << "call " << i;
  }
}

TEST(SP, AMissingFileLeavesTheOldOnePlaying) {
  TestApp app;
  SP::OpenAudio(SaveTone(app, "song", 20));
  app.step(2);
  SP::Play();
  app.run(1);
  SP::OpenAudio(app.dataFolder() + "/missing");
  app.run(1);
  EXPECT_TRUE(SP::isPlaying());
  // One second before the failed open and one after it make 2, so playback neither stopped nor
  // went back to the start.
  EXPECT_NEAR(SP::playingPosition(), 2, 0.05);
  EXPECT_NEAR(SP::smoothPlayingPosition(), 2, 0.05);
}

TEST(SP, ADamagedFileOpensOnceItIsReplaced) {
  TestApp app;
  const std::string path = app.dataFolder() + "/song";
  WriteFile(path, "<html>404</html>");
  SP::OpenAudio(path);
  EXPECT_TRUE(SP::isOpeningAudio());
  app.step(2);
  EXPECT_TRUE(SP::isAudioError());
  EXPECT_FALSE(SP::isReadyToPlay());
  SaveTone(app, "song", 20);
  // The path is the one that failed, so a failed open must not count as already open, or the
  // repeat would be ignored.
  SP::OpenAudio(path);
  app.step(2);
  SP::Play();
  EXPECT_TRUE(SP::isPlaying());
}

TEST(SP, TellsTheTempoOfAFile) {
  TestApp app;
  for (const double tempo : {75, 90, 120, 174}) {
    std::vector<float> samples(size_t(8000) * 40);
    // Clicks are 60 / tempo seconds apart, 0.5 s at 120. Stopping at 39 s leaves room for the last
    // click's 400 samples in the 40 s buffer.
    for (double at = 0; at < 39; at += 60 / tempo) {
      for (int i = 0; i < 400; ++i)
        samples[size_t(at * 8000) + i] = float(std::sin(i * 0.7) * std::exp(-i / 100.0));
    }
    WriteFile(app.dataFolder() + "/song", EncodeSound(samples, 1, 8000, SoundFormat::Wav));
    const auto info = SP::GetBeatInfo(app.dataFolder() + "/song");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->bpm, tempo);
    EXPECT_EQ(info->duration, 40);
  }
  EXPECT_FALSE(SP::GetBeatInfo(app.dataFolder() + "/missing"));
}

TEST(CantrelNativeAudio, NeverAnswersALengthOfNothing) {
  TestApp app;
  CantrelNativeAudio& audio = *CantrelNativeAudio::Instance();
  // A tiny length instead of zero keeps a division by it finite. An imported song's length
  // replaces it, and an open file's own length comes before both.
  EXPECT_EQ(audio.GetClipLength(), 1e-15f);
  AskedByAudio().importedSongLength.Anew() = [] { return 42.0f; };
  EXPECT_EQ(audio.GetClipLength(), 42);
  audio.OpenAudio(SaveTone(app, "song", 20));
  app.step(2);
  EXPECT_EQ(audio.GetClipLength(), 20);
}

TEST(CantrelNativeAudio, WhatWasPausedInTheBackgroundStaysPaused) {
  for (const bool pausedByGame : {true, false}) {
    TestApp app;
    CantrelNativeAudio& audio = *CantrelNativeAudio::Instance();
    audio.OpenAudio(SaveTone(app, "song", 20));
    app.step(2);
    audio.PlayAtPostion(1, 1, 1);
    app.run(1);
    SetPaused(true);
    if (pausedByGame) audio.SetPlayOrPause(false);
    app.hitch(5);
    SetPaused(false);
    app.run(1);
    EXPECT_EQ(audio.IsPlay(), !pausedByGame);
    // The 5 s in the background do not count: 1 s at the start plus 1 s played is 2, and another
    // second is added only if the game did not pause.
    EXPECT_NEAR(audio.GetCurrentTimeInClip(), pausedByGame ? 2 : 3, 0.05);
  }
}
