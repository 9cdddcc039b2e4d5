/*
 * Turns the text of a MIDI file into the notes of one difficulty. GenerateNotes joins each note's
 * start with its end, keeps the pitches of the wanted range and hands them to PickedNotes, which
 * drops crowded ones and chooses lanes and sections. MarkSections then numbers the result before
 * the callbacks see it. All this happens within the one call, and progress is told just once, at
 * the end.
 */
#include "legacy/notes/note_generator.h"

#include "base/logging/log_v2.h"
#include "charts/cantrel_gameplay_data.h"
#include "charts/midi/midi_file.h"
#include "charts/midi/tempo_map.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/random.h"
#include "session/global_service.h"

namespace Cantrel {
namespace {

constexpr float kSameMoment = 0.005f, kTapLasts = 0.1f;  // seconds
// A note of 86 ticks is still a tap; from 87 on it is a long one.
constexpr uint32_t kLongestTap = 86;                     // ticks
constexpr int kSections = 3;

// Never null: without a chosen song a made-up row with three sections stands in, so the notes can
// still be generated.
std::shared_ptr<const ConfigSongDataItem> SongToPlay() {
  if (const auto& song = GlobalService::Instance()->CurrentSongPlay()) return song;
  const auto standIn = std::make_shared<ConfigSongDataItem>();
  standIn->id = 35;
  standIn->str_SongClip = "0;35;70";
  standIn->str_SongSpeed = "1;1.05263158;1.111111111111";
  return standIn;
}

// The section in which that moment lies, from 0.
size_t SectionAt(float seconds, const std::vector<float>& starts) {
  // Expects rising starts. With 0, 35 and 70, second 34.9 lies in section 0 and second 35 in
  // section 1; a moment before the first start also gives 0.
  size_t section = 0;
  for (size_t i = 0; i < starts.size(); ++i) {
    if (starts[i] <= seconds) section = i;
  }
  return section;
}

float ValueAt(const std::vector<float>& values, size_t section, float otherwise) {
  // Sections beyond the end of the list share its last value.
  return values.empty() ? otherwise : values[std::min(section, values.size() - 1)];
}

// The notes as they are found, each in the light of the two before it.
class PickedNotes {
 public:
  explicit PickedNotes(const ConfigSongDataItem& song) : song_(song) {}

  // Called when a note ends, so notes arrive in the order of their ends, not of their starts.
  void Add(const MidiEvent& on, uint32_t ticks, float secondsPerTick) {
    const float time = float(on.tick) * secondsPerTick;
    if (!HasRoomAt(time)) return;
    // At most two of the four lanes are struck out, the last note's and its partner's, so the draw
    // below has at least two to choose from.
    std::vector<int> lanes{0, 1, 2, 3};
    if (previous_) {
      std::erase(lanes, previous_->laneIndex);
      std::erase(lanes, CantrelGameplayData::GetIndexOfCouple(previous_->laneIndex));
    }
    const size_t section = SectionAt(time, song_.SongTrackClip());
    const auto note = std::make_shared<NoteData>();
    note->timeAppear = time;
    note->timeAppearScaleApplied = MidiNoteGenerator::GetNoteTimeScaleApplied(on, secondsPerTick, song_);
    note->duration = ticks > kLongestTap ? float(ticks) * secondsPerTick : 0;
    note->nodeID = on.note;
    note->type = note->duration > 0 ? NoteDataType::Multi : NoteDataType::Single;
    // Counts from 1, unlike `section`, as MarkSections expects.
    note->indexTrack = int(section) + 1;
    note->speedBegin = ValueAt(song_.SongTrackSpeed(), section, 1);
    note->laneIndex = lanes[size_t(Dice().Range(0, int(lanes.size())))];
    note->noteOrder = int(notes.size());
    notes.push_back(note);
    previous_ = note;
  }

  NoteList notes;

 private:
  // Two notes of one moment become a pair.
  bool HasRoomAt(float time) {
    const bool hasPairs = song_.id != 5 && song_.id != 8;
    for (size_t back = 1; back <= std::min<size_t>(notes.size(), 2); ++back) {
      const std::shared_ptr<NoteData>& earlier = notes[notes.size() - back];
      // The distance is absolute because a long note that ends late may have begun before the
      // notes already stored.
      const float distance = std::abs(earlier->timeAppear - time);
      // The later note of one moment is turned away below; what remains of it is the dual type on
      // the earlier one. The songs 5 and 8 leave that type as it is.
      if (distance < kSameMoment && hasPairs) {
        if (earlier->type == NoteDataType::Single) earlier->type = NoteDataType::Dual_Single;
        if (earlier->type == NoteDataType::Multi) earlier->type = NoteDataType::Dual_Multi;
        previous_ = earlier;
      }
      // A tap has no duration, so it counts as 0.1 seconds: one at 2.0 keeps out whatever starts
      // before 2.1.
      const float end = earlier->timeAppear + (earlier->duration > 0 ? earlier->duration : kTapLasts);
      if (distance < std::max(kSameMoment, skipped_) || end > time) return false;
    }
    return true;
  }

