/*
 * Turns a chart into notes for the older engine, or passes the source to MidiNoteGenerator.
 * GenerateNotes parses in the background and keeps the result in a shared ReadOlderChart, which
 * the follow-up step reads to choose the path. There the chart is applied to the song, reduced by
 * AsOlderNotes and reported through the callbacks.
 */
#include "legacy/notes/chart_note_generator.h"

#include "charts/midi_generator_new.h"
#include "engine/time/scheduler.h"
#include "session/global_service.h"

namespace Cantrel {
namespace {

// Notes at 1.000 and 1.004 count as one moment, those at 1.000 and 1.010 don't.
constexpr float kOneMoment = 0.005f;  // seconds

// A range test, so the red types must stay together in the enum; a type inserted between them
// would count as red.
bool IsRedNote(const NoteData& note) {
  return note.type >= NoteDataType::Red_Tile_Single && note.type <= NoteDataType::Red_Tile_Dual_Multi;
}

bool IsHeldNote(const NoteData& note) {
  using enum NoteDataType;
  constexpr NoteDataType kHeld[] = {Multi, Dual_Multi, Hold, Slide, Dual_Slide, Multi_Sfx, Dual_Multi_Sfx};
  // A held type without a duration counts as a plain press.
  return note.duration > 0 && std::ranges::find(kHeld, note.type) != std::end(kHeld);
}

struct ReadOlderChart {
  bool isOfToday = false;
  ParsedChart chart;
};

}  // namespace

// Compares a note with the last one kept, so the input has to be in order of time. Types and
// durations are changed on clones, which leaves the list passed in as it was.
NoteList ChartNoteGenerator::AsOlderNotes(const NoteList& notes) {
  NoteList older;
  for (const auto& note : notes) {
    if (IsRedNote(*note) || note->excludeFromRendering) continue;
    const bool isHeld = IsHeldNote(*note);
    if (!older.empty() && std::abs(older.back()->timeAppear - note->timeAppear) < kOneMoment) {
      // Both have to be held, or none is.
      NoteData& pair = *older.back();
      // The kept note's duration is enough to tell, since it was set to 0 if that note wasn't
      // held. Two held notes of 0.8 and 0.5 become a Dual_Multi of 0.5; a held one with a plain
      // one becomes a Dual_Single of 0. A third note in the same moment is folded into the same
      // pair.
      const bool areHeld = isHeld && pair.duration > 0;
      pair.type = areHeld ? NoteDataType::Dual_Multi : NoteDataType::Dual_Single;
      pair.duration = areHeld ? std::min(pair.duration, note->duration) : 0;
      continue;
    }
    older.push_back(note->Clone());
    older.back()->type = isHeld ? NoteDataType::Multi : NoteDataType::Single;
    if (!isHeld) older.back()->duration = 0;
  }
  MarkSections(older);
  return older;
}

void ChartNoteGenerator::GenerateNotes(std::string_view source, Difficulty difficulty,
                                       const OnProgress& onProgress, const OnComplete& onComplete,
                                       const OnError& onError) {
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return MidiNoteGenerator().GenerateNotes(source, difficulty, onProgress, onComplete, onError);
  const auto read = std::make_shared<ReadOlderChart>();
  // The source is only a view and may be gone when the work runs, so both steps take their own
  // copy of the bytes.
  const auto work = [read, bytes = std::string(source), task = MidiGeneratorNew::TaskOf(*song)] {
    read->chart = MidiGeneratorNew::Parse(bytes, task);
    const std::optional<MidiFile> file = MidiFile::Read(bytes);
    read->isOfToday = read->chart.header || (file && ChartTracks(*file).mainTrack);
  };
  RunInBackground(work, [=, bytes = std::string(source)] {
    if (!read->isOfToday)
      return MidiNoteGenerator().GenerateNotes(bytes, difficulty, onProgress, onComplete, onError);
    MidiGeneratorNew::Apply(read->chart, *song);
    const NoteList notes = AsOlderNotes(read->chart.notes);
    // The chart's own error is preferred; the fixed text serves when parsing gave none. An empty
    // list never reaches onComplete.
    if (notes.empty()) return onError(read->chart.error.empty() ? "there are no notes" : read->chart.error);
    onProgress(1, notes);
    onComplete(notes);
  });
}

}  // namespace Cantrel
