/*
 * Turns a song into the bytes of a MIDI file that the game reads as its chart. The first track
 * carries tempo, key and a JSON header; tiles and moods become notes in the tracks after it. The
 * old format puts all of these notes into one track and tells them apart by pitch, while the newer
 * ones use a pitch for each lane, velocities for special meanings and separate tracks for support,
 * motif and moods. Two further functions derive songs to be written in the same way: one in the
 * old format, one cut short.
 */
#include <algorithm>
#include <cmath>

#include "charts/chart_key.h"
#include "charts/midi/midi_file.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "kit/songs/maker.h"

namespace songs {
namespace {

// What the game reads from a note's velocity. 96 to 99 are the ways of a flick.
constexpr int kPlain = 80, kPair = 110, kSpecial = 127;
// The lane is added to these, so lanes 0 to 3 are notes 96 to 99 for the melody and 84 to 87 for
// support.
constexpr int kMelodyLane = 96, kSupportLane = 84;
// How far notes of a slide reach into each other, in ticks; from 6 on they are one.
constexpr uint32_t kOverlap = 8;

// Gathers notes in any order and sorts them only in `Named`, which also moves them out. Call that
// once, at the end, and ask `Empty` before it.
class Track {
 public:
  void Add(uint32_t on, uint32_t off, int note, int velocity) {
    events_.push_back(MidiEvent::On(on, note, velocity));
    // A note lasts at least one tick. Otherwise its end would be sorted before its own beginning.
    events_.push_back(MidiEvent::Off(std::max(off, on + 1), note));
  }
  bool Empty() const { return events_.empty(); }
  // A note ends before another of its pitch begins at the same tick.
  MidiTrack Named(std::string name) {
    std::stable_sort(events_.begin(), events_.end(),
                     [](auto& a, auto& b) { return std::pair(a.tick, a.kind) < std::pair(b.tick, b.kind); });
    return {std::move(name), std::move(events_)};
  }

