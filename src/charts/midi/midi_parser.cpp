/*
 * Builds a chart from the main track and, if there is one, the support track. Notes are paired,
 * timed by the tempo map, cut to the part that is played and sorted by time; then GameModePass
 * runs over them and the note events are made. The tile length in ticks is set first, since the
 * speeds and the pass need it. Flicks come last and go by the types that the notes have then. The
 * derived parsers only answer questions about lanes, slides and flicks.
 */
#include "charts/midi/midi_parser.h"

#include "charts/midi/game_mode_pass.h"
#include "charts/midi_generator_new.h"
#include "charts/note_time.h"
#include "engine/data/text.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;
using Kind = MidiEvent::Kind;

namespace {

// The lane that a note's number stands for, from 0 to 3.
int LaneOf(int note) {
  const int lowest =
      note < MidiGeneratorNew::NOTE_MAIN ? MidiGeneratorNew::NOTE_SUPPORT : MidiGeneratorNew::NOTE_MAIN;
  // 128 is a multiple of 4, so it doesn't change the lane but keeps numbers below the lowest from
  // giving a negative one: one below it gives 127 % 4 = 3.
  return (note - lowest + 128) % 4;
}

// Counts the borders that the velocity has reached, so a border belongs to the higher mood: 38
// gives 0, 39 gives 1, 95 gives 3 and 125 gives 4.
int MoodOf(int velocity) {
  constexpr int kBorders[] = {39, 76, 95, 125};
  return int(std::upper_bound(std::begin(kBorders), std::end(kBorders), velocity) - kBorders);
}

void GenerateNGENote(const Cantrel::NoteList& notes) {
  for (const auto& note : notes) {
    if (note->velocity < 96 || note->velocity > 99) continue;
    if (note->type == NoteDataType::Single) note->type = NoteDataType::Single_Flick;
    if (note->type == NoteDataType::Dual_Single) note->type = NoteDataType::Dual_Single_Flick;
  }
}

}  // namespace

// Keeps a reference to the source, which must outlive the parser.
AMidiParser::AMidiParser(const ChartSource& source)
    : source_(source), tempos_(source.metaEvents, source.file.ticksPerQuarter) {}

void AMidiParser::ParseDataME(ParsedChart& chart) {
  const ChartTask& task = source_.task;
  std::vector<const MidiTrack*> tracks = {source_.tracks.mainTrack};
  // The main track goes first, so at equal ticks its events come before those of the support
  // track.
  if (source_.tracks.supportTrack) tracks.push_back(source_.tracks.supportTrack);
  const MidiEvents events = MidiFile::InOrder(tracks);

  // A main track has a name, so there is a first meta event.
  const float secondsPerTick = tempos_.SecondsPerTick(source_.metaEvents.front()->tick);
  // Milliseconds to seconds to ticks, rounded up. At 120 beats a minute and 480 ticks a quarter,
  // 110 ms are 105.6 ticks and the tile gets 106.
  chart.tickPerTile = std::ceil(task.noteTimeUnit / 1000 / secondsPerTick);
  if (task.switches.MoodChange && source_.tracks.relationTrack) FindMoods(events, chart);
  if (task.switches.TempoFollow) chart.speeds = FindSpeeds(chart.tickPerTile);

  for (const MidiNote& pair : PairNotes(events)) {
    const uint32_t tick = pair.on->tick;
    const auto note =
        MakeNote(pair, tempos_.SecondsAt(tick), tempos_.SecondsPerTick(tick), chart, task.sections);
    note->velocity = pair.on->velocity;
    note->type = note->duration > 0 ? NoteDataType::Multi : NoteDataType::Single;
    note->laneIndex = LaneOf(note->nodeID);
    note->laneSlider = -1;
    note->forceLanePos = KeepsLane(tick);
    chart.notes.push_back(note);
  }
  // Before the last note is marked, so that the mark goes to the last one of the part played.
  CutToWindow(chart.notes);
  if (chart.notes.empty()) throw ChartFault("the main track has no notes");
  chart.notes.back()->isLastNote = true;
  // Copies the list but not the notes: it keeps this order, while later changes to a note show in
  // both lists.
  chart.unordered = chart.notes;

  std::stable_sort(chart.notes.begin(), chart.notes.end(),
                   [](const auto& a, const auto& b) { return a->midiTimeOn < b->midiTimeOn; });
  GameModePass pass(task.switches, chart.tickPerTile, MarksItsSlides());
  pass.Run(chart.notes);
  chart.music_tut = pass.Tutorial(task.tutorialsSeen);
  GenerateNoteEvent(chart.notes, task.sections.starts.size());
  if (HasFlicks()) GenerateNGENote(chart.notes);
}

