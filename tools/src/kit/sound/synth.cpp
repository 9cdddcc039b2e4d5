#include "kit/sound/synth.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <mutex>
#include <stdexcept>

namespace sound {
namespace {

constexpr const char* kSoundfont = "/usr/share/sounds/sf3/MuseScore_General_Full.sf3";
constexpr int kChannels = 64;                // more than there are instruments
constexpr int kBlock = 64;                   // frames that the synthesizer works out at once
constexpr size_t kLatestStart = kRate / 20;  // where a recorded tone has begun at last
constexpr size_t kFadeIn = 24;               // frames, so that a cut beginning doesn't click

// All synthesizers of the process share the samples they have read, without a lock of their own.
std::mutex& Samples() {
  static std::mutex samples;
  return samples;
}

fluid_synth_t* As(void* synth) {
  return static_cast<fluid_synth_t*>(synth);
}

// Recordings begin with some silence, each with its own: the tone counts from where it can be heard.
size_t AudibleFrom(const Stereo& tone) {
  size_t end = std::min(tone.size(), 2 * kLatestStart);
  auto strength = [&](size_t i) { return std::max(std::abs(tone.left[i]), std::abs(tone.right[i])); };
  float peak = 0;
  for (size_t i = 0; i < end; ++i) peak = std::max(peak, strength(i));
  size_t from = 0;
  while (from < std::min(end, kLatestStart) && strength(from) < 0.12f * peak) ++from;
  return from < kFadeIn ? 0 : from - kFadeIn;
}

}  // namespace

Synth& Synth::OfThisThread() {
  thread_local Synth synth;
  return synth;
}

Synth::Synth() {
  const std::lock_guard guard(Samples());
  for (int level : {FLUID_PANIC, FLUID_ERR, FLUID_WARN, FLUID_INFO, FLUID_DBG}) {
    fluid_set_log_function(level, nullptr, nullptr);
  }
  fluid_settings_t* settings = new_fluid_settings();
  settings_ = settings;
  fluid_settings_setnum(settings, "synth.sample-rate", kRate);
  fluid_settings_setnum(settings, "synth.gain", 1);
  fluid_settings_setint(settings, "synth.reverb.active", 0);
  fluid_settings_setint(settings, "synth.chorus.active", 0);
  fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
  fluid_settings_setint(settings, "synth.threadsafe-api", 0);
  fluid_settings_setint(settings, "synth.midi-channels", kChannels);
  synth_ = new_fluid_synth(settings);
  font_ = synth_ ? fluid_synth_sfload(As(synth_), kSoundfont, 0) : FLUID_FAILED;
  if (font_ == FLUID_FAILED) {
    throw std::runtime_error(std::string("the soundfont ") + kSoundfont +
                             " can't be loaded; the package musescore-general-soundfont has it");
  }
}

Synth::~Synth() {
  const std::lock_guard guard(Samples());
  delete_fluid_synth(As(synth_));
  delete_fluid_settings(static_cast<fluid_settings_t*>(settings_));
}

Stereo Synth::Play(const Instrument& instrument, int pitch, int velocity, size_t frames) {
  fluid_synth_t* synth = As(synth_);
  float rest[2 * kBlock];
  auto passBlock = [&] { fluid_synth_write_float(synth, kBlock, rest, 0, 2, rest, 1, 2); };
  int channel = int(std::find(channels_.begin(), channels_.end(), &instrument) - channels_.begin());
  if (channel == int(channels_.size())) {
    const std::lock_guard guard(Samples());
    fluid_synth_set_channel_type(synth, channel, instrument.drums ? CHANNEL_TYPE_DRUM : CHANNEL_TYPE_MELODIC);
    if (fluid_synth_program_select(synth, channel, font_, instrument.bank, instrument.program) != FLUID_OK) {
      throw std::runtime_error("the soundfont has no " + std::string(instrument.name));
    }
    channels_.push_back(&instrument);
  }
  // A voice keeps a trace of what it played before. Each note therefore comes after itself: the first two
  // aren't heard, and the third is the same whatever was played earlier. Only whole blocks are taken, so that
  // it starts with one, at frame 0.
  for (int i = 0; i < 2; ++i) {
    fluid_synth_noteon(synth, channel, pitch, velocity);
    passBlock();
    fluid_synth_all_sounds_off(synth, -1);
    passBlock();
  }
  fluid_synth_noteon(synth, channel, pitch, velocity);
  Stereo tone((frames + kLatestStart + kBlock - 1) / kBlock * kBlock);
  fluid_synth_write_float(synth, int(tone.size()), tone.left.data(), 0, 1, tone.right.data(), 0, 1);
  fluid_synth_all_sounds_off(synth, -1);
  passBlock();
  size_t from = AudibleFrom(tone);
  for (std::vector<float>* channel : {&tone.left, &tone.right}) {
    channel->erase(channel->begin(), channel->begin() + long(from));
    channel->resize(frames);
    if (from == 0) continue;
    for (size_t i = 0; i < std::min(kFadeIn, frames); ++i) (*channel)[i] *= float(i + 1) / float(kFadeIn);
  }
  return tone;
}

}  // namespace sound
