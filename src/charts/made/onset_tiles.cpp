// From the onsets of an analysis to tiles.
#include <set>

#include "charts/made/onset_combiner.h"
#include "charts/midi_generator_new.h"
#include "config/config_manager.h"
#include "config/holder/small_records.h"
#include "engine/data/text.h"

using Cantrel::NoteDataType;
using ViravEro::NoteGeneratorException;

namespace {

constexpr float kQuietOpening = 15;                           // seconds without a change of mood or a pair
constexpr float kMostOverlap = 0.1f;                          // seconds by which a note may run into the next
constexpr float kShortestNote = 0.15f, kShortestCut = 0.45f;  // seconds
constexpr int kNodeId = 98;
constexpr int kPairPower = 81;  // of 127, from which an onset makes a pair

struct MadeMood {
  float start;
  int mood;
};

float EndOf(const ViravEro::NoteData& note) {
  return note.Time + note.Duration;
}

// Keeps an onset when it lies at least `gap` after the last one kept. `last` begins at 0, so an
// onset too near the start of the song goes as well. With a gap of 0.2, times 0.1, 0.25, 0.4 and
// 0.5 leave 0.25 and 0.5. The functions below index the first two notes without a check, so fewer
// than two must throw here.
ViravEro::Notes Spaced(const ViravEro::Notes& notes, float gap) {
  ViravEro::Notes spaced;
  float last = 0;
  for (const auto& note : notes) {
    if (note.Time - last < gap) continue;
    last = note.Time;
    spaced.push_back(note);
  }
  if (spaced.size() < 2) throw NoteGeneratorException("there are too few onsets for a song");
  return spaced;
}

// Needs two notes, which Spaced ensures. Intervals to onsets that get no tile count too, since the
// caller passes the notes before any are left out.
float ShortestInterval(const ViravEro::Notes& notes) {
  float shortest = notes[1].Time - notes[0].Time;
  for (size_t i = 2; i < notes.size(); ++i) {
    const float interval = notes[i].Time - notes[i - 1].Time;
    if (interval != 0 && interval < shortest) shortest = interval;
  }
  return shortest;
}

// Which notes get no tile, because they are short or run into others. The first and the last always do.
std::vector<bool> FindDropped(const ViravEro::Notes& notes) {
  std::vector<bool> dropped(notes.size());
  // Reads the note after `i`, so `i` must not be the last. A note of 0.3 s at 10.0 with the next
  // at 10.1 runs on: it ends at 10.3, past 10.2, and is shorter than 0.45.
  const auto runsOn = [&](size_t i) {
    return EndOf(notes[i]) > notes[i + 1].Time + kMostOverlap && notes[i].Duration < kShortestCut;
  };
  // The first pass drops what is too short whatever its priority, but what overlaps only when its
  // priority is above 1. `end` is that of the last note kept by this loop, so a dropped note can't
  // push out the one after it.
  float end = 0;
  for (size_t i = 1; i + 1 < notes.size(); ++i) {
    const bool isAside = notes[i].Priority > 1;
    dropped[i] = (isAside && end - notes[i].Time > kMostOverlap) || notes[i].Duration < kShortestNote ||
                 (isAside && runsOn(i));
    if (!dropped[i]) end = EndOf(notes[i]);
  }
  // The second pass judges overlaps whatever the priority, but leaves alone a note that is dropped
  // or stands before a dropped one. `end` moves at just those notes, so here it can be the end of
  // a dropped one.
  end = 0;
  for (size_t i = 1; i + 1 < notes.size(); ++i) {
    if (dropped[i] || dropped[i + 1]) {
      end = EndOf(notes[i]);
    } else {
      dropped[i] = end - notes[i].Time > kMostOverlap || notes[i].Duration < kShortestNote || runsOn(i);
    }
  }
  return dropped;
}

// Moods go by how a segment compares with the others of the song, not by its own value. Arousals
// 2, 5 and 6 become 0, 0.75 and 1, then levels 0, 95 and 127, so moods 1, 3 and 4. When the
// segments are equal, they come out as mood 1.
std::vector<MadeMood> FindMoods(ViravEro::ViravEroGenerator& file) {
  const auto& segments = file.NovelSegments();
  if (!segments || segments->empty()) throw NoteGeneratorException("the song has no segments");
  std::vector<float> arousals;
  for (const auto& segment : *segments) {
    // A NaN has no place in the order that NormalizeArray needs, and turning one into an int is
    // undefined.
    if (!std::isfinite(segment.Arousal)) throw NoteGeneratorException("a mood is no number");
    arousals.push_back(segment.Arousal);
  }
  std::vector<MadeMood> moods;
  // The size of `moods` before the push is the index of the segment whose level is at hand.
  for (const int level : MidiGeneratorNew::ConvertToVelocity(MidiGeneratorNew::NormalizeArray(arousals)))
    moods.push_back({(*segments)[moods.size()].Time, level < 60 ? 1 : level < 80 ? 2 : level < 100 ? 3 : 4});
  return moods;
}

// The one onset that becomes a pair; 0 when there is none.
size_t FindPair(const ViravEro::Notes& notes, const std::vector<bool>& dropped,
                const std::vector<MadeMood>& moods) {
  // Powers are compared over the whole song, dropped onsets included. When they are equal, they
  // normalise to 0 and there is no pair.
  std::vector<float> powers;
  for (const auto& note : notes) powers.push_back(note.Power);
  const std::vector<int> velocities =
      MidiGeneratorNew::ConvertToVelocity(MidiGeneratorNew::NormalizeArray(powers));
  // An onset that is too weak uses up its segment, and the search then waits for the start of the
  // next; in the last segment it tries on to the end. With starts 0, 10 and 30, weak onsets at 16
  // and 17 use up the first two, and one at 18 isn't looked at.
  size_t segment = 0;
  for (size_t i = 1; i < notes.size(); ++i) {
    if (dropped[i] || notes[i].Time <= kQuietOpening || notes[i].Time <= moods[segment].start) continue;
    if (velocities[i] >= kPairPower) return i;
    if (segment + 1 < moods.size()) ++segment;
  }
  return 0;
}

class TileMaker {
 public:
  // Both limits shrink as the speed grows. If SIZE_Y_TILE / contentSpeed is 0.25 s and a tick
  // 0.005 s, that is 50 ticks; 1.75 times as many are 87.5, so `longTicks_` is 88.
  TileMaker(float tick, float contentSpeed)
      : tick_(tick),
        mergeGap_(1.92f / contentSpeed),
        // What a quotient is off by in its last digits is no further tick.
        longTicks_(int(std::ceil(MidiGeneratorNew::SIZE_Y_TILE / contentSpeed / tick * 1.75f - 1e-3f))) {}

