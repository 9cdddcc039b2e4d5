/*
 * Judges how the game sounds from a recording: its power in steps of a hundredth of a second, and
 * the list of sounds that began and ended in it. ReadRecording gets these from a file,
 * TakeRecording from memory, and both let Pair make the list from lines of text. Listen then runs
 * the checks of a Listener, which gather faults and passages. Loudness of music is taken from the
 * recording, that of effects from their clips.
 */
#include "kit/hearing/hearing.h"

#include <sndfile.h>

#include <algorithm>
#include <cstdarg>
#include <map>
#include <memory>
#include <optional>
#include <sstream>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/sound/recorder.h"
#include "kit/sound/mastering.h"

namespace hearing {
namespace {

using Kind = Heard::Kind;

// What must hold, in LUFS and seconds.
constexpr double kAskedFor = -16, kUnasked = -22, kAround = 3;
// Upper limits for effects: one over a song, one without a song, and several that overlap.
constexpr double kOverSong = -20, kAlone = -18, kTogether = -14;
// The longest gap that passes once music has begun, and the shortest fall in which music may end.
constexpr double kLongestSilence = 1.5, kShortestFall = 0.15;
constexpr double kSilence = -60;        // of a hundredth of a second
constexpr double kShortestPassage = 3;  // whose loudness says anything
constexpr double kStep = 0.01;

// The time must stay in front, since Listen reads it back to sort the faults. Text beyond the
// buffer is cut off.
std::string Say(double time, const char* format, ...) {
  char text[400];
  int length = std::snprintf(text, sizeof text, "%.2f s: ", time);
  va_list values;
  va_start(values, format);
  std::vsnprintf(text + length, sizeof text - size_t(length), format, values);
  va_end(values);
  return text;
}

// Each line's end belongs to the first beginning of that name that has none.
std::vector<Heard> Pair(const std::string& text, double length) {
  std::vector<Heard> sounds;
  for (const std::string& line : engine::Split(text, '\n')) {
    // A line such as "12.50 begins Song: a b volume 0.8 speed 1" is time, verb, name and values.
    // Searching for the volume from the end lets the name have blanks.
    const size_t verb = line.find(' '), name = line.find(' ', verb + 1), values = line.rfind(" volume ");
    if (line.starts_with('#') || values == line.npos) continue;
    Heard one;
    one.name = line.substr(name + 1, values - name - 1);
    // stod reads the number at the start of the line and stops at the blank.
    one.from = std::stod(line);
    // An end equal to the length marks a sound as still open, which the search below relies on.
    // Without a line for its end, a sound lasts to the end of the recording.
    one.to = length;
    std::istringstream rest(line.substr(values));
    std::string word;
    // Values may come in any order; one that isn't given keeps its default.
    while (rest >> word) {
      if (word == "volume") rest >> one.volume;
      if (word == "speed") rest >> one.speed;
      if (word == "at") rest >> one.place;
      if (word == "fell") rest >> one.fell;
    }
    one.lastVolume = one.volume;
    if (line.substr(verb + 1, name - verb - 1) == "begins") {
      sounds.push_back(one);
      continue;
    }
    const auto open = std::ranges::find_if(
        sounds, [&](const Heard& other) { return other.name == one.name && other.to == length; });
    // An end without a beginning is left out.
    if (open == sounds.end()) continue;
    open->to = one.from;
    open->fell = one.fell;
    open->lastVolume = one.volume;
  }
  return sounds;
}

// Keeps a reference to the recording, which must outlive it. It is good for one call of Listen,
// which moves the findings out.
class Listener {
 public:
  Listener(const Recording& recording, const std::string& content) : in_(recording), content_(content) {}
  Findings Listen() {
    HearPassages();
    HearSilences();
    HearEnds();
    HearFirstNotes();
    HearEffects();
    const auto time = [](const std::string& fault) { return std::stod(fault); };
    // Sorts by the number each fault begins with. Faults of the same time keep the order of the
    // checks.
    std::ranges::stable_sort(out_.faults, {}, time);
    return std::move(out_);
  }

