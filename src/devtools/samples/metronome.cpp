/*
 * Makes clicks by writing a decaying sine into a looping clip of silence. Write runs on the audio
 * thread as the source's filter and counts the ticks; OnFrame catches up with that count and tells
 * the log and onTick. Nothing sounds until OnFirstFrame has set `running` and GetMetrics has
 * handed over a sample rate. What passes between the threads during play goes through atomics.
 */
#include "devtools/samples/metronome.h"

#include "base/logging/log_v2.h"
#include "devtools/samples/sample_desk.h"
#include "engine/data/describe.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"
#include "engine/ui/layout.h"

DESCRIBE(ExampleClass) {
  field("bpm", &ExampleClass::bpm);
  field("gain", &ExampleClass::gain);
  field("signatureHi", &ExampleClass::signatureHi);
  field("signatureLo", &ExampleClass::signatureLo);
}

// A second of silence, for ever.
void ExampleClass::OnCreated() {
  source = object().GetOrAdd<AudioSource>();
  source->SetClip(&MakeClip("metronome", mixer().rate(), 1, mixer().rate()));
  source->SetLoop(true);
  source->SetFilter([this](std::span<float> samples, int channels) { Write(samples, channels); });
}

void ExampleClass::OnFirstFrame() {
  // Full, so the first tick wraps to 1 and is loud: with 4 beats, 5 > 4. It must be set before
  // `running`, which lets the audio thread at it.
  accent = signatureHi;
  running = true;
}

void ExampleClass::GetMetrics() {
  metrics_ = mixer().rate();
}

void ExampleClass::Write(std::span<float> samples, int channels) {
  if (!running) return;
  // Taking the rate leaves 0, which means nothing new. Each new rate makes the next click fall due
  // at once.
  if (const double rate = metrics_.exchange(0)) {
    sampleRate = rate;
    nextTick = position_;
  }
  if (sampleRate == 0) return;
  // At 48000 Hz, 140 bpm and 4/4 this is about 20571.4 frames; with eighths, half of it. The
  // fraction is kept in nextTick, so the beat doesn't drift.
  const double samplesPerTick = sampleRate * 60 / bpm * 4 / signatureLo;
  // The channels lie interleaved, so samples.size() must be a multiple of `channels`. position_
  // counts frames, not single values.
  for (size_t frame = 0; frame < samples.size(); frame += size_t(channels), ++position_) {
    for (int channel = 0; channel < channels; ++channel)
      samples[frame + size_t(channel)] += gain * amp * std::sin(phase);
    while (nextTick <= position_) {
      nextTick += samplesPerTick;
      amp = 1;
      if (++accent > signatureHi) accent = 1, amp = 2;
      ++ticks_;
    }
    // The step shrinks with amp, so the pitch falls as the click fades, and a loud one starts
    // higher. amp halves about every 100 frames.
    phase += amp * 0.3f;
    amp *= 0.993f;
  }
}

// The audio thread only counts: a line in the log could hold it up.
void ExampleClass::OnFrame() {
  // Several ticks may have passed since the last frame; each is told in turn.
  for (const int ticks = ticks_; told_ < ticks; ++told_) {
    // Runs in step with `accent`: with 4 beats, ticks 0 to 3 are beats 1 to 4, and tick 4 is 1
    // again.
    const int beat = told_ % signatureHi + 1;
    LogV2::Log("Tick: " + std::to_string(beat) + "/" + std::to_string(signatureHi));
    onTick(beat);
  }
}

void LayMetronome(SampleDesk& desk) {
  ExampleClass& metronome = desk.Add<ExampleClass>();
  SceneObject& row = desk.Show(120);
  LineLayout& line = row.Add<LineLayout>();
  line.vertical = false, line.spacing = 24, line.alignment = {0.5f, 0.5f};
  std::vector<Ref<Image>> lamps;
  // The number of lamps is fixed here; a later change of signatureHi adds none.
  for (int beat = 0; beat < metronome.signatureHi; ++beat) {
    SceneObject& lamp = desk.Put("Lamp", row);
    if (beat == 0) RectOf(lamp).SetSize({96, 96});
    lamps.emplace_back(lamp.Get<Image>());
  }
  metronome.onTick.Add(&metronome, [lamps](int beat) {
    for (size_t i = 0; i < lamps.size(); ++i)
      lamps[i]->colour = *ParseColour(int(i) + 1 == beat ? "aqua" : "mist");
  });
  metronome.GetMetrics();
  desk.Press("Play", [&] { metronome.Play(); });
  desk.Press("Pause", [&] { metronome.Pause(); });
}
