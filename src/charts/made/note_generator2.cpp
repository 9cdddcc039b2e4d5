/*
 * Turns a sound into raw notes, with its tempo, its length and an outline of its loudness.
 * IGetNoteData decodes a file and hands the sound to Listen, which checks the length, lets
 * AudioInfo find the peaks and makes one note of each. A failure comes back as text in `error`,
 * with no notes beside it.
 */
#include "charts/made/note_generator2.h"

#include "charts/made/audio_info.h"

namespace {

constexpr size_t kOutlineParts = 200;

std::vector<float> OutlineOf(std::span<const float> samples) {
  std::vector<float> outline(kOutlineParts);
  // The division rounds down: 1,000,150 samples make parts of 5,000, and the last 150 are left
  // out. As all parts are equally long, their plain sums can be compared.
  const size_t part = samples.size() / kOutlineParts;
  for (size_t i = 0; i < kOutlineParts; ++i) {
    double sum = 0;
    for (const float value : samples.subspan(i * part, part)) sum += std::abs(value);
    outline[i] = float(sum);
  }
  const float loudest = *std::ranges::max_element(outline);
  for (float& level : outline) level = loudest > 0 ? level / loudest : 0;
  return outline;
}

}  // namespace

NoteGenerator2::Heard NoteGenerator2::Listen(const std::string& path, const SoundData& sound,
                                             std::function<void(float)> told) {
  const auto fail = [&](std::string_view why) { return Heard{.error = std::string(why) + "\n" + path}; };
  // A sound that promised 30 seconds or more but yielded less counts as unreadable; only one that
  // promised less is called too short.
  if (sound.Length() < kShortest)
    return fail(sound.PromisedLength() < kShortest ? AudioNoteGenerator::kTooShort
                                                   : AudioNoteGenerator::kUnreadable);
  AudioInfo info(path, sound);
  if (info.ChannelsData().empty()) return fail(AudioNoteGenerator::kUnheard);
  info.told = std::move(told);
  const AudioInfo::Peaks peaks = info.GetPerfectPeakNote(info.Data, info.Channels, true, 0);
  if (peaks.empty()) return fail(AudioNoteGenerator::kUnheard);  // all is silent
  Heard heard{.bpm = info.TempoOf(peaks), .duration = info.Duration, .outline = OutlineOf(info.Data)};
  for (const auto& peak : peaks)
    heard.notes.push_back(
        {.duration = float(peak.GetDuration()), .timeAppear = float(peak.begin.timeAppear)});
  return heard;
}

NoteGenerator2::Heard NoteGenerator2::IGetNoteData(const std::string& path, const std::string& file,
                                                   std::function<void(float)> told) {
  std::string error;
  const auto sound = DecodeSoundFile(file, error);
  if (!sound) {
    LogWarning("The sound " + file + " can't be read: " + error);
    return {.error = std::string(error == SoundData::kTooLong ? AudioNoteGenerator::kTooLong
                                                              : AudioNoteGenerator::kUnreadable)};
  }
  return Listen(path, *sound, std::move(told));
}