 private:
  static bool IsMusic(const Heard& one) { return one.kind() != Kind::Effect; }
  // Both ends are held within the recording, so a time beyond it gives a shorter or empty span. 1
  // s to 3 s are the steps from 100 up to, but without, 300.
  std::span<const double> PowerOf(double from, double to) const {
    const size_t first = std::min(size_t(from / kStep), in_.power.size());
    const size_t last = std::clamp(size_t(to / kStep), first, in_.power.size());
    return std::span(in_.power).subspan(first, last - first);
  }
  // The clip, or none where it isn't one of the game's.
  const sound::Stereo* Clip(const std::string& path) {
    // A missing file leaves an empty entry, so it is looked for once. Entries of a map don't move,
    // so pointers given out stay valid when more clips come in.
    const auto [known, isNew] = clips_.try_emplace(path);
    const std::string file = content_ + "/" + path + ".ogg";
    if (isNew && engine::FileExists(file)) known->second = sound::DecodeOgg(*engine::ReadFile(file));
    return known->second ? &*known->second : nullptr;
  }

  // Music lasts until other music takes its place.
  void HearPassages() {
    for (size_t i = 0; i < in_.sounds.size(); ++i) {
      const Heard& one = in_.sounds[i];
      if (!IsMusic(one)) continue;
      // If a menu's music lasts to 12 s and a song begins at 10 s, the menu's passage ends at 10
      // s, or the song would count towards its loudness.
      double end = one.to;
      for (size_t next = i + 1; next < in_.sounds.size(); ++next) {
        if (IsMusic(in_.sounds[next])) end = std::min(end, in_.sounds[next].from);
      }
      const double loudness = sound::LoudnessOf(PowerOf(one.from, end));
      out_.passages.push_back({one.from, end, one.name, loudness});
      // A short passage is still listed, but not judged.
      if (end - one.from < kShortestPassage) continue;
      // The volumes at the beginning and the end each choose a target, and the range spans both.
      // Music that goes from 1 to 0.3 may lie between -22 - 3 = -25 and -16 + 3 = -13 LUFS.
      const double first = one.volume > 0.75 ? kAskedFor : kUnasked,
                   last = one.lastVolume > 0.75 ? kAskedFor : kUnasked;
      const double least = std::min(first, last) - kAround, most = std::max(first, last) + kAround;
      if (loudness < least || loudness > most)
        out_.faults.push_back(Say(one.from, "%s sounds at %.1f LUFS, not between %.0f and %.0f",
                                  one.name.c_str(), loudness, least, most));
    }
  }

  void HearSilences() {
    // Quiet before the first music is no fault, and without music there is nothing to check.
    const auto first = std::ranges::find_if(in_.sounds, IsMusic);
    if (first == in_.sounds.end()) return;
    size_t since = size_t(first->from / kStep);
    // Goes one step past the last, so that a silence reaching the end of the recording is closed
    // and measured as well.
    for (size_t i = since; i <= in_.power.size(); ++i) {
      if (i < in_.power.size() && sound::LoudnessOf(in_.power[i]) < kSilence) continue;
      // `since` is the step behind the last loud one. With loud steps 100 and 300 and quiet
      // between them, the silence is 300 - 101 = 199 steps, or 1.99 s, which is too long.
      const double from = double(since) * kStep, length = double(i - since) * kStep;
      if (length > kLongestSilence)
        out_.faults.push_back(Say(from, "silence for %.1f s%s", length, After(from).c_str()));
      since = i + 1;
    }
  }
  // Names the sound that ended last before the silence. The 0.1 s lets in one whose listed end
  // comes slightly after the quiet begins.
  std::string After(double time) const {
    const Heard* last = nullptr;
    for (const Heard& one : in_.sounds)
      if (one.to <= time + 0.1 && (!last || one.to > last->to)) last = &one;
    return last ? ", after " + last->name : "";
  }

  void HearEnds() {
    for (const Heard& one : in_.sounds) {
      // Songs and effects are left out: they may stop without a fall.
      const bool mayFall =
          one.kind() == Kind::Menu || one.kind() == Kind::Preview || one.kind() == Kind::Loop;
      // A negative `fell` is passed over; 0.05 is reported as 50 ms.
      if (mayFall && one.fell >= 0 && one.fell < kShortestFall)
        out_.faults.push_back(Say(one.to, "%s ends within %.0f ms", one.name.c_str(), one.fell * 1000));
    }
  }

