/*
 * Builds a chart from the numbers of the notes alone: the lowest ones change the mood, the others
 * choose the kind of tile. Lanes are drawn with the task's seed, one draw a note, while the notes
 * still stand in the order they were read. After that they are sorted by time, neighbours that
 * begin together are joined, and hidden ones are removed. Times come from OldTempos, which counts
 * differently from TempoMap, so the two can't be exchanged without moving notes.
 */
#include "charts/midi/old_format.h"

#include "charts/midi/tempo_map.h"
#include "charts/midi_generator_new.h"
#include "charts/note_time.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;
using Generator = MidiGeneratorNew;

namespace {

constexpr float kTicksPerTile = 86;      // of songs whose begin distance is one
constexpr float kHighestTileUnit = 900;  // up to it the begin distance is a tile's length in ticks
constexpr float kShortTileUnit = 48;     // below it the tempo counts several times
constexpr size_t kFewestEvents = 11;     // of a file whose tracks are read together
constexpr float kTogether = 0.005f;      // seconds

// Seconds by ticks as old charts count them: each tempo holds as far as the next meta event of its track.
class OldTempos {
 public:
  OldTempos(const MidiEvents& metaEvents, int ticksPerQuarter) {
    for (size_t i = 0; i < metaEvents.size(); ++i) {
      const MidiEvent& event = *metaEvents[i];
      if (event.kind != MidiEvent::Kind::Tempo) continue;
      lastSecondsPerTick_ = TempoMap::SecondsPerTick(event, ticksPerQuarter);
      // The delta of the next entry counts from the event directly before it, of whatever kind.
      // The last entry gets no length.
      const float ticks = i + 1 < metaEvents.size() ? float(metaEvents[i + 1]->delta) : 0;
      tempos_.push_back({event.tick, lastSecondsPerTick_, lastSecondsPerTick_ * ticks});
    }
    std::stable_sort(tempos_.begin(), tempos_.end(), [](auto& a, auto& b) { return a.tick < b.tick; });
    float sum = 0;
    // Turns lengths into starts: 2, 3 and 1 seconds become 0, 2 and 5. It needs the tempos in the
    // order of their ticks.
    for (Tempo& tempo : tempos_) sum += std::exchange(tempo.seconds, sum);
  }

  struct Time {
    float seconds, secondsPerTick;
  };
  Time At(uint32_t tick) const {
    // Finds the last tempo strictly before the tick, so a note on the very tick of a tempo change
    // is still counted by the tempo before. With tempos at 0 and 960, tick 960 belongs to the
    // first.
    const auto after = std::lower_bound(tempos_.begin(), tempos_.end(), tick,
                                        [](const Tempo& tempo, uint32_t tick) { return tempo.tick < tick; });
    // Up to and including the tick of the first tempo the time is 0.
    if (after == tempos_.begin()) return {0, lastSecondsPerTick_};
    const Tempo& tempo = *(after - 1);
    // The larger value is the slower tempo, so a tick here is at least as long as under the last
    // tempo listed.
    return {tempo.seconds + tempo.secondsPerTick * float(tick - tempo.tick),
            std::max(lastSecondsPerTick_, tempo.secondsPerTick)};
  }

