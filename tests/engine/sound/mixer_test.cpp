/*
 * Plays tones and clicks through voices on a mixer and judges the result by ear, so to speak: by
 * pitch, peak, the places of clicks and the steepest step between samples. FakeDevice stands for
 * the hardware, and its clock moves just when a test says so, which makes the timings repeatable.
 * The tests change voices between buffers and then compare the position a voice reports with what
 * was really heard.
 */
#include "engine/sound/mixer.h"

#include "allocations.h"
#include "engine/sound/listening.h"

using namespace engine;

// The three voices cover a plain change of speed and two with a pitch of their own. The 600
// buffers last 3.2 seconds, longer than the sounds do at this speed, so their ends are covered
// too.
TEST(Mixer, RendersWithoutAllocating) {
  FakeDevice device;
  std::vector<std::unique_ptr<Voice>> voices;
  for (const float pitch : {1.0f, 0.8f, 0.5f}) {
    voices.push_back(std::make_unique<Voice>(device.mixer));
    voices.back()->SetSound(Tone(440, 3, 44100));
    voices.back()->SetSpeed(1.25f, pitch);
    voices.back()->SetFilter([](std::span<float> samples, int) { samples[0] = 0; });
    voices.back()->Play();
  }
  std::vector<float> buffer(512);
  for (int i = 0; i < 600; ++i) {
    device.mixer.WorkAhead();
    if (i == 100) voices[1]->SetSpeed(2, 0.5f);
    if (i == 200) voices[2]->Seek(1);
    // Just the rendering is counted. WorkAhead, SetSpeed and Seek stay outside, as they may take
    // memory.
    EXPECT_EQ(CountAllocations([&] { device.mixer.Render(buffer, device.time += 256 / 48000.0); }), 0) << i;
  }
}

TEST(Mixer, StartsSoundsInTheMemoryOfEarlierOnes) {
  FakeDevice device;
  Voice voice(device.mixer);
  voice.SetSound(Tone(440, 0.005));
  for (int sounds = 0; sounds < 20; ++sounds) {
    const int taken = CountAllocations([&] {
      voice.Seek(0);
      voice.Play();
    });
    EXPECT_TRUE(voice.IsPlaying());
    // The first five starts may allocate while the stock of memory builds up; from the sixth on,
    // none may. The 20 ms after each start let the 5 ms tone end, so that its memory can be used
    // again.
    EXPECT_TRUE(taken == 0 || sounds < 5) << sounds;
    device.Play(0.02);
  }
}

TEST(Voice, SpeedTurnsThePitchUnlessItIsKept) {
  struct Case {
    float speed, pitch;
    double hertz;
  };
  // What is heard is 440 times speed times pitch: 1.25 with 0.8 comes back to 440, and so does 4
  // with 0.25. The position follows the speed alone.
  for (const Case& c : {Case{1, 1, 440}, Case{1.25f, 1, 550}, Case{1.25f, 0.8f, 440}, Case{1, 1.5f, 660},
                        Case{4, 0.25f, 440}}) {
    FakeDevice device;
    Voice voice(device.mixer);
    voice.SetSound(Tone(440, 60, 44100));
    voice.SetSpeed(c.speed, c.pitch);
    voice.Play();
    device.Play(10);
    EXPECT_NEAR(voice.Position(), 10 * c.speed, 0.02) << c.speed << " " << c.pitch;
    EXPECT_NEAR(MeasureHertz(device.heard), c.hertz, c.hertz / 200) << c.speed << " " << c.pitch;
    EXPECT_NEAR(Peak(device.heard), 0.5, 0.02);
    // A tone of 440 Hz at 0.5 moves by at most 0.029 a sample, and one of 660 Hz by 0.043. A
    // larger step than the limit is a crackle.
    EXPECT_LT(SteepestStep(device.heard), 0.06);
  }
}

TEST(Voice, KeepsTheBeatWhileItStretches) {
  FakeDevice device;
  Voice voice(device.mixer);
  voice.SetSound(Clicks(60, 44100));
  voice.SetSpeed(1.25f, 0.8f);
  voice.Play();
  device.Play(39.9);
  const std::vector<double> clicks = FindClicks(device.heard);
  // At a speed of 1.25 the clicks come 0.8 seconds apart. The fiftieth is due at 39.2 and the next
  // at 40, just after the device stops.
  ASSERT_EQ(clicks.size(), 50);
  for (size_t i = 0; i < clicks.size(); ++i) EXPECT_NEAR(clicks[i], 0.8 * double(i), 0.01);
}

