#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "engine/sound/song_voice.h"
#include "kit/sound_file.h"

using namespace engine;

// One buffer of the device, 5.3 ms of sound, with a stretched song and 32 sources, so many of which fade out.
// It may take 0.27 ms.
static void MixBuffer(benchmark::State& state) {
  FakeDevice device(256);
  std::vector<std::unique_ptr<Voice>> voices;
  for (int i = 0; i <= 32; ++i) {
    voices.push_back(std::make_unique<Voice>(device.mixer));
    voices.back()->SetSound(Tone(200 + 7 * i, 20, 44100));
    voices.back()->SetLoop(true);
    if (i == 0) voices.back()->SetSpeed(1.25f, 0.8f);
    voices.back()->SetFadeOut(1000);
    voices.back()->Play();
  }
  device.Play(0.01);
  for (int i = 0; i < state.range(0); ++i) voices.pop_back();
  std::vector<float> buffer(512);
  for (auto _ : state) {
    state.PauseTiming();
    device.mixer.WorkAhead();
    device.time += 256 / 48000.0;
    state.ResumeTiming();
    device.mixer.Render(buffer, device.time);
  }
}
BENCHMARK(MixBuffer)->Arg(0)->Arg(8);

static void ReadPosition(benchmark::State& state) {
  FakeDevice device;
  Voice voice(device.mixer);
  voice.SetSound(Tone(440, 20));
  voice.Play();
  device.Play(1);
  for (auto _ : state) benchmark::DoNotOptimize(voice.Position());
}
BENCHMARK(ReadPosition);

// A seek makes the first buffers of a stretched song within the call.
static void SeekStretched(benchmark::State& state) {
  FakeDevice device;
  Voice voice(device.mixer);
  voice.SetSound(Tone(440, 20, 44100));
  voice.SetSpeed(1.25f, 0.8f);
  voice.Play();
  for (auto _ : state) {
    voice.Seek(10);
    state.PauseTiming();
    device.Play(0.01);
    state.ResumeTiming();
  }
}
BENCHMARK(SeekStretched);

// Five minutes of MP3. It may take 300 ms.
static void OpenLongSong(benchmark::State& state) {
  std::vector<float> samples(size_t(44100) * 300 * 2);
  Tone(440, 300, 44100)->Read(0, samples);
  const std::string bytes = EncodeSound(samples, 2, 44100, SoundFormat::Mp3);
  std::string error;
  for (auto _ : state) benchmark::DoNotOptimize(DecodeSound(bytes, error));
}
BENCHMARK(OpenLongSong)->Unit(benchmark::kMillisecond);
