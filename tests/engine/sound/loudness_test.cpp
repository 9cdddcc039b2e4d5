/*
 * Checks the volume that CommonVolume gives to sounds of known loudness, in decibels. It brings
 * them to -16 LUFS, so a tone of 0 LUFS gets -16 and one at a tenth of that gets +4.
 */
#include "engine/sound/loudness.h"

#include "engine/sound/listening.h"

using namespace engine;

TEST(Loudness, AVolumeMakesAllSoundsAlikeButCutsNoPeak) {
  // A tone of 997 Hz at full scale in one ear has -3.01 LUFS, by definition; in both it has 0.
  const auto peaked = [] {
    std::vector<float> samples(2 * 48000 * 4);
    Tone(997, 4, 48000, 2, 0.01f)->Read(0, samples);
    // Samples alternate between the ears, so this is frame 24000 of the left one. A peak of 0.5
    // has 6.02 dB to full scale, and the 5.02 expected below leaves 1 dB of that.
    samples[48000] = 0.5f;
    return std::make_shared<SoundData>(2, 48000, std::move(samples));
  };
  struct Case {
    const char* what;
    std::shared_ptr<const SoundData> sound;
    double decibels;
  };
  for (const Case& c : {
           Case{"loud", Tone(997, 4, 48000, 2, 1), -16},
           Case{"mono, at another rate", Tone(997, 4, 22050, 1, 1), -16},
           Case{"six channels: three to each ear", Tone(997, 4, 44100, 6, 0.25f), -16 + 12.04 - 9.54},
           Case{"quiet", Tone(997, 4, 44100, 2, 0.1f), 4},
           Case{"quiet, with a peak", peaked(), 5.02},
           Case{"nearly silent", Tone(997, 4, 44100, 2, 0.001f), 20},
           Case{"silent", Tone(997, 4, 44100, 2, 0), 0},
           Case{"shorter than what can be measured", Tone(997, 0.2, 44100, 2, 1), 0},
       })
    EXPECT_NEAR(20 * std::log10(CommonVolume(*c.sound)), c.decibels, 0.1) << c.what;
}
