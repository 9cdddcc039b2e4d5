/*
 * Holds the steps that readers of a chart share: finding tracks by role, matching the ends of
 * notes to their beginnings, and giving each matched note its seconds, section and scaled times.
 * Sections come from SongSections, whose lists run side by side by index. GenerateNoteEvent works
 * by position and needs the finished list in playing order.
 */
#include "charts/midi/chart.h"

#include "charts/note_time.h"
#include "engine/data/describe.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;

DESCRIBE(MidiJsonHeader) {
  field("isCrypto", &MidiJsonHeader::isCrypto);
  field("gameSpeedIncrease", &MidiJsonHeader::gameSpeedIncrease);
  field("str_SongClip", &MidiJsonHeader::str_SongClip);
  field("str_SongSpeed", &MidiJsonHeader::str_SongSpeed);
  field("beginDistanceBySecond", &MidiJsonHeader::beginDistanceBySecond);
  field("addExtraDistance", &MidiJsonHeader::addExtraDistance);
  field("isChangePitch", &MidiJsonHeader::isChangePitch);
  field("noteTimeUnit", &MidiJsonHeader::noteTimeUnit);
}

// Keeps pointers into `file.tracks`, so the file must outlive this object.
ChartTracks::ChartTracks(const MidiFile& file) {
  for (const MidiTrack& track : file.tracks) {
    if (track.name == TRACK_MAIN || track.name == TRACK_MAIN2) {
      mainTrack = &track;
      isMain2 = track.name == TRACK_MAIN2;
    } else if (track.name == TRACK_SUPPORT) {
      supportTrack = &track;
    } else if (track.name == TRACK_MOTIF) {
      motifTrack = &track;
    } else if (track.name == TRACK_RELATION) {
      relationTrack = &track;
    }
  }
}

size_t SongSections::IndexAt(float seconds) const {
  // Searches from the back and so needs ascending starts. With 0, 30 and 60, second 45 is in
  // section 1; a time before the first start gives 0.
  for (size_t i = starts.size(); i-- > 0;) {
    if (starts[i] <= seconds) return i;
  }
  return 0;
}

std::vector<MidiNote> PairNotes(const MidiEvents& events) {
  std::vector<MidiNote> notes;
  // One stack of open notes per pitch. What is still open when the events run out yields no note.
  std::array<MidiEvents, 128> begun;
  for (const MidiEvent* event : events) {
    if (event->kind == MidiEvent::Kind::NoteOn) {
      begun[event->note].push_back(event);
    } else if (event->kind == MidiEvent::Kind::NoteOff) {
      MidiEvents& open = begun[event->note];
      if (open.empty()) {
        throw ChartFault("note " + std::to_string(event->note) + " ends at tick " +
                         std::to_string(event->tick) + " and never began");
      }
      notes.push_back({open.back(), event});
      open.pop_back();
    }
  }
  return notes;
}

std::shared_ptr<NoteData> MakeNote(const MidiNote& note, float seconds, float secondsPerTick,
                                   const ParsedChart& chart, const SongSections& sections) {
  auto data = std::make_shared<NoteData>();
  data->midiTimeOn = int(note.on->tick);
  data->midiDuration = int(note.off->tick - note.on->tick);
  data->timeAppear = seconds;
  data->timeAppearScaleApplied =
      ScaledNoteTime(seconds, sections.starts, sections.speeds, sections.scaledStarts);
  data->realDuration = secondsPerTick * float(data->midiDuration);
  // A note no longer than a tile is a tap with duration 0; `realDuration` still has its length.
  data->duration = float(data->midiDuration) > chart.tickPerTile ? data->realDuration : 0;
  data->nodeID = note.on->note;
  const size_t section = sections.IndexAt(seconds);
  data->indexTrack = int(section) + 1;
  // Throws when the section has no speed.
  data->speedBegin = sections.speeds.at(section);
  data->durationScaleApplied = data->duration / data->speedBegin;
  // Counts the notes already in the chart, so add each before making the next.
  data->noteOrder = int(chart.notes.size());
  return data;
}

void GenerateNoteEvent(const Cantrel::NoteList& notes, size_t sections) {
  if (notes.empty()) return;
  const auto isOneOf = [](const NoteData& note, std::initializer_list<NoteDataType> types) {
    return std::find(types.begin(), types.end(), note.type) != types.end();
  };
  using enum NoteDataType;
  notes.front()->noteEvent = 1;
  // Section n begins with 2n - 1 and ends with 2n: from section 1 to 2 the marks are 2, then 3. A
  // lone note keeps the closing mark.
  notes.back()->noteEvent = 2 * int(sections);
  // A closing pair is two notes, and both carry the mark.
  if (notes.size() > 1 && isOneOf(*notes.back(), {Dual_Single, Dual_Multi, Dual_Multi_Sfx}))
    notes[notes.size() - 2]->noteEvent = notes.back()->noteEvent;
  int section = notes.front()->indexTrack;
  for (size_t i = 1; i + 2 < notes.size(); ++i) {
    if (isOneOf(*notes[i], {Dual_Single, Dual_Multi})) continue;
    const int next = notes[i + 1]->indexTrack;
    if (next <= section) continue;
    notes[i]->noteEvent = 2 * section;
    notes[i + 1]->noteEvent = 2 * section + 1;
    section = next;
  }
}