 private:
  std::vector<MidiEvent> events_;
};
// `Named` sorts events of one tick by the value of their kind, so the order of this enum is what
// puts ends before beginnings.
static_assert(MidiEvent::Kind::NoteOff < MidiEvent::Kind::NoteOn);

std::string Header(const Song& song) {
  using engine::Json;
  return Json::Object({{"isCrypto", int(song.isProtected)},
                       {"gameSpeedIncrease", song.gameSpeedIncrease},
                       {"str_SongClip", song.SongClip()},
                       {"str_SongSpeed", song.SongSpeed()},
                       {"beginDistanceBySecond", song.beginDistanceBySecond},
                       {"addExtraDistance", song.addExtraDistance},
                       {"isChangePitch", song.isChangePitch},
                       {"noteTimeUnit", song.noteTimeUnit}})
      .Dump();
}

// Expects tones from 0 to 11 with the root first; a tone three semitones above the root makes the
// key minor.
MidiEvent KeyOf(const Chord& tonic) {
  const int root = tonic.tones[0];
  MidiEvent event;
  event.kind = MidiEvent::Kind::KeySignature;
  event.minor = std::ranges::find(tonic.tones, (root + 3) % 12) != tonic.tones.end();
  // Each fifth upwards is one sharp more; from seven on flats are fewer.
  const int fifths = (root + (event.minor ? 3 : 0)) * 7 % 12;
  // D major gives 2 * 7 % 12 = 2 sharps. F major gives 35 % 12 = 11, which becomes -1, one flat. A
  // minor counts as C, its relative major, and gives 0.
  event.sharps = fifths > 6 ? fifths - 12 : fifths;
  return event;
}

// A slide is a hold with further notes that overlap in a chain: each says to which lane the path leads from
// the moment of the note before.
void AddSlide(const Song& song, const Tile& tile, Track& track) {
  int velocity = tile.pair ? kPair : song.chart == ChartKind::Main2 ? kSpecial : kPlain;
  int others = song.chart == ChartKind::Main2 ? kSpecial : kPlain;
  track.Add(tile.on, tile.on + song.tileTicks + kOverlap, kMelodyLane + tile.lane, velocity);
  // With tiles of 480 ticks, a slide from tick 0 on lane 0 to lane 2 at 480 and lane 1 at 960
  // becomes note 96 from 0 to 488, 98 from 1 to 488 and 97 from 480 to 960. Starting one tick late
  // leaves the head as the only beginning on its tick.
  uint32_t from = tile.on + 1;
  for (size_t i = 0; i < tile.path.size(); ++i) {
    bool last = i == tile.path.size() - 1;
    track.Add(from, tile.path[i].tick + (last ? 0 : kOverlap), kMelodyLane + tile.path[i].lane, others);
    from = tile.path[i].tick;
  }
}

// A run is short notes of one lane. The first two touch, which marks it; the game then takes in all that
// follow on that lane.
void AddRun(const Song& song, const Tile& tile, Track& track) {
  int note = kMelodyLane + tile.lane;
  // Half a tile after the start, or the middle of the run if that comes sooner, so that even a
  // short run has room for two notes.
  uint32_t half = song.tileTicks / 2, second = std::min(tile.on + half, (tile.on + tile.off) / 2);
  std::vector<uint32_t> starts = {second};
  for (uint32_t inside : tile.inside) {
    // Drops moments before the second note or within 8 ticks after it. `inside` must be in
    // ascending order, as each note is cut off where the next begins.
    if (inside > second + 8) starts.push_back(inside);
  }
  track.Add(tile.on, second, note, tile.kind == TileKind::Big ? kSpecial : kPair);
  for (size_t i = 0; i < starts.size(); ++i) {
    uint32_t next = i + 1 < starts.size() ? starts[i + 1] : tile.off;
    uint32_t longest = song.tileTicks * 3 / 4;
    // The last one carries the tile to its end, in more steps than one if need be.
    if (i + 1 == starts.size() && tile.kind == TileKind::Run) {
      // With tiles of 480 ticks a step is 360, so a last stretch from 720 to 1680 becomes 720 to
      // 1080, 1080 to 1440 and 1440 to 1680. Tiles need at least 2 ticks, or the step would be 0
      // and the loop endless.
      for (uint32_t at = starts[i]; at < next; at += longest)
        track.Add(at, std::min(at + longest, next), note, kPlain);
    } else {
      track.Add(starts[i], std::min(starts[i] + half, next), note, kPlain);
    }
  }
}

void AddTile(const Song& song, const Tile& tile, Track& track) {
  if (tile.kind == TileKind::Slide) return AddSlide(song, tile, track);
  if (tile.kind == TileKind::Run || tile.kind == TileKind::Big) return AddRun(song, tile, track);
  // Only taps and holds get here, and being a pair counts before being a flick. `flick` holds the
  // velocity itself.
  int velocity = tile.pair ? kPair : tile.flick ? tile.flick : kPlain;
  track.Add(tile.on, tile.off, (tile.support ? kSupportLane : kMelodyLane) + tile.lane, velocity);
}

void AddOldTile(const Tile& tile, Track& track) {
  constexpr int kLowest = 24, kHighest = 96, kCovered = 99, kCompanion = 120;
  // Clamping keeps ordinary pitches away from 99 and 120, which carry a meaning, and from the
  // moods on notes 0 to 11 of the same track. Even the partner of the lowest pitch, 24 - 12 = 12,
  // stays above those.
  int note = tile.kind == TileKind::Companion ? kCompanion
             : tile.covered                   ? kCovered
                                              : std::clamp(tile.pitch, kLowest, kHighest);
  track.Add(tile.on, tile.off, note, kPlain);
  if (tile.pair) track.Add(tile.on, tile.off, tile.covered ? note + 2 : note - 12, kPlain);
}

}  // namespace

std::string MakeChart(const Song& song) {
  MidiFile file;
  file.ticksPerQuarter = uint16_t(song.ticksPerQuarter);
  file.tracks.push_back(
      {"", {MidiEvent::TempoAt(0, song.microsecondsPerQuarter), MidiEvent::TextAt(0, Header(song))}});
  if (!song.key.tones.empty()) file.tracks[0].events.push_back(KeyOf(song.key));
  Track melody, support, motif, relation;
  for (const Tile& tile : song.tiles) {
    if (song.chart == ChartKind::Old) {
      AddOldTile(tile, melody);
    } else {
      AddTile(song, tile, tile.support ? support : melody);
      // The motif repeats a tile that is already in its own track; it doesn't replace it.
      if (tile.motif) motif.Add(tile.on, tile.off, kMelodyLane + tile.lane, kPlain);
    }
  }
  for (const Mood& mood : song.moods) {
    if (song.chart == ChartKind::Old) {
      melody.Add(mood.tick, mood.tick + 10, mood.mood - 1, kPlain);  // notes 0 to 11 are moods 1 to 12
    } else {
      // `mood` is the index here, so it must lie between 0 and 4; mood 2 is written as velocity
      // 85.
      constexpr int kVelocities[] = {20, 57, 85, 110, 126};
      relation.Add(mood.tick, mood.tick + 10, 0, kVelocities[mood.mood]);
    }
  }
  const char* main = song.chart == ChartKind::Old    ? "piano"
                     : song.chart == ChartKind::Main ? "main"
                                                     : "main2";
  // The main track is written even when it is empty, the others only if they hold something.
  file.tracks.push_back(melody.Named(main));
  if (!support.Empty()) file.tracks.push_back(support.Named("support"));
  if (!motif.Empty()) file.tracks.push_back(motif.Named("motif_main"));
  if (!relation.Empty()) file.tracks.push_back(relation.Named("relation"));
  return file.Write();
}

// Works on the finished bytes. The `isCrypto` mark inside them comes from `song.isProtected`, so
// the caller has to keep the two in step.
std::string ProtectChart(std::string_view chart, std::string_view passPhrase, std::string_view salt) {
  return ChartKey(passPhrase, salt).Protect(chart);
}

int OldTicksPerQuarter(const Song& song) {
  double tile = kTileSeconds / song.beginDistanceBySecond, quarter = song.microsecondsPerQuarter / 1e6;
  // Chosen so that a tile on screen lasts about `kOldTileTicks`, rounded to a multiple of 24 and
  // never below it: 500 becomes 21 * 24 = 504, and 5 becomes 24. Such a quarter divides evenly
  // into halves, thirds, quarters, sixths and eighths.
  return std::max(24, int(std::lround(kOldTileTicks * quarter / tile / 24)) * 24);
}

Song InOldFormat(Song song) {
  if (song.chart == ChartKind::Old) return song;
  // Has to be taken before `ticksPerQuarter` is overwritten. From 480 to 504 ticks a quarter, tick
  // 960 moves to 1008.
  double scale = double(OldTicksPerQuarter(song)) / song.ticksPerQuarter;
  auto turn = [&](uint32_t& tick) { tick = uint32_t(std::lround(tick * scale)); };
  song.chart = ChartKind::Old;
  song.ticksPerQuarter = OldTicksPerQuarter(song);
  song.tileTicks = kOldTileTicks;
  song.noteTimeUnit = 0;
  for (Note& note : song.notes) turn(note.on), turn(note.off);
  for (Section& section : song.sections) turn(section.tick);
  for (Chord& chord : song.harmony) turn(chord.from), turn(chord.to);
  for (uint32_t& beat : song.strongBeats) turn(beat);
  // The old format writes mood - 1 as a note, so mood 0 is raised to 1.
  for (Mood& mood : song.moods) turn(mood.tick), mood.mood = std::max(mood.mood, 1);
  turn(song.end);
  std::erase_if(song.tiles, [](const Tile& tile) { return tile.support; });
  for (Tile& tile : song.tiles) {
    turn(tile.on), turn(tile.off);
    // Must come before the kind is changed, since afterwards runs and big tiles are holds like the
    // rest.
    tile.covered = tile.kind == TileKind::Run || tile.kind == TileKind::Big;
    if (tile.kind != TileKind::Tap) tile.kind = TileKind::Hold;
    tile.path.clear();
    tile.inside.clear();
  }
  return song;
}

// A tile must end by `seconds` to stay, a note only has to begin by then. Cut at 30, a tile from
// 29.5 to 30.5 goes while a note over the same time stays. Sections, harmony and strong beats are
// left whole.
Song CutAfter(Song song, double seconds) {
  auto late = [&](uint32_t tick) { return song.PlaceOf(tick) > seconds; };
  std::erase_if(song.tiles, [&](const Tile& tile) { return late(tile.off); });
  std::erase_if(song.notes, [&](const Note& note) { return late(note.on); });
  std::erase_if(song.moods, [&](const Mood& mood) { return late(mood.tick); });
  // The new end is where the last remaining tile ends, or 0 if none is left.
  song.end = 0;
  for (const Tile& tile : song.tiles) song.end = std::max(song.end, tile.off);
  return song;
}

}  // namespace songs
