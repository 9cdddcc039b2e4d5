/*
 * Turns a sound file into a list of notes and keeps it as a JSON record, so that a later request
 * can skip the listening. A request looks for a record first; without one, MakeNotes listens in
 * the background, builds the notes, saves them and calls back. The two GetNoteData calls share
 * this path, but only the one that plays also publishes the notes and their tempo through state
 * kept per run.
 */
#include "charts/made/audio_note_generator.h"

#include "base/bus/async.h"
#include "base/files/file_utilities.h"
#include "charts/made/note_generator2.h"
#include "charts/midi_generator_new.h"
#include "engine/data/crypto.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/time/routine.h"

using NoteSet = AudioNoteGenerator::SaveNoteData;

// These names are the keys in the records, so renaming one cuts off what is already written.
DESCRIBE(AudioNoteGenerator::SaveNoteData) {
  field("bpm", &NoteSet::bpm);
  field("duration", &NoteSet::duration);
  field("path", &NoteSet::path);
  field("data", &NoteSet::data);
}

namespace {

constexpr std::string_view kEnding = ".local";
constexpr size_t kLongestName = 200;  // bytes; a disk takes 255, and a file grows under a longer one

// The progress is shared with the background work, which may go on writing to it even when this
// state is gone.
struct MadeSounds {
  AudioNoteGenerator::Notes played;
  std::shared_ptr<std::atomic<float>> progress = std::make_shared<std::atomic<float>>(0.0f);
};

std::string FileOf(std::string_view path) {
  constexpr std::string_view kScheme = "file://";
  const size_t scheme = path.find(kScheme);
  return std::string(scheme == path.npos ? path : path.substr(scheme + kScheme.size()));
}

std::shared_ptr<NoteSet> ReadNotes(const std::string& name) {
  const auto bytes = FileUtilities::LoadFile(name);
  auto notes = std::make_shared<NoteSet>();
  // A missing, unreadable or empty record all give null, so callers simply make the notes anew.
  if (!bytes || !ReadJsonText(*bytes, *notes)) return nullptr;
  std::erase(notes->data, nullptr);
  return notes->data.empty() ? nullptr : notes;
}

struct KeptNotes {
  std::string name;                // of their record, also of one still to be written
  std::shared_ptr<NoteSet> notes;  // or none
};

// Songs of one name in several folders have a record each. Older records don't say whose they are.
KeptNotes FindNotes(const std::string& path) {
  const std::string file = FileOf(path);
  const std::string_view whole = std::string_view(file).substr(file.find_last_of('/') + 1);
  const std::string name(whole.substr(0, whole.find_last_of('.')));
  KeptNotes kept{name + std::string(kEnding), nullptr};
  if (kept.name.size() <= kLongestName && IsSafeFileName(kept.name)) {
    kept.notes = ReadNotes(kept.name);
    // The plain name serves if it is free, if its record names no path, or if the path is this
    // file's. With /a/x.mp3 kept in x.local, /b/x.mp3 finds a foreign path there and goes on to a
    // name made from the hash of its own path. Names that are too long or unsafe go there
    // directly.
    if (!kept.notes || kept.notes->path.empty() || FileOf(kept.notes->path) == file) return kept;
  }
  kept.name = ToHex(Sha256(file)).substr(0, 12) + std::string(kEnding);
  kept.notes = ReadNotes(kept.name);
  return kept;
}

}  // namespace

Cantrel::NoteList AudioNoteGenerator::CreatePINoteData(const std::vector<NoteData>& beats) {
  Cantrel::NoteList notes;
  for (const NoteData& beat : beats) {
    const auto note = std::make_shared<Cantrel::NoteData>();
    note->nodeID = note->noteOrder = int(notes.size());
    note->duration = note->durationScaleApplied = beat.duration;
    note->timeAppear = note->timeAppearScaleApplied = beat.timeAppear;
    note->indexTrack = 1;
    // Drawn once and saved with the record, so a kept song has the same lanes each time.
    note->laneIndex = Dice().Range(0, 4);
    note->type = IsHeld(beat) ? Cantrel::NoteDataType::Multi : Cantrel::NoteDataType::Single;
    note->segmentLane.emplace();
    note->segmentMidi.emplace();
    note->segmentDurationScaled.emplace();
    notes.push_back(note);
  }
  return notes;
}

