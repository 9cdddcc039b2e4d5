/*
 * Checks loudness figures that can be worked out by hand: the level of a part of a clip, the
 * factor between two levels and the adjustment of a whole clip. Input that can't be measured gives
 * NaN and a line in the log, while silence is a valid result of minus infinity.
 */
#include "audio/dsp_helper.h"

#include "engine/app/test_app.h"
#include "engine/sound/listening.h"

using namespace engine;
using Norq::Gdk::DSPHelper;

TEST(DSPHelper, MeasuresTheLevelOfARange) {
  TestApp app;
  const Ref<AudioClip> clip = MakeClip("tone", Tone(441, 4, 44100, 2, 1));
  std::vector<float> silence(44100 * 2);
  // The last of the four seconds becomes silent; the offset counts frames, the vector samples of
  // two channels.
  clip->SetData(silence, 44100 * 3);
  struct Case {
    Ref<AudioClip> clip;
    float from, to, level;
    const char* error;
  };
  const float none = std::nanf(""), nothing = -std::numeric_limits<float>::infinity();
  // A full sine has a level of -3.01 dB. From 2 to 90 is cut to 2 to 4, half tone and half
  // silence, which halves the power and gives -6.02. A start of -1 is cut to 0. The range of a
  // millionth of a second lies between two samples and so holds none.
  for (const Case& c :
       {Case{clip, 0, 2, -3.01f, ""}, Case{clip, -1, 2, -3.01f, ""}, Case{clip, 2, 90, -6.02f, ""},
        Case{clip, 3, 4, nothing, ""}, Case{clip, 5, 3, none, "Invalid time range"},
        Case{clip, 6, 9, none, "Invalid time range"},
        Case{clip, 1.000001f, 1.000002f, none, "No samples found in the specified range."},
        Case{{}, 0, 1, none, "AudioClip is null!"}}) {
    const int before = app.logged("[DSHelper] " + std::string(c.error));
    const float level = DSPHelper::CalculateAverageDB(c.clip, c.from, c.to);
    if (std::isnan(c.level)) {
      EXPECT_TRUE(std::isnan(level)) << c.from;
      EXPECT_EQ(app.logged("[DSHelper] " + std::string(c.error)), before + 1);
    } else if (std::isinf(c.level)) {
      EXPECT_EQ(level, c.level);
    } else {
      EXPECT_NEAR(level, c.level, 0.01) << c.from;
    }
  }
  // 10 dB more is a factor of 10^(10/20), which is 3.162.
  EXPECT_NEAR(DSPHelper::CalculateVolumeAdjustment(-20, -10), 3.162, 0.001);
}

TEST(DSPHelper, BringsAClipToALoudness) {
  TestApp app;
  const Ref<AudioClip> clip = MakeClip("tone", Tone(441, 1, 44100, 2));
  const Ref<AudioClip> louder = DSPHelper::AdjustAudioClipLUFS(clip, -10);
  EXPECT_EQ(louder->name, "tone AdjustedClip");
  EXPECT_NEAR(DSPHelper::CalculateLUFS(louder), -10, 0.01);
  const std::vector<float> ones(6, 1.0f);
  EXPECT_EQ(DSPHelper::ApplyLoudnessFilter(ones), (std::vector<float>{0, 0.1f, 0.2f, 0.3f, 0.4f, 0}));
}