// The relation track's lowest notes change the mood, each by its velocity; those before the first tile don't.
void AMidiParser::FindMoods(const MidiEvents& notes, ParsedChart& chart) const {
  const SongSections& sections = source_.task.sections;
  const auto first = std::find_if(notes.begin(), notes.end(),
                                  [](const MidiEvent* event) { return event->kind == Kind::NoteOn; });
  // One tick after the first note, so a signal on the very tick of that note is left out too. With
  // a first note at 480, signals count from 481.
  const uint32_t earliest = first == notes.end() ? 1 : std::max(1u, (*first)->tick + 1);
  std::unordered_set<uint32_t> taken;
  for (const MidiEvent& signal : source_.tracks.relationTrack->events) {
    if (signal.kind != Kind::NoteOn || signal.note > 5) continue;
    const int mood = MoodOf(signal.velocity);
    // Asked before the tick is taken, so repeating the current mood on one tick is no duplicate. A
    // different mood there is logged, and the first one stays.
    if ((!chart.moods.empty() && chart.moods.back().mood == mood) || signal.tick < earliest) continue;
    if (!taken.insert(signal.tick).second) {
      LogError("duplicate signal moodchange");
      continue;
    }
    chart.moods.push_back({ScaledNoteTime(tempos_.SecondsAt(signal.tick), sections.starts, sections.speeds,
                                          sections.scaledStarts),
                           mood});
  }
}

SpeedList AMidiParser::FindSpeeds(float tickPerTile) const {
  SpeedList speeds;
  for (const TempoMap::Tempo& tempo : tempos_.tempos()) {
    // Tile length over the seconds a tile takes. With 96 ticks a tile at 120 beats and 480 ticks a
    // quarter that is 0.1 s, so ten tile lengths a second.
    const float speed = MidiGeneratorNew::SIZE_Y_TILE / (tempos_.SecondsPerTick(tempo.tick) * tickPerTile);
    // A tempo of zero microseconds divides by zero.
    if (!std::isfinite(speed)) continue;
    // Compared with the last speed kept, so the list holds changes and no repeats.
    if (speeds.empty() || std::abs(speeds.back().speed - speed) > 0.0001f)
      speeds.push_back({tempo.seconds, speed});
  }
  return speeds;
}

// A song may be played in part. A copy of its first note then stands where it begins.
void AMidiParser::CutToWindow(Cantrel::NoteList& notes) const {
  const float from = source_.task.startTime, to = source_.task.endTime;
  // Two zeros mean the whole song.
  if (from == 0 && to == 0) return;
  LogInfo("filter notes startTime end Time NEW " + ToText(from) + " " + ToText(to));
  // Both ends belong to the part.
  std::erase_if(notes, [&](const auto& note) { return note->timeAppear < from || note->timeAppear > to; });
  if (notes.empty()) throw ChartFault("there are no notes from " + ToText(from) + " to " + ToText(to) + " s");
  const auto first = notes.front()->Clone();
  first->timeAppear = first->timeAppearScaleApplied = from;
  notes.insert(notes.begin(), first);
}

MidiParserDefault::MidiParserDefault(const ChartSource& source) : AMidiParser(source) {
  if (!source.tracks.motifTrack) return;
  for (const MidiEvent& event : source.tracks.motifTrack->events) {
    if (event.kind == Kind::NoteOn) motif_.insert(event.tick);
  }
}

bool MidiParserDefault::KeepsLane(uint32_t tick) const {
  const ChartSwitches& switches = source_.task.switches;
  // A forced motif keeps all lanes; otherwise a note must begin on exactly the tick of a motif
  // note.
  return switches.forceMotif || (switches.Intensity && motif_.contains(tick));
}
