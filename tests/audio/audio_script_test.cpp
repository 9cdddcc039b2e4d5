/*
 * Plays tones through AudioScript and listens to the recorded output for the right pitch, gaps,
 * clicks and silence. The last test goes below the script to the time stretch itself, feeding it
 * hop by hop and counting allocations, since an allocation while sound is being made can cause a
 * dropout.
 */
#include "audio/audio_script.h"

#include "allocations.h"
#include "audio/time_stretch.h"
#include "engine/app/test_app.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"

using namespace engine;

TEST(AudioScript, GivesAnUnbrokenToneAtAnyTempo) {
  struct Case {
    float speed;
    int frequency, channels;
  };
  for (const Case& c : {Case{0.25f, 48000, 2}, Case{1, 44100, 1}, Case{2, 22050, 2}}) {
    TestApp app;
    SetTestBuffers(256);
    SceneObject& object = SceneObject::Make("player");
    AudioSource& source = object.Add<AudioSource>();
    source.SetClip(&MakeClip("tone", Tone(440, 4, c.frequency, c.channels)));
    Orvane::AudioScript& script = object.Add<Orvane::AudioScript>();
    script.InitAndPlay(c.speed);
    RecordedSound().clear();
    // The last hops aside, it lasts as long as its tempo makes it.
    const double seconds = (4 - 0.1) / c.speed;
    app.run(seconds);
    const std::span<const float> heard(RecordedSound());
    // The tempo changes, the pitch must not: 440 Hz at a quarter of the speed as well as at double
    // speed.
    EXPECT_NEAR(MeasureHertz(heard), 440, 2) << c.speed;
    // Windows of 480 samples, 240 stereo frames, are looked at one by one after the start has
    // passed. At 48 kHz each holds two periods of the tone, so a low peak can only mean a gap.
    for (size_t i = 9600; i + 480 < heard.size(); i += 480)
      ASSERT_GT(Peak(heard.subspan(i, 480)), 0.4) << i / 2;
    // A jump between two hops would be steeper than the slope of the tone itself.
    EXPECT_LT(SteepestStep(heard.subspan(9600)), 0.06) << c.speed;
    app.run(1);
    EXPECT_EQ(Peak(std::span(RecordedSound()).last(9600)), 0) << c.speed;
  }
}

TEST(AudioScript, StaysSilentAfterStopUntilItIsUnpaused) {
  TestApp app;
  SceneObject& object = SceneObject::Make("player");
  object.Add<AudioSource>().SetClip(&MakeClip("tone", Tone(440, 4)));
  Orvane::AudioScript& script = object.Add<Orvane::AudioScript>();
  script.InitAndPlay(1);
  app.run(0.5);
  const auto loudness = [&] {
    RecordedSound().clear();
    app.run(0.2);
    return Peak(RecordedSound());
  };
  EXPECT_GT(loudness(), 0.4);
  const float place = script.time();
  // Setting the time to the very end is ignored, so the place stays as it was.
  script.SetTime(script.length());
  EXPECT_EQ(script.time(), place);
  script.Stop();
  app.step();
  EXPECT_EQ(loudness(), 0);
  // After Stop, playing again isn't enough to be heard; Pause(false) has to follow.
  script.PlaySong(1);
  EXPECT_EQ(loudness(), 0);
  script.Pause(false);
  EXPECT_GT(loudness(), 0.4);
}

TEST(TimeStretch, AllocatesNothingOnceItIsPrepared) {
  TestApp app;
  for (const float speed : {0.25f, 1.0f, 1.7f, 4.0f}) {
    // The output has room for the slowest case: at speed 0.25 a hop of 512 frames grows to four
    // times as many, in two channels.
    std::vector<float> signal(48000 * 4), out(4 * 512 * 2);
    Tone(440, 2)->Read(0, signal);
    TSM_Init(signal, speed, 48000, 2, 2048, 512);
    int samples = 0, hops = 0;
    // The first 2048 frames are the window that TSM_Init has taken, so feeding starts behind them.
    // Without sanitizers the count is 0 whatever happens, and just the check of the length below
    // remains.
    EXPECT_EQ(CountAllocations([&] {
                for (size_t at = 2048 * 2; at + 1024 <= signal.size(); at += 1024, ++hops) {
                  samples += TSM_Processing({signal.data() + at, 1024}, out, speed);
                }
              }),
              0)
        << speed;
    // Output times speed gives back the input: at 0.25 a hop of 1024 samples yields about 4096,
    // and 4096 * 0.25 / 1024 is one hop.
    EXPECT_NEAR(samples * speed / 1024, hops, hops * 0.05) << speed;
  }
}