TEST(Voice, ASeekIsHeardWithTheNextBuffer) {
  struct Case {
    int frequency, channels;
    float speed, pitch;
    double within;
  };
  // The last number is how far off a click may be, in seconds: nothing at the mixer's own rate, a
  // millisecond when the rate is converted, and 20 where the pitch is kept apart from the speed.
  for (const Case& c :
       {Case{48000, 2, 1, 1, 0}, Case{44100, 2, 1, 1, 0.001}, Case{22050, 1, 1, 1, 0.001},
        Case{96000, 2, 1, 1, 0.001}, Case{44100, 2, 1.25f, 0.8f, 0.02}, Case{48000, 1, 3, 1 / 3.0f, 0.02}}) {
    FakeDevice device;
    Voice voice(device.mixer);
    voice.SetSound(Clicks(120, c.frequency, c.channels));
    voice.SetSpeed(c.speed, c.pitch);
    // The device has been running for a while, so the sound starts in the middle of its clock and
    // not at zero.
    device.Play(0.3);
    constexpr double kBefore = 0.01;  // in the middle of a sound it fades in
    voice.Seek(100 - kBefore);
    EXPECT_EQ(voice.Position(), 100 - kBefore);
    voice.Play();
    EXPECT_EQ(voice.Position(), 100 - kBefore);
    device.heard.clear();
    device.Play(0.1);
    const std::vector<double> clicks = FindClicks(device.heard);
    ASSERT_EQ(clicks.size(), 1) << c.frequency;
    // The click lies 10 ms after the place sought, which at a speed of 1.25 is heard after 8 ms.
    EXPECT_NEAR(clicks[0], kBefore / c.speed, c.within + 1e-6) << c.frequency;
    EXPECT_GT(Peak(device.heard), 0.65) << c.frequency;
  }
}

TEST(Voice, SamplesPassUntouchedAtTheirOwnRate) {
  FakeDevice device;
  Voice voice(device.mixer);
  const auto sound = Clicks(2);
  voice.SetSound(sound);
  voice.Play();
  device.Play(2);
  std::vector<float> expected(device.heard.size());
  sound->Read(0, expected);
  // The samples are compared for equality, with no tolerance. That holds because the sound has the
  // mixer's rate, plays at speed 1 and begins at its start, where it doesn't fade in.
  EXPECT_EQ(device.heard, expected);
}

TEST(Voice, ANewSpeedInMidSongLeavesNoGapAndNoJump) {
  for (const bool keep : {true, false}) {
    FakeDevice device(1024);
    Voice voice(device.mixer);
    voice.SetSound(Tone(440, 60, 44100));
    voice.Play();
    double before = 0;
    for (int frame = 0; frame < 600; ++frame) {
      // Each speed lasts 120 frames, which is 2 seconds. With keep the pitch is the inverse of the
      // speed, so the tone stays at 440 Hz.
      const float speed = std::array{1.0f, 1.25f, 2.0f, 1.1f, 1.0f}[frame / 120];
      voice.SetSpeed(speed, keep ? 1 / speed : 1);
      device.Play(1.0 / 60);
      const double step = voice.Position() - before;
      // The first frames are left out, as the position needs a moment to get going. After that a
      // step has to lie between those of the slowest speed, 1, and the fastest, 2, with a little
      // room.
      if (frame > 3) {
        EXPECT_GT(step, 0.9 / 60) << frame;
        EXPECT_LT(step, 2.2 / 60) << frame;
      }
      before += step;
    }
    EXPECT_NEAR(voice.Position(), 2 * (1 + 1.25 + 2 + 1.1 + 1), 0.03);
    // Nowhere does the tone stop for a wave.
    const std::span<const float> heard(device.heard);
    // 240 samples are 120 frames, and a wave of 440 Hz takes 109, so each window holds a whole
    // wave and has to show its peak.
    for (size_t i = 0; i + 240 < heard.size(); i += 240) EXPECT_GT(Peak(heard.subspan(i, 240)), 0.2) << i / 2;
    EXPECT_LT(SteepestStep(heard), 0.08);
  }
}