  std::shared_ptr<Cantrel::NoteData> Make(const ViravEro::NoteData& onset, size_t index) const {
    const auto tile = std::make_shared<Cantrel::NoteData>();
    tile->timeAppear = tile->timeAppearScaleApplied = onset.Time;
    tile->midiTimeOn = int(onset.Time / tick_);
    tile->nodeID = kNodeId;
    tile->indexTrack = 1;
    // The index counts onsets without a tile too, so the orders of the tiles can have gaps.
    tile->noteOrder = int(index);
    tile->laneIndex = onset.Midi;  // until the lanes are made
    tile->forceLanePos = true;
    SetLength(*tile, onset.Duration);
    return tile;
  }
  // What lies too close to the last tile lengthens that one.
  void Add(const std::shared_ptr<Cantrel::NoteData>& tile, bool isPair) {
    // A pair is never merged into the tile before it, but later onsets may merge into the pair.
    // Merging leaves `lastAppear_` alone, so the window doesn't wander: with a gap of 0.3, an
    // onset at 10.2 joins the tile at 10, and one at 10.4 begins a new tile.
    if (!isPair && !tiles.empty() && tile->timeAppear <= lastAppear_ + mergeGap_) return Merge(*tile);
    tiles.push_back(tile);
    lastAppear_ = tile->timeAppear;
    if (!isPair) return;
    tile->type = PairType(*tile);
    // A pair needs its lane now, because its second half is derived from it and FollowPitch passes
    // pairs by. Pitch 67 gives lanes 3 and 1.
    tile->laneIndex %= 4;
    tiles.push_back(tile->Clone());
    tiles.back()->laneIndex = (tile->laneIndex + 2) % 4;
  }
  static bool IsPairTile(const Cantrel::NoteData& tile) {
    return tile.type == NoteDataType::Dual_Single || tile.type == NoteDataType::Dual_Multi;
  }

  int longTicks() const { return longTicks_; }
  Cantrel::NoteList tiles;