namespace {

struct AskedNotes {
  std::string path, file;
  bool isPlay = false;
  std::function<void(AudioNoteGenerator::Notes)> done;
  AudioNoteGenerator::OnError failed;

  void Fail(const std::string& error) const {
    if (failed) failed(error);
  }
  void End(const AudioNoteGenerator::Notes& notes) const {
    // Published before `done` is called, so that the callback can already read CurrentNoteData.
    if (isPlay) {
      PerRun<MadeSounds>().played = notes;
      MidiGeneratorNew::played() = {.SongBPM = notes->bpm};  // not what the song before has left
    }
    if (done) done(notes);
  }
};

// Takes the request by value, because the routine outlives the call that started it.
Routine MakeNotes(AskedNotes asked) {
  co_await RealSeconds(1);  // whoever waits sees it begin
  // Fetched before the background work starts, which then needs only this pointer and not the
  // state of the run.
  const auto progress = PerRun<MadeSounds>().progress;
  *progress = 0;
  const auto listen = [path = asked.path, file = asked.file, progress] {
    return NoteGenerator2::IGetNoteData(path, file, [progress](float share) { *progress = share; });
  };
  const NoteGenerator2::Heard heard = co_await InBackground(listen);
  if (!heard.error.empty()) {
    asked.Fail(heard.error);
    co_return;
  }
  const auto notes =
      std::make_shared<NoteSet>(NoteSet{heard.bpm, heard.duration, asked.path,
                                        AudioNoteGenerator::CreatePINoteData(heard.notes), heard.outline});
  const auto save = [notes] {
    // Asks FindNotes for the name again, so the record lands where the next search will look.
    return FileUtilities::SaveFile(WriteJson(*notes).Dump(), FindNotes(notes->path).name).has_value();
  };
  const bool isSaved = co_await InBackground(save);
  // A play needs only the notes in memory, so a failed save doesn't stop it. For a request that
  // just makes the record, it is an error.
  if (isSaved || asked.isPlay) {
    asked.End(notes);
  } else {
    asked.Fail(std::string(AudioNoteGenerator::kNoRoom) + "\n" + asked.path);
  }
}

Routine PlayNotes(AskedNotes asked) {
  // The search reads from disk, so it runs beside the frames.
  const auto find = [path = asked.path] { return FindNotes(path).notes; };
  const AudioNoteGenerator::Notes notes = co_await InBackground(find);
  if (notes) {
    asked.End(notes);
  } else {
    co_await MakeNotes(asked);
  }
}

}  // namespace

bool AudioNoteGenerator::GetNoteData(const std::string& path, std::function<void(Notes)> onComplete,
                                     OnError onError, std::function<void()> onStart,
                                     const std::string& copy) {
  // `path` names the song in its record, while `copy`, if given, is the file that is listened to.
  AskedNotes asked{path, FileOf(copy.empty() ? path : copy), false, std::move(onComplete),
                   std::move(onError)};
  // This search runs on the caller's thread. When it finds a record, `onComplete` has run before
  // true is returned, and `onStart` isn't called.
  if (const auto kept = FindNotes(path).notes) {
    asked.End(kept);
    return true;
  }
  if (onStart) onStart();
  gc::Async::Api()->StartRoutine(MakeNotes(std::move(asked)));
  return false;
}

void AudioNoteGenerator::GetNoteData(const std::string& path, std::function<void(Notes)> onComplete,
                                     OnError onError, const std::string& copy) {
  gc::Async::Api()->StartRoutine(
      PlayNotes({path, FileOf(copy.empty() ? path : copy), true, std::move(onComplete), std::move(onError)}));
}

// Keeps the last share after the listening ends, until the next one resets it.
float AudioNoteGenerator::Progress() {
  return *PerRun<MadeSounds>().progress;
}

// Null until a play request has succeeded; requests that only make a record leave it alone.
const AudioNoteGenerator::Notes& AudioNoteGenerator::CurrentNoteData() {
  return PerRun<MadeSounds>().played;
}