  // "Song: 12_ode-to-joy.ogg.bytes", "FirstLesson: First touch"
  static std::string FileOf(const std::string& name) {
    // The two names above become "songs/ode-to-joy" and "songs/first-touch"; Clip adds the folder
    // and the ending.
    std::string file = engine::ToLower(name.substr(name.find(": ") + 2));
    file = file.substr(0, file.find(".ogg"));
    if (const size_t version = file.find('_'); version != file.npos) file = file.substr(version + 1);
    std::ranges::replace(file, ' ', '-');
    return "songs/" + file;
  }
  void HearFirstNotes() {
    constexpr double kFadesIn = 0.005, kListened = 0.1;
    for (const Heard& one : in_.sounds) {
      if (one.kind() != Kind::Song) continue;
      const sound::Stereo* const file = Clip(FileOf(one.name));
      if (!file) continue;
      // The note begins at the first sample of the left channel that reaches 0.002; what lies
      // before it counts as silence.
      size_t attack = 0;
      while (attack < file->size() && std::abs(file->left[attack]) < 0.002f) ++attack;
      const double first = double(attack) / sound::kRate;
      if (one.place > first + 0.2) continue;  // it goes on after a continue
      // `place` is where in the file the sound started. With the note at 0.050 s, a start at 0.020
      // s is early enough, one at 0.046 s leaves less than 5 ms before the note and is a fault,
      // and one at 0.300 s was passed over above.
      if (one.place > first - kFadesIn) {
        out_.faults.push_back(
            Say(one.from, "the first note of %s is cut into: it begins at %.3f s, the sound at %.3f s",
                one.name.c_str(), first, one.place));
        continue;
      }
      // Samples are compared one by one, which needs the same speed and rate on both sides.
      if (one.speed != 1 || in_.rate != sound::kRate) continue;
      // Another sound before the end of the compared tenth of a second would be mixed into it and
      // spoil the comparison.
      const bool isAlone = std::ranges::none_of(in_.sounds, [&](const Heard& other) {
        return &other != &one && other.from < one.from + first + kListened && other.to > one.from;
      });
      if (!isAlone) continue;
      std::vector<float> heard(2 * size_t(kListened * in_.rate));
      // Started at 10 s from place 0.02, a note at 0.05 in the file is heard at 10.03 s.
      in_.read(std::llround((one.from + first - one.place) * in_.rate), heard);
      double common = 0, own = 0;
      // The quotient of the two sums is the factor by which the file fits the recording best: 1
      // where they are alike, 0.5 where it is heard at half the strength. Samples that don't match
      // in time pull it down as well.
      for (size_t i = 0; i < heard.size() / 2 && attack + i < file->size(); ++i) {
        common += heard[2 * i] * file->left[attack + i];
        own += file->left[attack + i] * file->left[attack + i];
      }
      if (std::abs(common / own - 1) > 0.15)
        out_.faults.push_back(Say(one.from, "the first note of %s isn't as in its file: %.2f of it",
                                  one.name.c_str(), common / own));
    }
  }

  // Judges effects one by one, and also in groups that overlap. It relies on the sounds being in
  // the order in which they begin.
  void HearEffects() {
    std::vector<const Heard*> together;
    double end = 0;
    for (const Heard& one : in_.sounds) {
      if (one.kind() != Kind::Effect) continue;
      // A group ends when the next effect begins no earlier than the latest end so far. Effects at
      // 0 to 2, 1 to 3 and 2.5 to 4 s are one group, though the first and the third don't meet.
      if (!together.empty() && one.from >= end) HearTogether(together), together.clear();
      end = together.empty() ? one.to : std::max(end, one.to);
      together.push_back(&one);
      const bool isMoodTap = one.name.find("moodTap") != one.name.npos;  // as loud as the song has it
      const bool isOverSong = std::ranges::any_of(in_.sounds, [&one](const Heard& song) {
        return song.kind() == Kind::Song && song.from < one.from && song.to > one.from + 0.1;
      });
      const double loudness = LoudnessOf({&one}), most = isOverSong ? kOverSong : kAlone;
      if (!isMoodTap && loudness > most)
        out_.faults.push_back(Say(one.from, "%s sounds at %.1f LUFS%s, above %.0f", one.name.c_str(),
                                  loudness, isOverSong ? " over a song" : "", most));
    }
    // No further effect closes the last group, so it is heard here.
    HearTogether(together);
  }
  void HearTogether(const std::vector<const Heard*>& sounds) {
    // A single effect has had its own check already.
    if (sounds.size() < 2) return;
    const double loudness = LoudnessOf(sounds);
    if (loudness > kTogether)
      out_.faults.push_back(Say(sounds[0]->from,
                                "%zu effects from %s on sound at %.1f LUFS together, above %.0f",
                                sounds.size(), sounds[0]->name.c_str(), loudness, kTogether));
  }
  // Without the music around them: from their clips.
  double LoudnessOf(const std::vector<const Heard*>& sounds) {
    // The first sound must be the earliest, or `at` below would come from a negative time.
    const double from = sounds[0]->from;
    double to = from;
    for (const Heard* one : sounds) to = std::max(to, one->to);
    // The one frame more keeps the mix from being empty and `at` within it when times are rounded
    // down.
    sound::Stereo mix(size_t((to - from) * sound::kRate) + 1);
    for (const Heard* one : sounds) {
      const sound::Stereo* const clip = Clip(one->name);
      // A sound without a clip adds nothing to the mix.
      if (!clip) continue;
      const size_t at = size_t((one->from - from) * sound::kRate);
      const size_t frames = std::min(size_t((one->to - one->from) * sound::kRate), mix.size() - at);
      for (size_t i = 0; i < frames; ++i) {
        // Steps through the clip at the sound's speed, without blending neighbouring samples. At
        // speed 2 from place 0.5, one second of the mix reaches 2.5 s in the clip.
        const size_t place = size_t((one->place + double(i) / sound::kRate * one->speed) * sound::kRate);
        if (place >= clip->size()) break;
        mix.left[at + i] += clip->left[place] * one->volume;
        mix.right[at + i] += clip->right[place] * one->volume;
      }
    }
    return sound::LoudestOf(mix);
  }

