#pragma once

#include <atomic>

#include "engine/sound/source.h"
#include "game.h"

// A metronome: clicks that are written into what a source plays. Set its members before it starts.
class ExampleClass : public Component {
 public:
  double bpm = 140;
  float gain = 0.5f;
  int signatureHi = 4, signatureLo = 4;
  Ref<AudioSource> source;
  Event<int> onTick;  // which beat of the bar, 1 is the loud one

  void GetMetrics();  // it is silent until then
  void Play() { source->Play(); }
  void Pause() { source->Pause(); }

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Write(std::span<float> samples, int channels);

  std::atomic<bool> running = false;
  std::atomic<double> metrics_ = 0;  // a new rate, for the audio thread
  std::atomic<int> ticks_ = 0;       // of the audio thread
  int told_ = 0;

  // Of the audio thread alone.
  double sampleRate = 0, nextTick = 0, position_ = 0;  // in samples
  float amp = 0, phase = 0;
  int accent = 0;
};
