/*
 * Reads short sounds from text and renders them to stereo samples. Reader parses the text line by
 * line into effects, whose voices hold their tones. Play mixes every tone into one buffer through
 * Add, which takes the raw sound from the synth or, for sine and air, from Make. Then Play adds
 * the room, wraps or trims the end, and sets the loudness last, because that is measured on the
 * finished samples. AverageLevel stands apart and only measures a stretch.
 */
#include "kit/sound/effects.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "engine/data/text.h"
#include "kit/sound/mastering.h"

namespace sound {
namespace {

constexpr double kFadeOut = 0.05;     // seconds
constexpr double kTail = 2.5;         // seconds in which the longest instrument dies away
constexpr double kSilence = -50;      // decibels under the peak; below that nothing is heard
constexpr double kOwnRelease = 0.08;  // of sine and air
constexpr double kAirWidth = 0.35;    // of its band, as a share of the pitch

double Gain(double decibels) {
  return std::pow(10, decibels / 20);
}
double Frequency(double pitch) {
  return 440 * std::pow(2, (pitch - 69) / 12);
}

// Does all its work in the constructor, and `effects` holds the result. `place_` names the current
// line for the messages, so it is set before anything on that line is parsed.
class Reader {
 public:
  Reader(const std::string& file, std::string_view text) {
    for (const std::string& line : engine::Split(text, '\n')) {
      place_ = file + ":" + std::to_string(++number_) + ": ";
      // A remark needs a space before its "#", so that the sharp in "C#5" isn't cut off.
      std::istringstream words{line.substr(0, line.find(" #"))};
      std::string first;
      if (!(words >> first) || first[0] == '#') continue;
      // Only a space counts as indentation. The line can't be empty here, since a word was read
      // from it.
      if (line[0] != ' ') {
        effects.push_back({first});
      } else {
        if (effects.empty()) throw std::runtime_error(place_ + "a voice before any sound");
        effects.back().voices.push_back(StartVoice(first));
      }
      for (std::string word; words >> word;) {
        if (line[0] != ' ') SetEffect(effects.back(), word);
        else SetVoice(effects.back().voices.back(), word);
      }
    }
  }
  std::vector<Effect> effects;

 private:
  double Number(const std::string& text) {
    const auto number = engine::ParseNumber(text);
    if (!number) throw std::runtime_error(place_ + "\"" + text + "\" is no number");
    return *number;
  }
  double Pitch(const std::string& text) {
    static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G above C
    if (text.size() < 2 || text[0] < 'A' || text[0] > 'G')
      throw std::runtime_error(place_ + "\"" + text + "\" is no pitch");
    const bool isSharp = text[1] == '#', isFlat = text[1] == 'b';
    // Gives MIDI pitches: C4 is 0 + 12 * 5 = 60, and Bb3 is 11 - 1 + 12 * 4 = 58.
    return kSteps[text[0] - 'A'] + isSharp - isFlat +
           12 * (Number(text.substr(isSharp || isFlat ? 2 : 1)) + 1);
  }
  Voice StartVoice(const std::string& name) {
    Voice voice;
    voice.isAir = name == "air";
    voice.instrument = FindInstrument(name);
    // What is neither an instrument nor air can only be a sine; such a voice has no instrument and
    // `isAir` unset.
    if (!voice.instrument && !voice.isAir && name != "sine")
      throw std::runtime_error(place_ + "there is no voice \"" + name + "\"");
    return voice;
  }
  void SetEffect(Effect& effect, const std::string& word) {
    const size_t equals = word.find('=');
    const std::string name = word.substr(0, equals);
    // A word without "=" has the value 0.
    const double value = equals == word.npos ? 0 : Number(word.substr(equals + 1));
    if (name == "loud") effect.loud = value;
    else if (name == "room") effect.room = value;
    else if (name == "length") effect.length = value;
    else if (name == "loop") effect.length = value, effect.loops = true;
    else throw std::runtime_error(place_ + "a sound has no \"" + name + "\"");
  }
  void SetVoice(Voice& voice, const std::string& word) {
    const size_t equals = word.find('=');
    // Settings hold for the whole voice, also for notes written before them, because nothing is
    // played until the text is read.
    if (equals != word.npos) {
      const std::string name = word.substr(0, equals);
      const double value = Number(word.substr(equals + 1));
      if (name == "level") voice.level = value;
      else if (name == "velocity") voice.velocity = int(value);
      else if (name == "attack") voice.attack = value;
      else if (name == "release") voice.release = value;
      else if (name == "pan") voice.pan = value;
      else throw std::runtime_error(place_ + "a voice has no \"" + name + "\"");
      return;
    }
    const auto parts = engine::Split(word, ':');
    if (parts.size() != 3)
      throw std::runtime_error(place_ + "a note is START:PITCH:SECONDS, not \"" + word + "\"");
    const size_t glide = parts[1].find('>');
    Tone tone{Number(parts[0]), Number(parts[2])};
    tone.from = Pitch(parts[1].substr(0, glide));
    tone.to = glide == parts[1].npos ? tone.from : Pitch(parts[1].substr(glide + 1));
    // An instrument is played at one whole pitch, `from`, so a glide would be lost.
    if (tone.to != tone.from && voice.instrument)
      throw std::runtime_error(place_ + "only sine and air glide");
    voice.tones.push_back(tone);
  }

