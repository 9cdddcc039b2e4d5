#include "kit/songs/mix.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <tuple>

#include "charts/midi/midi_file.h"
#include "kit/songs/maker.h"
#include "kit/sound/mastering.h"

namespace songs {
namespace {

using sound::kRate;
using sound::Stereo;

constexpr double kMixedAhead = 7;     // decibels by which the melody stands above the rest of its section
constexpr double kLargestStep = 1.8;  // decibels from one section to the next
constexpr double kLongestTone = 8;    // seconds
constexpr double kDrumTone = 1.5;     // seconds
constexpr double kLeastTouch = 0.92;  // share of its length that a note sounds, unless it is played short
constexpr int kVelocityStep = 8;      // velocities in between are the nearest step, a little louder or softer
constexpr float kWet = 0.16f;
constexpr float kQuality = 0.35f;

size_t FrameOf(const Song& song, uint32_t tick) {
  return size_t(std::lround(double(song.PlaceOf(tick)) * kRate));
}
bool LastsToTheEnd(const Song& song, const Note& note) {
  return note.on + (note.off - note.on) / kLeastTouch >= song.end;
}
float Gain(double decibels) {
  return float(std::pow(10, decibels / 20));
}

struct Tone {
  const sound::Instrument* instrument;
  int part, pitch, velocity;
  auto operator<=>(const Tone&) const = default;
};

struct Stroke {
  size_t at, held;
  float gain;
  bool leads, charted;
};

// Milliseconds until a tone comes within 10 decibels of the strength that it has in its first tenth of a
// second.
double AttackOf(const Stereo& tone) {
  auto strength = [&](size_t i) { return std::max(std::abs(tone.left[i]), std::abs(tone.right[i])); };
  size_t end = std::min<size_t>(tone.size(), kRate / 10), at = 0;
  float peak = 0;
  for (size_t i = 0; i < end; ++i) peak = std::max(peak, strength(i));
  while (at < end && strength(at) < 0.316f * peak) ++at;
  return at * 1000.0 / kRate;
}

void Add(const Stereo& tone, const Stroke& stroke, const Tone& which, float pan, Stereo& to) {
  size_t release = size_t(which.instrument->release * kRate);
  size_t length = std::min({tone.size(), which.instrument->drums ? tone.size() : stroke.held + release,
                            to.size() - std::min(to.size(), stroke.at)});
  float left = stroke.gain * std::min(1.0f, 1 - pan), right = stroke.gain * std::min(1.0f, 1 + pan);
  // Let go, a tone falls by 60 decibels in its release.
  float fade = 1, fall = std::pow(10.0f, -3.0f / float(release));
  for (size_t i = 0; i < length; ++i) {
    if (i >= stroke.held && !which.instrument->drums) fade *= fall;
    to.left[stroke.at + i] += tone.left[i] * left * fade;
    to.right[stroke.at + i] += tone.right[i] * right * fade;
  }
}

// Turns the level of each section; the change takes about a second.
void Ride(Stereo& sound, const std::vector<size_t>& starts, const std::vector<float>& gains) {
  float gain = gains[0];
  size_t section = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    while (section + 1 < starts.size() && i >= starts[section + 1]) ++section;
    gain += (gains[section] - gain) * (4.0f / kRate);
    sound.left[i] *= gain;
    sound.right[i] *= gain;
  }
}

// What a hand on the faders does: the rest makes way for the melody, and no section leaps out of the song.
void Balance(const Song& song, Mix& mix) {
  std::vector<size_t> starts;
  for (const Section& section : song.sections) starts.push_back(FrameOf(song, section.tick));
  auto end = [&](size_t i) { return i + 1 < starts.size() ? starts[i + 1] : mix.rest.size(); };
  std::vector<float> way, level;
  double before = 0;
  for (size_t i = 0; i < starts.size(); ++i) {
    double melody = sound::LoudnessOf(mix.melody, starts[i], end(i));
    double rest = sound::LoudnessOf(mix.rest, starts[i], end(i));
    way.push_back(Gain(std::min(0.0, melody - rest - kMixedAhead)));
    rest = std::min(rest, melody - kMixedAhead);
    double both = 10 * std::log10(std::pow(10, melody / 10) + std::pow(10, rest / 10));
    double wanted = i == 0 ? both : std::min(both, before + kLargestStep);
    level.push_back(Gain(wanted - both));
    before = wanted;
  }
  Ride(mix.rest, starts, way);
  Ride(mix.rest, starts, level);
  Ride(mix.melody, starts, level);
}

}  // namespace