TEST(Voice, ThePositionRunsEvenlyThoughTheDeviceDoesNot) {
  for (const int bufferFrames : {256, 2048}) {
    FakeDevice device(bufferFrames);
    Voice voice(device.mixer);
    voice.SetSound(Tone(440, 60));
    uint32_t dice = 1;
    double before = 0;
    int64_t asked = 0;
    for (int frame = 0; frame < 1200; ++frame) {
      const double end = (frame + 1) / 60.0;
      while (true) {
        // A fixed seed gives the same sequence on each run, and the unsigned number wraps round
        // without harm. The next line turns its upper 24 bits into a shift of up to 5 ms either
        // way.
        dice = dice * 1664525 + 1013904223;
        const double early = (double(dice >> 8) / (1 << 24) - 0.5) * 0.01;
        const double due = double(asked * bufferFrames) / 48000 + early;
        if (due > end) break;
        // With the shifts a request could come out earlier than the time already reached, and the
        // clock must not run back.
        device.time = std::max(device.time, due);
        device.Ask();
        ++asked;
      }
      device.time = end;
      if (frame == 60) voice.Play();
      if (frame > 66) {
        // A buffer of 2048 frames lasts 43 ms, longer than two frames of the screen. The position
        // therefore has to move on between buffers, and by the same amount each frame.
        EXPECT_NEAR(voice.Position() - before, 1 / 60.0, 0.001) << bufferFrames << " " << frame;
      }
      before = voice.Position();
    }
  }
}

TEST(Voice, StandsWhilePausedAndGoesOnFromThere) {
  FakeDevice device(1024);
  Voice voice(device.mixer);
  voice.SetSound(Tone(440, 3));
  voice.Play();
  device.Play(1);
  voice.Pause();
  const double place = voice.Position();
  // A buffer of 1024 frames lasts 21 ms, and the position may be off by about that much.
  EXPECT_NEAR(place, 1, 0.025);
  EXPECT_FALSE(voice.IsPlaying());
  device.Play(1);
  EXPECT_EQ(voice.Position(), place);
  EXPECT_EQ(Peak(std::span(device.heard).last(20000)), 0);
  voice.Play();
  EXPECT_EQ(voice.Position(), place);
  device.Play(5);
  EXPECT_EQ(voice.Position(), 3);
  EXPECT_FALSE(voice.IsPlaying());
  // At the end of the sound Play doesn't begin again; the voice has to be sent elsewhere first.
  voice.Play();
  EXPECT_FALSE(voice.IsPlaying());
  EXPECT_LT(SteepestStep(device.heard), 0.06);
}

TEST(Voice, RingsOutThoughItHasStopped) {
  struct Case {
    const char* what;
    void (*end)(Voice&);
  };
  for (const Case& c : {Case{"paused", [](Voice& voice) { voice.Pause(); }},
                        Case{"replaced", [](Voice& voice) { voice.SetSound(nullptr); }},
                        Case{"turned down", [](Voice& voice) { voice.SetVolume(0); }}}) {
    FakeDevice device;
    Voice voice(device.mixer);
    voice.SetFadeOut(0.2f);
    voice.SetSound(Tone(440, 10));
    voice.Play();
    device.Play(1);
    c.end(voice);
    device.heard.clear();
    device.Play(0.1);
    // Half of the 0.2 second fade is over, so the tone has come down from 0.5 to 0.25. The last
    // 500 samples are 5 ms, enough for two waves.
    EXPECT_NEAR(Peak(std::span(device.heard).last(500)), 0.25, 0.02) << c.what;
    while (device.mixer.marks().empty() && device.time < 2) device.Ask(), device.time += 256 / 48000.0;
    ASSERT_EQ(device.mixer.marks().size(), 1u) << c.what;
    EXPECT_NEAR(device.mixer.marks()[0].fell, 0.2, 0.01) << c.what;
    EXPECT_LT(SteepestStep(device.heard), 0.06) << c.what;
    device.heard.clear();
    device.Play(0.1);
    EXPECT_EQ(Peak(device.heard), 0) << c.what;
  }
}