  std::string place_;
  int number_ = 0;
};

// A tone made here, without its envelope.
Stereo Make(const Voice& voice, const Tone& tone, size_t frames) {
  Stereo sound(frames);
  double phase = 0, low = 0, band = 0;
  // A fixed seed makes the noise the same on each call. It mustn't be 0, from which the shifts
  // below never get away.
  uint32_t noise = 2463534242;
  const double glide = tone.length * kRate;
  for (size_t i = 0; i < frames; ++i) {
    // Glides evenly in semitones, reaches `to` at the end of the tone's length and stays there
    // during the release.
    const double pitch = tone.from + (tone.to - tone.from) * std::min(1.0, double(i) / glide);
    const double turn = 2 * std::numbers::pi * Frequency(pitch) / kRate;
    double value;
    if (voice.isAir) {
      noise ^= noise << 13, noise ^= noise >> 17, noise ^= noise << 5;
      // A state-variable filter lets the band around the pitch through.
      const double white = double(int32_t(noise)) / 2147483648.0,
                   step = 2 * std::sin(std::min(turn, 1.0) / 2);
      low += step * band;
      band += step * (white - low - kAirWidth * band);
      // The filter raises the middle of its band by about 1 / kAirWidth; this takes it back.
      value = band * kAirWidth;
    } else {
      // The phase is summed up frame by frame, so a changing pitch bends the wave without a jump.
      phase += turn;
      value = std::sin(phase) + 0.12 * std::sin(2 * phase);
    }
    sound.left[i] = sound.right[i] = float(value * 0.5 * voice.velocity / 127);
  }
  return sound;
}

// Adds the tone to what is already in the mix, from its start to the end of its release.
void Add(const Voice& voice, const Tone& tone, Stereo& mix) {
  const double release = voice.release > 0  ? voice.release
                         : voice.instrument ? voice.instrument->release
                                            : kOwnRelease;
  const size_t held = size_t(tone.length * kRate), at = size_t(tone.start * kRate);
  // Cut to what is left of the mix. The inner min makes that 0 for a tone starting past the end,
  // where the unsigned difference would wrap around.
  const size_t frames = std::min(held + size_t(release * kRate), mix.size() - std::min(mix.size(), at));
  const Stereo sound =
      voice.instrument ? Synth::OfThisThread().Play(*voice.instrument, int(tone.from), voice.velocity, frames)
                       : Make(voice, tone, frames);
  // `fall` is a factor for each frame: multiplied over the whole release it comes to 0.001, or 60
  // decibels down.
  const double gain = Gain(voice.level), fall = std::pow(10, -3 / (release * kRate));
  double fade = 1;
  for (size_t i = 0; i < std::min(frames, sound.size()); ++i) {
    if (i >= held) fade *= fall;
    // The soundfont's tones have their own attack.
    const double rise = voice.instrument ? 1 : std::min(1.0, double(i) / (voice.attack * kRate));
    // Panning only turns the far side down: at 0.5 the left has half its level and the right all
    // of it.
    mix.left[at + i] += float(sound.left[i] * gain * fade * rise * std::min(1.0, 1 - voice.pan));
    mix.right[at + i] += float(sound.right[i] * gain * fade * rise * std::min(1.0, 1 + voice.pan));
  }
}

void Resize(Stereo& mix, size_t frames) {
  mix.left.resize(frames);
  mix.right.resize(frames);
}

}  // namespace

std::vector<Effect> ReadEffects(const std::string& file, std::string_view text) {
  return Reader(file, text).effects;
}

Stereo Play(const Effect& effect) {
  double end = 0;
  for (const Voice& voice : effect.voices)
    for (const Tone& tone : voice.tones) end = std::max(end, tone.start + tone.length);
  // The extra time holds releases and the room's echo; what isn't needed of it is cut off below.
  Stereo mix(size_t((std::max(end, effect.length) + kTail) * kRate));
  for (const Voice& voice : effect.voices)
    for (const Tone& tone : voice.tones) Add(voice, tone, mix);
  // Added before the end is wrapped, so that a loop carries its echo over to the beginning too.
  if (effect.room > 0) AddRoom(mix, float(effect.room));

  size_t frames = size_t(std::lround(effect.length * kRate));
  if (effect.loops) {
    for (size_t i = frames; i < mix.size(); ++i) {
      // In a loop of 2 seconds, what sounds at 2.3 is added at 0.3. Only places before `frames`
      // are written, so no sample read here has been changed by the wrapping.
      mix.left[i % frames] += mix.left[i];
      mix.right[i % frames] += mix.right[i];
    }
  }
  if (frames == 0) {
    // Without a set length, the sound ends at the last sample that isn't below this limit, and at
    // least one frame stays.
    const float silence = float(Gain(PeakOf(mix) + kSilence));
    frames = mix.size();
    while (frames > 1 && std::max(std::abs(mix.left[frames - 1]), std::abs(mix.right[frames - 1])) < silence)
      --frames;
  }
  Resize(mix, frames);
  // A loop isn't faded, as that would leave a dip at its seam. For the others the last sample
  // becomes 0, and the fade takes at most a third of the sound.
  if (!effect.loops) {
    const size_t fade = std::min(frames / 3, size_t(kFadeOut * kRate));
    for (size_t i = 0; i < fade; ++i) {
      mix.left[frames - 1 - i] *= float(i) / float(fade);
      mix.right[frames - 1 - i] *= float(i) / float(fade);
    }
  }
  // The smaller gain wins: if the loudness asks for 6 decibels more but the peak has room for only
  // 4, it is 4, and the sound stays quieter than `loud` says.
  const float gain = float(Gain(std::min(effect.loud - LoudestOf(mix), kHighestPeak - PeakOf(mix))));
  for (std::vector<float>* channel : {&mix.left, &mix.right})
    for (float& sample : *channel) sample *= gain;
  return mix;
}

double AverageLevel(const Stereo& mix, double from, double to) {
  const size_t first = std::min(mix.size(), size_t(from * kRate)),
               last = std::min(mix.size(), size_t(to * kRate));
  double sum = 0;
  for (size_t i = first; i < last; ++i)
    sum += double(mix.left[i]) * mix.left[i] + double(mix.right[i]) * mix.right[i];
  // The mean square over both channels: a steady 0.1 on each gives -20. An empty or silent stretch
  // gives minus infinity; the max only prevents a division by zero.
  return 10 * std::log10(sum / std::max(1.0, 2.0 * double(last - first)));
}

}  // namespace sound