  const Recording& in_;
  const std::string content_;
  std::map<std::string, std::optional<sound::Stereo>> clips_;
  Findings out_;
};

}  // namespace

// The two full names under "sounds/" are music, so they must be tested before the prefix that
// makes the rest effects. A name that fits nothing here counts as a song.
Kind Heard::kind() const {
  if (name == "sounds/actionPhaseBackgroundIdle") return Kind::Loop;
  if (name == "sounds/_idleBGM" || name.starts_with("Music: ")) return Kind::Menu;
  if (name.starts_with("Preview: ")) return Kind::Preview;
  return name.starts_with("sounds/") ? Kind::Effect : Kind::Song;
}

Recording ReadRecording(const std::string& wav) {
  SF_INFO info{};
  // shared_ptr calls its deleter for a null pointer too, hence the check.
  const std::shared_ptr<SNDFILE> file(sf_open(wav.c_str(), SFM_READ, &info), [](SNDFILE* open) {
    if (open) sf_close(open);
  });
  // The list of sounds lies beside the recording: take.wav goes with take.txt.
  const auto text = engine::ReadFile(wav.substr(0, wav.rfind('.')) + ".txt");
  if (!file || info.channels != 2 || !text) throw std::runtime_error(wav + " is no recording of the game");
  Recording recording;
  recording.rate = info.samplerate;
  recording.frames = info.frames;
  sound::EarPower power;
  // Room for 48000 frames of two channels; reading in parts keeps long recordings out of memory.
  std::vector<float> part(2 * 48000);
  while (const sf_count_t frames = sf_readf_float(file.get(), part.data(), sf_count_t(part.size() / 2)))
    power.Add(part.data(), part.data() + 1, size_t(frames), 2);
  recording.power = power.steps();
  recording.sounds = Pair(*text, double(info.frames) / info.samplerate);
  // The copy of `file` in the function keeps it open after this method returns. Copies of the
  // function share one reading position.
  recording.read = [file](int64_t first, std::span<float> stereo) {
    sf_seek(file.get(), first, SEEK_SET);
    sf_readf_float(file.get(), stereo.data(), sf_count_t(stereo.size() / 2));
  };
  return recording;
}

// The rate stays at the default of Recording, so the samples must have that rate.
Recording TakeRecording(std::vector<float> stereo, std::span<const engine::SoundMark> marks) {
  Recording recording;
  recording.frames = int64_t(stereo.size() / 2);
  sound::EarPower power;
  power.Add(stereo.data(), stereo.data() + 1, stereo.size() / 2, 2);
  recording.power = power.steps();
  // The marks are written as lines and read back by Pair, so that both kinds of recording get
  // their sounds in the same way.
  std::string text;
  for (const engine::SoundMark& mark : marks)
    text += engine::SoundRecorder::Line(double(mark.frame) / recording.rate, mark) + "\n";
  recording.sounds = Pair(text, double(recording.frames) / recording.rate);
  // Takes the samples over, so this must come after the last use of `stereo`.
  recording.read = [samples = std::move(stereo)](int64_t first, std::span<float> out) {
    for (size_t i = 0; i < out.size(); ++i) {
      const int64_t at = 2 * first + int64_t(i);
      // Frames before the start or past the end are silent. Frame 5 is samples 10 and 11.
      out[i] = at >= 0 && at < int64_t(samples.size()) ? samples[size_t(at)] : 0;
    }
  };
  return recording;
}

Findings Listen(const Recording& recording, const std::string& content) {
  return Listener(recording, content).Listen();
}

}  // namespace hearing