 private:
  struct Tempo {
    uint32_t tick;
    float secondsPerTick;
    float seconds;  // at its tick
  };
  std::vector<Tempo> tempos_;
  float lastSecondsPerTick_ = 0;
};

void SetTileUnit(float unit, ParsedChart& chart) {
  // Written as a negation so that a NaN also takes the fixed tile length. No speeds are set then.
  if (!(unit >= 1 && unit <= kHighestTileUnit)) {
    chart.tickPerTile = kTicksPerTile;
    return;
  }
  // A unit of 20 gives 48 / 20 = 2.4, so the tempo counts three times.
  const float times = unit < kShortTileUnit ? std::ceil(kShortTileUnit / unit) : 1;
  chart.tickPerTile = std::ceil(unit * Generator::tickTolerance);
  // The time of -1 marks a tempo instead of a speed in tile lengths; MidiGeneratorNew::SetSpeeds
  // tells them apart by it. The beats a minute must have been read by now.
  chart.speeds = {{-1, float(chart.beatsPerMinute) * times}};
}

bool IsCovering(int note) {
  return note >= Generator::noteSfxId && note < Generator::redNoteId;
}

// Goes from the highest numbers down, so each branch may rely on the ones above. Short notes keep
// the type they came with.
void SetKind(NoteData& note) {
  const bool isLong = note.duration > 0;
  if (note.nodeID >= Generator::companionNoteId) {
    if (isLong) note.type = NoteDataType::Companion_Tile;
  } else if (note.nodeID >= Generator::redNoteId) {
    // Hidden notes stay in the list until GenerateGameModeOld removes them.
    note.excludeFromRendering = note.nodeID != Generator::sliderNoteId;
  } else if (isLong) {
    note.type = IsCovering(note.nodeID) ? NoteDataType::Multi_Sfx : NoteDataType::Multi;
  }
}

// Lanes 0 and 2 are partners, and so are 1 and 3.
int GetIndexOfCouple(int lane) {
  constexpr int kPartners[] = {2, 3, 0};
  return lane >= 0 && lane < 3 ? kPartners[lane] : 1;
}

// Neither the lane of the note before nor its partner.
int DrawLane(const NoteData* before, Random& dice) {
  std::vector<int> lanes = {0, 1, 2, 3};
  // After a note in lane 1 that leaves 0 and 2. Two lanes remain at least, so the draw has a
  // choice. A companion tile before rules out none.
  if (before && before->type != NoteDataType::Companion_Tile) {
    std::erase(lanes, before->laneIndex);
    std::erase(lanes, GetIndexOfCouple(before->laneIndex));
  }
  return lanes[size_t(dice.Range(0, int(lanes.size())))];
}

void CheckCombie2Notes(NoteData& a, NoteData& b) {
  using enum NoteDataType;
  if (std::abs(b.timeAppear - a.timeAppear) <= kTogether) {
    const bool covers = a.nodeID >= Generator::noteSfxId;
    // A covering note and a plain one aren't joined, even at the same time.
    if (covers != (b.nodeID >= Generator::noteSfxId)) return;
    // One short note makes both halves a short pair; a long pair needs two long ones.
    const bool areLong = a.type != Single && b.type != Single;
    a.type = b.type = !areLong ? Dual_Single : covers ? Dual_Multi_Sfx : Dual_Multi;
  } else if (IsCovering(a.nodeID) && IsCovering(b.nodeID) && a.type == Single) {
    a.type = b.type = Dual_Single;
  }
}

// Joins notes that begin together and drops those that aren't shown.
void GenerateGameModeOld(Cantrel::NoteList& notes) {
  NoteData* before = nullptr;
  for (const auto& note : notes) {
    // Passed over without becoming `before`, so the notes on either side of it are compared with
    // each other.
    if (note->nodeID >= Generator::redNoteId && note->nodeID < Generator::sliderNoteId) continue;
    if (before) CheckCombie2Notes(*before, *note);
    before = note.get();
  }
  std::erase_if(notes, [](const auto& note) { return note->excludeFromRendering; });
  if (notes.empty()) throw ChartFault("none of the notes is shown");
  notes[0]->noteOrder = 0;
  const NoteDataType type = notes[0]->type;
  const bool isPair = type == NoteDataType::Dual_Multi || type == NoteDataType::Dual_Multi_Sfx ||
                      type == NoteDataType::Dual_Single;
  // Both halves of an opening pair count as the first note.
  if (isPair && notes.size() > 1) notes[1]->noteOrder = 0;
}

}  // namespace

void ParseDataOld(const ChartSource& source, ParsedChart& chart) {
  const SongSections& sections = source.task.sections;
  chart.log.push_back("SongTrackClip: " + WriteJson(sections.starts).Dump());
  chart.log.push_back("SongTrackClipScaled: " + WriteJson(sections.scaledStarts).Dump());
  if (source.file.tracks.empty()) throw ChartFault("the file has no tracks");
  std::vector<const MidiTrack*> tracks;
  for (const MidiTrack& track : source.file.tracks) tracks.push_back(&track);
  MidiEvents events = MidiFile::InOrder(tracks);
  if (events.size() < kFewestEvents) events = MidiFile::InOrder({tracks.front()});

  SetTileUnit(source.task.beginDistanceBySecond, chart);
  const OldTempos tempos(source.metaEvents, source.file.ticksPerQuarter);
  Random dice(source.task.seed);
  std::unordered_set<uint32_t> moodsTaken;
  for (const MidiNote& pair : PairNotes(events)) {
    const auto [seconds, secondsPerTick] = tempos.At(pair.on->tick);
    if (pair.on->note < Generator::ignoreNoteLow) {
      // Goes by the tick where the signal ends, while its place below goes by where it begins. Of
      // two that end together the first one counts.
      if (!moodsTaken.insert(pair.off->tick).second) {
        LogError("duplicate signal moodchange");
        continue;
      }
      const float place = ScaledNoteTime(seconds, sections.starts, sections.speeds, sections.scaledStarts);
      // Half a tile early: with 100 ticks a tile of 0.001 s each that is 0.05 s. Note 0 gives mood
      // 1.
      chart.moods.push_back({place - 0.5f * chart.tickPerTile * secondsPerTick, pair.on->note + 1});
      continue;
    }
    const auto note = MakeNote(pair, seconds, secondsPerTick, chart, sections);
    // The list holds pointers, so this one stays good when the list grows below.
    const NoteData* before = chart.notes.empty() ? nullptr : chart.notes.back().get();
    SetKind(*note);
    note->laneIndex = DrawLane(before, dice);
    note->tutorial2_firstNote = !before;
    chart.notes.push_back(note);
  }
  if (chart.notes.empty()) throw ChartFault("there are no notes");
  chart.notes.back()->isLastNote = true;
  // Shares its notes with the sorted list, so the types joined later show here too.
  chart.unordered = chart.notes;

  std::stable_sort(chart.notes.begin(), chart.notes.end(),
                   [](const auto& a, const auto& b) { return a->timeAppear < b->timeAppear; });
  GenerateGameModeOld(chart.notes);
  GenerateNoteEvent(chart.notes, sections.starts.size());
}