 private:
  static NoteDataType PairType(const Cantrel::NoteData& tile) {
    return tile.duration > 0 ? NoteDataType::Dual_Multi : NoteDataType::Dual_Single;
  }
  void SetLength(Cantrel::NoteData& tile, float seconds) const {
    // `realDuration` keeps the length even when the tile is a tap and `duration` is 0, so Merge
    // can add to it. With `longTicks_` 88 and ticks of 0.005 s, 0.3 s is a tap of 60 ticks;
    // another 0.25 s makes it a hold of 110.
    tile.realDuration = seconds;
    tile.midiDuration = int(Round(seconds / tick_));
    tile.duration = tile.durationScaleApplied = tile.midiDuration > longTicks_ ? seconds : 0;
    tile.type = tile.duration > 0 ? NoteDataType::Multi : NoteDataType::Single;
  }
  void Merge(const Cantrel::NoteData& further) {
    // Both halves of a pair are tiles of their own and must grow alike. SetLength overwrites the
    // type with a single kind, so the pair's type is put back after it.
    const bool isPair = IsPairTile(*tiles.back());
    for (size_t i = tiles.size() - (isPair ? 2 : 1); i < tiles.size(); ++i) {
      SetLength(*tiles[i], tiles[i]->realDuration + further.realDuration);
      if (isPair) tiles[i]->type = PairType(*tiles[i]);
    }
  }

  float tick_, mergeGap_, lastAppear_ = 0;
  int longTicks_;
};

// Lanes go up and down with the pitch. Then none beside the pair is covered by it, and no two neighbours
// share one.
class LaneMaker {
 public:
  explicit LaneMaker(const Cantrel::NoteList& tiles) : tiles_(tiles), count_(tiles.size()) {}

  void Run() {
    // This comes first, because until then the lanes hold pitches and can't be compared as lanes.
    FollowPitch();
    // Halves in lanes 0 and 2 send both neighbours to lane 1, halves in 1 and 3 to lane 2. The
    // bound adds to `k` because subtracting from an unsigned count would wrap in a short list.
    for (size_t k = 1; k + 2 < count_ && count_ >= 4; ++k) {
      if (IsPair(k) && IsPair(k + 1)) Lane(k - 1) = Lane(k + 2) = (Lane(k) + Lane(k + 1)) / 2;
    }
    for (size_t k = 2; k + 2 < count_ && count_ >= 5; ++k) {
      if (!IsPair(k) && Lane(k) == Lane(k - 1)) Lane(k) = FreeLane(k);
    }
    SpreadOpening();
  }

 private:
  int& Lane(size_t k) const { return tiles_[k]->laneIndex; }
  bool IsPair(size_t k) const { return TileMaker::IsPairTile(*tiles_[k]); }

  void FollowPitch() {
    // `pitch` is that of the last tile that isn't a pair, as a pair no longer has one. Pitches 60,
    // 64, 64, 64, 62 give lanes 0, 1, 0, 1, 0: up for a higher pitch, down for a lower, to and fro
    // for a repeated one.
    int pitch = Lane(0), side = -1;
    Lane(0) = pitch % 4;
    for (size_t k = 1; k < count_; ++k) {
      if (IsPair(k)) continue;
      const int next = Lane(k), before = Lane(k - 1);
      if (next != pitch) {
        Lane(k) = (before + (next > pitch ? 1 : 3)) % 4;
      } else {
        Lane(k) = (before + side + 4) % 4;
        side = -side;
      }
      pitch = next;
    }
  }

  int FreeLane(size_t k) const {
    // At most three lanes are taken, so one of the four is free. The halves of a pair stand side
    // by side, hence the look one tile further; Run's bounds keep that in range.
    std::set<int> taken = {Lane(k - 1), Lane(k + 1)};
    if (IsPair(k - 1)) taken.insert(Lane(k - 2));
    else if (IsPair(k + 1)) taken.insert(Lane(k + 2));
    for (int lane = 0; lane < 4; ++lane) {
      if (!taken.count(lane)) return lane;
    }
    return Lane(k);
  }

  void SpreadOpening() {
    constexpr size_t kOpening = 4;
    // Looks for the first clash in the third or fourth tile, then puts tiles from there on into
    // lane 0 unless one of the two before is there. Lanes 1, 2, 2, 3 become 1, 2, 0, 3.
    for (size_t k = 2; k < std::min(kOpening, count_); ++k) {
      const bool isBeside = !IsPair(k) && Lane(k) == Lane(k - 1);
      const bool isBelowPair = Lane(k) != Lane(k - 1) && Lane(k) == Lane(k - 2) && IsPair(k - 2);
      if (!isBeside && !isBelowPair) continue;
      for (size_t x = k; x < std::min(kOpening, count_); ++x) {
        if (Lane(x - 1) != 0 && Lane(x - 2) != 0) Lane(x) = 0;
      }
      return;
    }
  }

  const Cantrel::NoteList& tiles_;
  size_t count_;
};

}  // namespace

