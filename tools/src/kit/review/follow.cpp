/*
 * Measures how well the tiles that `NoteGenerator2` makes from a song's sound alone land on the
 * song's written notes. The sound is rendered and decoded once, then resampled for each way of
 * playing it. The times of the resulting tiles are mapped back through `Way::PlaceAt`, so
 * everything is judged in the song's own seconds, with the song's own chart as the yardstick. The
 * same generator can also be made audible, as clicks laid over the sound.
 */
#include "kit/review/follow.h"

#include <cmath>
#include <numbers>

#include "charts/made/note_generator2.h"
#include "engine/sound/sound_data.h"
#include "gameplay/loading/level_loader2.h"
#include "kit/songs/maker.h"
#include "kit/sound_file.h"

namespace songs {
namespace {

constexpr double kBeside = 0.05;  // seconds by which a tile may miss its note

constexpr Way kWays[] = {{"1"}, {"1.004", 1.004}, {"0.93", 0.93}, {"1.07", 1.07}, {"swaying", 1, 0.06}};

std::shared_ptr<const engine::SoundData> Decode(const std::string& bytes) {
  std::string error;
  const auto sound = engine::DecodeSound(bytes, error);
  if (!sound) throw std::runtime_error(error);
  return sound;
}

// Asks `PlaceAt` for each new frame where it lies in the original and reads the sound there, with
// a cubic curve through four neighbouring frames. Pitch therefore shifts together with the tempo.
engine::SoundData PlayedSo(const engine::SoundData& sound, const Way& way) {
  const int channels = sound.channels();
  std::vector<float> all(size_t(sound.frames()) * size_t(channels)), played;
  sound.Read(0, all);
  played.reserve(size_t(double(all.size()) / way.speed * 1.1));
  for (size_t frame = 0;; ++frame) {
    const double place = way.PlaceAt(double(frame) / sound.frequency()) * sound.frequency();
    const auto at = int64_t(place);
    // The curve reads two frames ahead, so the sound ends before that would pass the last one. At
    // the very start `value` repeats frame 0 for the missing one before it.
    if (at + 2 >= sound.frames()) break;
    const float t = float(place - double(at));
    for (int c = 0; c < channels; ++c) {
      const auto value = [&](int64_t i) { return all[size_t(std::max<int64_t>(i, 0) * channels + c)]; };
      const float a = value(at - 1), b = value(at), next = value(at + 1), d = value(at + 2);
      played.push_back(
          b + 0.5f * t * (next - a + t * (2 * a - 5 * b + 4 * next - d + t * (3 * (b - next) + d - a))));
    }
  }
  return {channels, sound.frequency(), std::move(played)};
}

struct PlacedTile {
  double at;
  bool isHeld;
};

// `tiles` must be in order of time, because rests are measured from one to the next, and `notes`
// must be sorted for the binary searches.
Followed Judge(const std::string& how, const std::vector<PlacedTile>& tiles, const std::vector<double>& notes,
               double length) {
  Followed judged{.how = how};
  double before = 0, late = 0;
  int close = 0, held = 0;
  const auto rest = [&](double until) {
    if (until - before > judged.longestRest) judged.longestRest = until - before, judged.restAt = before;
    before = until;
  };
  for (const PlacedTile& tile : tiles) {
    const auto after = std::lower_bound(notes.begin(), notes.end(), tile.at - kBeside);
    if (after != notes.end() && *after <= tile.at + kBeside) {
      // Looks for the nearest note on either side. A tile at 10.02 with notes at 10.00 and 10.05
      // picks 10.00, being 0.02 away and not 0.03, and adds 0.02 to `late`. An early tile adds a
      // negative amount.
      const auto next = std::upper_bound(after, notes.end(), tile.at);
      const bool isBefore = next == notes.end() || (next != after && tile.at - next[-1] < *next - tile.at);
      const double nearest = isBefore ? next[-1] : *next;
      late += tile.at - nearest;
      ++close;
    }
    held += tile.isHeld;
    rest(tile.at);
  }
  // The silence after the last tile counts as a rest, just as the one before the first does.
  rest(length);
  // At least 1, so that a song without tiles yields shares of 0 and no division by zero.
  const double count = std::max<double>(1, double(tiles.size()));
  judged.onNotes = close / count;
  judged.late = close ? late / close : 0;
  judged.held = held / count;
  judged.perSecond = double(tiles.size()) / length;
  return judged;
}

std::vector<double> NotesOf(const Song& song) {
  std::vector<double> notes;
  for (const Note& note : song.notes) notes.push_back(song.PlaceOf(note.on));
  std::sort(notes.begin(), notes.end());
  return notes;
}

}  // namespace

double Way::PlaceAt(double seconds) const {
  constexpr double kRound = 20 / (2 * std::numbers::pi);  // seconds of one sway
  // The integral of speed * (1 + sway * sin(seconds / kRound)). With a sway of 0.06 the speed
  // swings between 0.94 and 1.06 every 20 seconds, and time never runs backwards as long as the
  // sway stays below 1.
  return speed * (seconds + sway * kRound * (1 - std::cos(seconds / kRound)));
}

Followed FollowPlayed(const Song& song, const engine::SoundData& sound, const Way& way) {
  const auto made = NoteGenerator2::Listen("", PlayedSo(sound, way));
  std::vector<PlacedTile> tiles;
  for (const auto& note : made.notes)
    tiles.push_back({way.PlaceAt(note.timeAppear), AudioNoteGenerator::IsHeld(note)});
  Followed judged = Judge(way.name, tiles, NotesOf(song), sound.Length());
  judged.tempo = made.bpm;
  return judged;
}

std::vector<Followed> Follow(const Song& song) {
  const auto decoded = Decode(MakeSound(song));
  const engine::SoundData& sound = *decoded;
  std::vector<PlacedTile> own;
  for (const Tile& tile : song.tiles) own.push_back({song.PlaceOf(tile.on), tile.kind != TileKind::Tap});
  std::vector<Followed> all{Judge("its own chart", own, NotesOf(song), sound.Length())};
  all[0].tempo = int(song.beginDistanceBySecond / LevelLoader2::TilePerBPM);
  for (const Way& way : kWays) all.push_back(FollowPlayed(song, sound, way));
  return all;
}

std::string MakeFollowedSound(const Song& song) {
  const auto decoded = Decode(MakeSound(song));
  const engine::SoundData& sound = *decoded;
  std::vector<float> samples(size_t(sound.frames()) * size_t(sound.channels()));
  sound.Read(0, samples);
  for (const auto& note : NoteGenerator2::Listen("", sound).notes) {
    // Counted in whole frames first and then times the channels, so that a click starts on a
    // frame's first channel.
    const auto begin = size_t(note.timeAppear * float(sound.frequency())) * size_t(sound.channels());
    // The click is a square wave that flips every 40 samples and fades by exp(-i / 200), to under
    // 1% after 960 samples. Channels are interleaved, so these counts span all channels together.
    for (size_t i = begin; i < std::min(samples.size(), begin + 960); ++i)
      samples[i] += 0.8f * std::exp(-float(i - begin) / 200) * ((i - begin) / 40 % 2 ? -1.0f : 1.0f);
  }
  return EncodeSound(samples, sound.channels(), sound.frequency(), SoundFormat::Ogg);
}

}  // namespace songs
