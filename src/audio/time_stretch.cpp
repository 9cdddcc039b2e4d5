/*
 * Stretches one signal in time and converts sample rates, with one state per run behind both.
 * TSM_Init makes a stretcher, and TSM_Processing then feeds it hop by hop and takes what is ready.
 * ResampleMulti needs no stretcher, but leaves its result in the same state, and FreeMemory drops
 * both.
 */
#include "audio/time_stretch.h"

#include "engine/sound/resample.h"
#include "engine/sound/sound_data.h"
#include "engine/sound/time_stretcher.h"
#include "game.h"

namespace {

struct StretchState {
  std::unique_ptr<TimeStretcher> stretcher;
  int channels = 1;
  float speed = 1;
  std::vector<float> resampled;
};
StretchState& stretchState() {
  return PerRun<StretchState>();
}

}  // namespace

void TSM_Init(std::span<const float> signal, float speed, float sampleRate, int channels, int window,
              int hop) {
  StretchState& s = stretchState();
  s.channels = channels;
  s.speed = speed;
  s.stretcher = std::make_unique<TimeStretcher>(channels, int(sampleRate), speed);
  s.stretcher->Reserve(hop);
  // The spans count samples, the stretcher frames: 4096 stereo samples are 2048 frames. A signal
  // shorter than the window gives what it has.
  s.stretcher->Put(signal.data(), std::min(window, int(signal.size()) / channels));
}

int TSM_Processing(std::span<const float> hop, std::span<float> out, float speed) {
  StretchState& s = stretchState();
  // Before TSM_Init and after FreeMemory nothing is written.
  if (!s.stretcher) return 0;
  if (speed != s.speed) s.stretcher->SetTempo(s.speed = speed);
  s.stretcher->Put(hop.data(), int(hop.size()) / s.channels);
  return s.stretcher->Take(out.data(), int(out.size()) / s.channels) * s.channels;
}

int ResampleMulti(std::span<const float> in, std::span<const float>& out, float fromRate, float toRate,
                  int channels) {
  StretchState& s = stretchState();
  const SoundData sound(channels, int(fromRate), std::vector<float>(in.begin(), in.end()));
  // Input frames per output frame: from 48000 to 24000 it is 2, and 48000 frames become 24000.
  const double step = double(fromRate) / toRate;
  const int64_t frames = int64_t(double(sound.frames()) / step);
  // Refills the buffer behind the last result, so an earlier `out` must no longer be read.
  s.resampled.assign(size_t(frames) * channels, 0);
  constexpr int kBlock = 4096;
  const int around = kFramesBefore + kFramesAfter + 2;
  const int stride = int(kBlock * step) + around;
  std::vector<float> planes(size_t(stride) * channels);
  for (int64_t done = 0; done < frames; done += kBlock) {
    // Computed afresh for each block, so rounding doesn't add up. At step 1.1 the second block
    // starts at 4505.6: reading begins kFramesBefore ahead of frame 4505, and Resample gets the
    // 0.6.
    const double place = double(done) * step, whole = std::floor(place);
    sound.ReadPlanes(int64_t(whole) - kFramesBefore, stride, false, planes.data(), stride);
    Resample(planes.data(), stride, channels, kFramesBefore + (place - whole), step,
             s.resampled.data() + done * channels, int(std::min<int64_t>(kBlock, frames - done)));
  }
  out = s.resampled;
  return int(out.size());
}

void FreeMemory() {
  stretchState() = {};
}