  // Only a reference, so the caller has to keep the song alive as long as this object.
  const ConfigSongDataItem& song_;
  const float skipped_ = ConfigManager::Instance()->configs->TIME_MAXIMUM_SKIP_NOTE;
  std::shared_ptr<NoteData> previous_;  // for the choice of lanes
};

}  // namespace

// With three sections the first and last notes of each get 1 and 2, 3 and 4, 5 and 6; the rest
// keep -1. If a middle section has a single note, its closing number replaces the opening one.
void MarkSections(const NoteList& notes) {
  const auto sectionOf = [](const NoteData& note) { return std::min(note.indexTrack, kSections); };
  for (size_t i = 0; i < notes.size(); ++i) {
    NoteData& note = *notes[i];
    note.noteOrder = int(i);
    note.noteEvent = -1;
    note.isLastNote = i + 1 == notes.size();
    const int before = i > 0 ? sectionOf(*notes[i - 1]) : 0;
    if (i == 0 || before == sectionOf(note)) continue;
    notes[i - 1]->noteEvent = 2 * before;
    note.noteEvent = 2 * before + 1;
  }
  if (notes.empty()) return;
  // Set after the loop, which would put -1 here again. In a list of one note the end wins, and it
  // gets 6.
  notes.front()->noteEvent = 1;
  notes.back()->noteEvent = 2 * kSections;
}

Difficulty MidiNoteGenerator::GetSuitableDifficulty(int note) {
  for (size_t i = 0; i < lowestNotes.size(); ++i) {
    if (note >= lowestNotes[i] && note <= highestNotes[i]) return Difficulty(i);
  }
  // So a pitch between the ranges, such as 70, is picked for the easy chart.
  return Difficulty::Easy;
}

float MidiNoteGenerator::GetNoteTimeScaleApplied(const MidiEvent& event, float secondsPerTick,
                                                 const ConfigSongDataItem& song) {
  const std::vector<float>&starts = song.SongTrackClip(), &speeds = song.SongTrackSpeed();
  const float time = float(event.tick) * secondsPerTick;
  size_t section = 0;
  for (size_t i = 1; i < starts.size(); ++i) {
    if (starts[i] < time) section = i;
  }
  const float start = ValueAt(starts, section, 0);
  // Only the time since the section's start is scaled. With starts 0, 35 and 70 and a speed of
  // 1.05263158 in the second section, second 45 becomes 35 + 10 / 1.05263158, or 44.5.
  return start + (time - start) / ValueAt(speeds, section, 1);
}

void MidiNoteGenerator::GenerateNotes(std::string_view source, Difficulty difficulty,
                                      const OnProgress& onProgress, const OnComplete& onComplete,
                                      const OnError& onError) {
  if (source.empty()) {
    LogWarning("Trying to parse note data from empty MIDI content, stopping progress...");
    return onError("MIDI file is empty");
  }
  std::string error;
  const std::optional<MidiFile> file = MidiFile::Read(source, &error);
  if (!file) return onError(error);

  std::vector<const MidiTrack*> tracks;
  // These pointers, and the events drawn from them, lead into `file`, which has to outlive the
  // loop below.
  for (const MidiTrack& track : file->tracks) tracks.push_back(&track);
  const std::vector<const MidiEvent*> events = MidiFile::InOrder(tracks);
  // The first tempo is that of the whole song.
  const auto tempo = std::ranges::find(events, MidiEvent::Kind::Tempo, &MidiEvent::kind);
  const float secondsPerTick =
      TempoMap::SecondsPerTick(tempo == events.end() ? MidiEvent() : **tempo, file->ticksPerQuarter);

  const std::shared_ptr<const ConfigSongDataItem> song = SongToPlay();
  PickedNotes picked(*song);
  // The starts still waiting for their end, by pitch. The latest one is closed first; an end
  // without a start is passed over, and a start without an end never becomes a note.
  std::map<int, std::vector<const MidiEvent*>> open;
  for (const MidiEvent* const event : events) {
    if (event->kind == MidiEvent::Kind::NoteOn) open[event->note].push_back(event);
    if (event->kind != MidiEvent::Kind::NoteOff || open[event->note].empty()) continue;
    const MidiEvent& on = *open[event->note].back();
    open[event->note].pop_back();
    if (GetSuitableDifficulty(on.note) == difficulty) picked.Add(on, event->tick - on.tick, secondsPerTick);
  }
  if (picked.notes.empty()) return onError("there are no notes of this difficulty");
  MarkSections(picked.notes);
  onProgress(1, picked.notes);
  onComplete(picked.notes);
}

}  // namespace Cantrel
