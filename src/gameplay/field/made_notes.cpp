/*
 * Turns a table of notes, written in beats, into a playable song laid over one row of the
 * catalogue. Read finds that row, clones it, and converts each beat into chart seconds, sound
 * seconds and ticks. TakeNotes then hands out the finished list, after setting the generator's
 * shared tile length, so it has to be called as a play begins.
 */
#include "gameplay/field/made_notes.h"

#include "catalogue/song_sections.h"
#include "charts/midi_generator_new.h"
#include "charts/note_time.h"
#include "config/tables/data_table.h"
#include "engine/data/text.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;

namespace {

constexpr const char* kTable = "tables/every_tile";
constexpr int kTicksPerBeat = 480;

struct MadeNote {
  float beat = 0;
  NoteDataType type = NoteDataType::Single;
  float length = 0;  // beats
  int lane = 0;
  int number = 0;     // the taps of a big tile, the direction of a flick
  std::string lanes;  // of a slide: one for each of its notes, evenly spread
};

class MadeNotes : public GConfigDataTable<MadeNote> {
 public:
  MadeNotes() : GConfigDataTable("every_tile") {}
};

// What the list is played with.
struct MadeSettings {
  int song = 7;
  float beatsPerMinute = 132;
  SpeedList speeds{{0, 21}, {43.6f, 26}};  // from that second of the chart on, world units a second
};

}  // namespace

DESCRIBE(MadeNote) {
  field("beat", &MadeNote::beat);
  field("type", &MadeNote::type);
  field("length", &MadeNote::length);
  field("lane", &MadeNote::lane);
  field("number", &MadeNote::number).MayEnd();
  field("lanes", &MadeNote::lanes).MayEnd();
}

std::optional<MadeSong> MadeSong::Read(const std::vector<std::shared_ptr<ConfigSongDataItem>>& catalogue) {
  const MadeSettings made;
  const auto found = std::find_if(catalogue.begin(), catalogue.end(),
                                  [&](const auto& song) { return song->id == made.song; });
  MadeNotes table;
  table.LoadFromAssetPath(kTable);
  // The check for an empty table also guards the back() after the loop, which needs at least one
  // note.
  if (found == catalogue.end() || table.isEmpty()) return std::nullopt;

  // A clone takes the new name and speeds, so the catalogue's own row keeps its values.
  MadeSong result{(*found)->Clone(), {}};
  result.song->songName = "Every kind of tile";
  result.song->speedByTempo = std::make_shared<SpeedList>(made.speeds);
  const auto starts = ConfigSongDataItem::GetListFloatFromString(result.song->str_SongClip);
  const auto speeds = ConfigSongDataItem::GetSpeedsFromString(result.song->str_SongSpeed);
  const auto scaledStarts = ScaledSectionStarts(starts, speeds);
  // At 132 beats a minute a beat lasts about 0.4545 s, so beat 4 lies at about 1.82 s of the chart
  // and at tick 1920.
  const float secondsPerBeat = 60 / made.beatsPerMinute;
  const auto secondOf = [&](float beat) { return beat * secondsPerBeat; };
  // Chart time and sound time differ where the song's sections have speeds of their own; this maps
  // a beat through those sections.
  const auto soundOf = [&](float beat) {
    return ScaledNoteTime(secondOf(beat), starts, speeds, scaledStarts);
  };
  for (const auto& row : table) {
    const auto note = std::make_shared<NoteData>();
    note->type = row->type;
    note->noteOrder = int(result.notes.size());
    note->timeAppear = secondOf(row->beat);
    note->timeAppearScaleApplied = soundOf(row->beat);
    note->duration = note->realDuration = secondOf(row->length);
    // The sound length is the difference between both mapped ends, not the mapped length, so a
    // note that crosses into another section is measured right.
    note->durationScaleApplied = soundOf(row->beat + row->length) - note->timeAppearScaleApplied;
    note->midiTimeOn = int(row->beat * kTicksPerBeat);
    note->midiDuration = int(row->length * kTicksPerBeat);
    note->laneIndex = row->lane;
    note->nodeID = MidiGeneratorNew::NOTE_MAIN + row->lane;
    note->velocity = row->number;
    note->numberOfTap = row->number;
    // With lanes "0 1 2" and a length of 3 beats, each segment lasts 1 beat, or 480 ticks. Each
    // segment's sound length is again taken between its own mapped ends, as a section may start
    // within the slide. A piece that isn't a number counts as lane 0.
    if (!row->lanes.empty()) {
      note->segmentLane.emplace();
      note->segmentMidi.emplace();
      note->segmentDurationScaled.emplace();
      const std::vector<std::string> lanes = Split(row->lanes, ' ');
      const float step = row->length / float(lanes.size());
      float beat = row->beat;
      for (const std::string& lane : lanes) {
        note->segmentLane->push_back(int(ParseInt(lane).value_or(0)));
        note->segmentMidi->push_back(int(step * kTicksPerBeat));
        note->segmentDurationScaled->push_back(soundOf(beat + step) - soundOf(beat));
        beat += step;
      }
      note->laneSlider = note->segmentLane->back();
    }
    result.notes.push_back(note);
  }
  // The mark goes to the last row, whatever its beat, so the table has to be in order of time.
  result.notes.back()->isLastNote = true;
  return result;
}

const Cantrel::NoteList& MadeSong::TakeNotes() const {
  const float secondsPerBeat = 60 / MadeSettings().beatsPerMinute;
  // Converts the song's time unit from milliseconds to ticks: 250 ms is 0.25 s, about 0.55 beats,
  // hence 264 ticks.
  MidiGeneratorNew::played() = {.tickPerTile = song->noteTimeUnit / 1000 / secondsPerBeat * kTicksPerBeat};
  return notes;
}