Mix Play(const Song& song) {
  Mix mix;
  size_t frames = size_t(song.Length() * kRate);
  mix.melody = mix.rest = Stereo(frames);

  std::set<uint32_t> charted;
  for (const Tile& tile : song.tiles) charted.insert(tile.on);
  // Each different tone is played once and laid wherever it occurs.
  std::map<Tone, std::vector<Stroke>> tones;
  std::map<std::pair<int, int>, Stroke*> sounding;
  std::vector<std::pair<size_t, size_t>> spans(song.notes.size());
  std::map<std::pair<int, int>, size_t> last;
  for (size_t i = 0; i < song.notes.size(); ++i) {
    const Note& note = song.notes[i];
    // What lasts to the song's end isn't damped, and sounds on until the file ends.
    spans[i] = {FrameOf(song, note.on), LastsToTheEnd(song, note) ? frames : FrameOf(song, note.off)};
    // A string struck again no longer sounds from the time before.
    auto [before, first] = last.try_emplace({note.part, note.pitch}, i);
    if (!first) {
      auto& span = spans[before->second];
      span.second = std::max(span.first + 1, std::min(span.second, spans[i].first));
      before->second = i;
    }
  }
  for (size_t i = 0; i < song.notes.size(); ++i) {
    const Note& note = song.notes[i];
    const Part& part = song.parts[size_t(note.part)];
    int velocity = std::clamp((note.velocity + kVelocityStep / 2) / kVelocityStep * kVelocityStep, 8, 127);
    double trim = 40 * std::log10(double(note.velocity) / velocity);
    for (const std::string& name : part.instruments) {
      const sound::Instrument* instrument = sound::FindInstrument(name);
      tones[{instrument, note.part, note.pitch, velocity}].push_back(
          {spans[i].first, spans[i].second - spans[i].first, Gain(part.level + instrument->level + trim),
           note.leads, note.leads && !note.doubles && charted.count(note.on) > 0});
    }
  }

  // Instruments of one part that sound together share their attack: the quickest is the one that is heard.
  std::map<std::tuple<int, int>, double> attacks;
  for (auto& [tone, strokes] : tones) {
    size_t longest = 0;
    for (const Stroke& stroke : strokes) longest = std::max(longest, stroke.held);
    longest += size_t(tone.instrument->release * kRate);
    longest =
        tone.instrument->drums ? size_t(kDrumTone * kRate) : std::min(longest, size_t(kLongestTone * kRate));
    Stereo sound = sound::Synth::OfThisThread().Play(*tone.instrument, tone.pitch, tone.velocity, longest);
    for (const Stroke& stroke : strokes) {
      Add(sound, stroke, tone, song.parts[size_t(tone.part)].pan, stroke.leads ? mix.melody : mix.rest);
    }
    if (std::any_of(strokes.begin(), strokes.end(), [](auto& s) { return s.charted; })) {
      double attack = AttackOf(sound);
      auto [known, first] = attacks.try_emplace({tone.part, tone.pitch}, attack);
      if (!first) known->second = std::min(known->second, attack);
    }
  }
  for (auto& [who, attack] : attacks) {
    if (attack > mix.slowestAttack) {
      mix.slowestAttack = attack;
      mix.slowestPart = song.parts[size_t(std::get<0>(who))].name;
    }
  }
  if (!song.sections.empty()) Balance(song, mix);
  return mix;
}

Stereo PlayClicks(const Song& song) {
  Stereo mix(size_t(song.Length() * kRate));
  MidiFile chart = *MidiFile::Read(MakeChart(song));
  for (const MidiTrack& track : chart.tracks) {
    bool played = track.name != "motif_main" && track.name != "relation";
    for (const MidiEvent& event : track.events) {
      if (!played || event.kind != MidiEvent::Kind::NoteOn || event.note < 12) continue;
      size_t at = FrameOf(song, event.tick);
      // The highest sample is the first, so that a click can be found to the frame.
      for (size_t i = 0; i < 96 && at + i < mix.size(); ++i) {
        float value = (i == 0 ? 0.9f : 0.3f) * std::exp(-float(i) / 24) * (i % 3 == 1 ? -1.0f : 1.0f);
        mix.left[at + i] += value;
        mix.right[at + i] += value;
      }
    }
  }
  return mix;
}

std::string MakeSound(const Mix& mix) {
  Stereo sum = mix.rest;
  for (size_t i = 0; i < sum.size(); ++i)
    sum.left[i] += mix.melody.left[i], sum.right[i] += mix.melody.right[i];
  sound::AddRoom(sum, kWet);
  sound::Level(sum, sound::kCommonLoudness);
  // The last tones fade out with the file.
  size_t fade = std::min(sum.size(), size_t(kRate));
  for (size_t i = 0; i < fade; ++i) {
    float gain = float(i) / float(fade);
    sum.left[sum.size() - 1 - i] *= gain;
    sum.right[sum.size() - 1 - i] *= gain;
  }
  return sound::EncodeOgg(sum, kQuality);
}

std::string MakeSound(const Song& song, bool clicks) {
  return clicks ? sound::EncodeOgg(PlayClicks(song), kQuality) : MakeSound(Play(song));
}

}  // namespace songs