TEST(Voice, LoopsWithoutASeam) {
  for (const float pitch : {1.0f, 0.8f}) {
    FakeDevice device;
    Voice voice(device.mixer);
    // Half a second holds 220 whole waves, so the end runs smoothly into the beginning and a leap
    // could come just from the looping itself.
    voice.SetSound(Tone(440, 0.5, 44100));
    voice.SetSpeed(1.25f, pitch);
    voice.SetLoop(true);
    voice.Play();
    device.Play(2);
    EXPECT_TRUE(voice.IsPlaying());
    // Two seconds at 1.25 are 2.5 seconds of sound, which is five rounds: the position is at the
    // end of one.
    EXPECT_NEAR(voice.Position(), 0.5, 0.01);
    EXPECT_LT(SteepestStep(device.heard), 0.06);
    voice.SetLoop(false);
    device.Play(1);
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_NEAR(voice.Position(), 0.5, 1e-6);
  }
}

TEST(Mixer, ManyLoudSoundsStayWithinFullScaleAndDoNotCrackle) {
  FakeDevice device;
  std::vector<std::unique_ptr<Voice>> voices;
  for (int i = 0; i < 32; ++i) {
    voices.push_back(std::make_unique<Voice>(device.mixer));
    voices.back()->SetSound(Tone(200 + 7 * i, 5, 48000, 2, 1));
    if (i == 3) voices.back()->SetVolume(std::nanf(""));
    voices.back()->Play();
  }
  device.Play(3);
  EXPECT_LE(Peak(device.heard), 1);
  // Peak passes over samples that aren't numbers, since comparing with them is false. If the one
  // volume that is NaN spread to the whole mix, the peak would be 0 and fail here.
  EXPECT_GT(Peak(std::span(device.heard).last(48000)), 0.5);
  // A wave of the highest tone at full scale moves by 0.055 a sample. They all begin at once, so the first
  // sample already is a leap.
  EXPECT_LT(SteepestStep(std::span(device.heard).subspan(960)), 0.2);
}

TEST(Mixer, OneBrokenSoundDoesNotSilenceTheRest) {
  FakeDevice device;
  Voice good(device.mixer), broken(device.mixer);
  good.SetSound(Tone(440, 5));
  broken.SetSound(std::make_shared<SoundData>(1, 48000, std::vector<float>(48000, std::nanf(""))));
  good.Play();
  broken.Play();
  device.Play(0.5);
  // MeasureHertz finds no zero crossings in samples that aren't numbers and would give 0 if the
  // broken sound had spoilt the mix.
  EXPECT_NEAR(MeasureHertz(device.heard), 440, 1);
}

TEST(Mixer, StandsStillInTheBackground) {
  FakeDevice device;
  Voice playing(device.mixer), paused(device.mixer);
  for (Voice* voice : {&playing, &paused}) {
    voice->SetSound(Tone(440, 60));
    voice->Play();
  }
  device.Play(1);
  device.mixer.SetSuspended(true);
  const double place = playing.Position();
  // A pause during the suspension has to hold once the mixer goes on, while the other voice takes
  // up where it stood.
  paused.Pause();
  device.heard.clear();
  device.Play(5);
  EXPECT_EQ(Peak(device.heard), 0);
  EXPECT_EQ(playing.Position(), place);
  device.mixer.SetSuspended(false);
  device.Play(1);
  EXPECT_NEAR(playing.Position(), place + 1, 0.01);
  EXPECT_FALSE(paused.IsPlaying());
}

TEST(Mixer, GoesOnAtTheRightPlaceOnAnotherDevice) {
  FakeDevice device;
  Voice voice(device.mixer);
  voice.SetSound(Clicks(60));
  voice.Play();
  device.Play(10.5);
  device.Unplug(3, 1024);
  const double place = voice.Position();
  EXPECT_NEAR(place, 10.5, 0.06);
  device.heard.clear();
  device.Play(1);
  EXPECT_GE(voice.Position(), place);
  ASSERT_EQ(FindClicks(device.heard).size(), 1);
  // The sound stood at 10.5 while no device asked for it, so the click of second 11 comes half a
  // second into the new one. Had the 3 seconds counted, the position above would be 13.5.
  EXPECT_NEAR(FindClicks(device.heard)[0], 0.5, 0.01);
}