// The least becomes 0 and the greatest 1. Equal numbers all become 0, which avoids dividing by
// zero.
std::vector<float> MidiGeneratorNew::NormalizeArray(const std::vector<float>& numbers) {
  if (numbers.empty()) throw NoteGeneratorException("there is nothing to compare");
  const auto [least, most] = std::ranges::minmax(numbers);
  std::vector<float> normalised;
  for (const float number : numbers)
    normalised.push_back(most > least ? (number - least) / (most - least) : 0);
  return normalised;
}

// Cuts off the fraction, so 0.999 gives 126 and it takes a full 1 to reach 127.
std::vector<int> MidiGeneratorNew::ConvertToVelocity(const std::vector<float>& normalised) {
  std::vector<int> velocities;
  for (const float number : normalised) velocities.push_back(int(number * 127));
  return velocities;
}

void MidiGeneratorNew::GenerateRiveZod(std::string_view source, ConfigSongDataItem& song,
                                       const OnProgress& onProgress, const OnNotesMade& onComplete,
                                       const OnError& onError) {
  const auto fail = [&](const std::string& why) {
    if (onError) onError(why);
  };
  if (source.empty()) return fail("GenBot: data null");
  Cantrel::NoteList tiles;
  float contentSpeed = 0;
  try {
    ViravEro::ViravEroGenerator file(source);
    const auto meta = file.GetSongMeta();
    if (!meta) throw NoteGeneratorException("the analysis doesn't say what song it is of");
    song.songBPM = meta->BPM;

    ViravEro::TPMSettings density(100, 25, 300, 30);
    const auto merged = ViravEro::TPMControlDownbeat().GetTPMNotes(file, density);
    if (!merged) throw NoteGeneratorException("the song has no onsets");
    const float limit = ConfigManager::Instance()->spinoffConfig->limitTimePush;
    const ViravEro::Notes notes = Spaced(*merged, song.noteTimeUnit != 0 ? song.noteTimeUnit : limit);
    density.UpdateCalculatedTPMAndAVGTPM(notes);
    density.UpdateMaxMinEffectiveTPM();
    const std::vector<bool> dropped = FindDropped(notes);
    const std::vector<MadeMood> moods = FindMoods(file);
    const size_t pair = FindPair(notes, dropped, moods);

    // Raises the song's own speed, if need be, until SIZE_Y_TILE passes within the shortest
    // interval.
    contentSpeed = std::max(song.autoContentSpeed, SIZE_Y_TILE / ShortestInterval(notes));
    // There are 96 ticks to a beat, and the rate is capped at 150: at 120 a tick is about 0.0052
    // s, at 200 still 0.4 / 96, about 0.0042 s.
    const float tick = 60 / std::min(density.EffectiveAVG, 150.0f) / 96;
    TileMaker maker(tick, contentSpeed);
    std::vector<MoodChange> changes;
    std::optional<int> changed;  // ticks
    for (size_t i = 0; i < notes.size(); ++i) {
      if (dropped[i]) continue;
      const auto tile = maker.Make(notes[i], i);
      // The number of changes made is the index of the next mood, so moods come in order and at
      // most one per tile. One refused for falling on the tick of the last change is tried again
      // at the next tile.
      const size_t next = changes.size();
      if (next < moods.size() && notes[i].Time > kQuietOpening && notes[i].Time >= moods[next].start) {
        if (changed == tile->midiTimeOn) {
          LogError("duplicate signal moodchange");
        } else {
          // A tapped tile has no duration, so the change falls on its start. A held one of 1 s at
          // 20 gives 19.5.
          changes.push_back(
              {tile->timeAppearScaleApplied - tile->durationScaleApplied / 2, moods[next].mood});
          changed = tile->midiTimeOn;
        }
      }
      // FindPair answers 0 for none; without the first test the opening onset would then become a
      // pair.
      maker.Add(tile, pair != 0 && i == pair);
    }
    tiles = std::move(maker.tiles);
    LaneMaker(tiles).Run();
    tiles.back()->isLastNote = true;
    tiles.front()->noteOrder = 0;
    // The tiles are all on track 1, so this marks the two ends of the song and no change of
    // section.
    GenerateNoteEvent(tiles, song.SongTrackClip().size());
    played() = {
        .moodMapListNew = std::move(changes), .SongBPM = meta->BPM, .tickPerTile = float(maker.longTicks())};
  } catch (const std::exception& fault) {
    return fail("GenBot: exception: " + std::string(fault.what()));
  }
  // Outside the try block, so an exception from a callback isn't reported as a failure of the
  // analysis.
  if (onProgress) onProgress(1, tiles);
  if (onComplete) onComplete(tiles, contentSpeed);
}
