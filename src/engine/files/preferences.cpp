#include "engine/files/preferences.h"

#include <set>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/time/scheduler.h"

namespace engine {

namespace {
// A text of that many bytes lies in a file of its own, so that it isn't written again with every small
// change. The main file has {"file": NAME} in its place.
constexpr size_t kLong = 8192;
constexpr const char* kFile = "file";
constexpr double kSoon = 0.5;  // seconds
}  // namespace

struct Preferences::Data {
  struct Kept {
    Json value;
    std::string file;        // where a long text is written
    bool isWritten = false;  // there
  };
  std::map<std::string, Kept, std::less<>> values;
  int lastFile = 0;  // number of the newest long text's
  int64_t edits = 0, savedEdits = 0;
  bool savesSoon = false;

  // All that is to be written, so that any thread can do it.
  struct State {
    int64_t edits;
    Json all = Json::Object();
    std::set<std::string> files;                             // of the long texts
    std::vector<std::pair<std::string, std::string>> texts;  // of them those that must be written
  };
  // The files on the disk, one save at a time.
  struct Disk {
    std::string path;
    std::mutex lock;
    int64_t edits = 0;                   // that they have
    std::atomic<int64_t> wanted = 0;     // the newest that wait to be written
    std::set<std::string> files, older;  // long texts that the main file names, and the one before it
    std::set<std::string> present;       // all that are there

    std::string Beside(const std::string& file) const { return path.substr(0, path.rfind('/') + 1) + file; }
    std::string Stem() const { return path.substr(path.rfind('/') + 1) + "."; }
    // Finds the long texts that are there; answers the newest number.
    int FindPresent() {
      int newest = 0;
      for (const std::string& name : ListFolder(path.substr(0, path.rfind('/') + 1))) {
        const auto number = name.starts_with(Stem()) ? ParseInt(name.substr(Stem().size())) : std::nullopt;
        if (!number) continue;
        present.insert(name);
        newest = std::max(newest, int(*number));
      }
      return newest;
    }
    bool Write(const State& state) {
      const std::scoped_lock hold(lock);
      if (edits >= state.edits) return true;
      if (!WriteAll(state)) {
        LogUnwritten(path);
        return false;
      }
      edits = state.edits;
      older = std::exchange(files, state.files);
      std::erase_if(present, [this](const std::string& name) {
        if (files.contains(name) || older.contains(name)) return false;
        DeleteFile(Beside(name));
        return true;
      });
      return true;
    }
    bool WriteAll(const State& state) {
      for (const auto& [name, text] : state.texts) {
        present.insert(name);
        FileWriter writer(Beside(name));
        if (!writer.Write(text) || !writer.Flush() || !writer.Commit()) return false;
      }
      return SaveKept(path, state.all.Dump(1));
    }
  };
  std::shared_ptr<Disk> disk = std::make_shared<Disk>();

  const Json* Find(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second.value;
  }
  void Set(std::string_view key, Json value) {
    const auto found = values.find(key);
    if (found == values.end()) {
      values.emplace(key, Kept{std::move(value)});
    } else if (found->second.value != value) {
      found->second = {std::move(value)};
    } else {
      return;
    }
    ++edits;
  }

  State TakeState() {
    State state{.edits = edits};
    state.all.members().reserve(values.size());
    for (auto& [key, kept] : values) {
      if (kept.value.AsText().size() < kLong) {
        state.all.members().emplace_back(key, kept.value);
        continue;
      }
      // A new name for each text, so that the main file and the one before it keep theirs.
      if (kept.file.empty()) kept.file = disk->Stem() + std::to_string(++lastFile);
      if (!kept.isWritten) state.texts.emplace_back(kept.file, kept.value.AsText());
      state.files.insert(kept.file);
      state.all.members().emplace_back(key, Json::Object({{kFile, kept.file}}));
    }
    disk->wanted = edits;
    return state;
  }
  void SetSaved(const State& state) {
    savedEdits = std::max(savedEdits, state.edits);
    for (auto& [key, kept] : values) kept.isWritten |= state.files.contains(kept.file);
  }

  bool Read(const std::string& text) {
    Json::Parsed parsed = Json::Parse(text);
    if (!parsed || !parsed.value.IsObject()) return false;
    for (auto& [key, value] : parsed.value.members()) {
      Kept kept{std::move(value)};
      if (kept.value.IsObject()) {
        kept.file = kept.value[kFile].AsText();
        std::optional<std::string> written = ReadFile(disk->Beside(kept.file));
        if (!written) {
          LogError(disk->Beside(kept.file) + " is missing");
          continue;
        }
        kept.value = std::move(*written);
        kept.isWritten = true;
        disk->files.insert(kept.file);
      }
      values[key] = std::move(kept);
    }
    return true;
  }
};

Preferences::Preferences(std::string path) : data_(std::make_shared<Data>()) {
  data_->disk->path = std::move(path);
  LoadKept(data_->disk->path, [this](const std::string& text) { return data_->Read(text); });
  data_->lastFile = data_->disk->FindPresent();
}

Preferences::~Preferences() {
  SaveNow();
}

bool Preferences::Has(std::string_view key) const {
  return data_->Find(key);
}

int Preferences::GetInt(std::string_view key, int fallback) const {
  const Json* value = data_->Find(key);
  return value ? int(value->AsInt(fallback)) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const Json* value = data_->Find(key);
  return value ? float(value->AsNumber(fallback)) : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
  const Json* value = data_->Find(key);
  return value ? value->AsText(fallback) : std::string(fallback);
}

void Preferences::SetInt(std::string_view key, int value) {
  data_->Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
  // The short number that reads back as the same float: 0.1 instead of 0.10000000149.
  data_->Set(key, ParseNumber(ToText(value)).value_or(value));
}

void Preferences::SetText(std::string_view key, std::string_view value) {
  data_->Set(key, value);
}

void Preferences::Delete(std::string_view key) {
  const auto found = data_->values.find(key);
  if (found == data_->values.end()) return;
  data_->values.erase(found);
  ++data_->edits;
}

void Preferences::DeleteAll() {
  data_->edits += int64_t(data_->values.size());
  data_->values.clear();
}

bool Preferences::SaveNow() {
  if (data_->edits == data_->savedEdits) return true;
  const Data::State state = data_->TakeState();
  if (!data_->disk->Write(state)) return false;
  data_->SetSaved(state);
  return true;
}

void Preferences::Save() {
  if (data_->edits == data_->savedEdits || data_->edits == data_->disk->wanted) return;
  const auto state = std::make_shared<const Data::State>(data_->TakeState());
  const auto isWritten = std::make_shared<bool>(false);
  RunInBackground(
      [disk = data_->disk, state, isWritten] {
        // A newer state that waits as well has all of this one.
        if (disk->wanted == state->edits) *isWritten = disk->Write(*state);
      },
      [kept = std::weak_ptr(data_), state, isWritten] {
        const std::shared_ptr<Data> data = kept.lock();
        if (!data) return;
        if (*isWritten) return data->SetSaved(*state);
        if (data->disk->wanted == state->edits) data->disk->wanted = 0;  // the next one tries again
      });
}

void Preferences::SaveSoon() {
  if (std::exchange(data_->savesSoon, true)) return;
  CallLater(kSoon, [this, kept = std::weak_ptr(data_)] {
    if (kept.expired()) return;
    data_->savesSoon = false;
    Save();
  });
}

namespace {
struct RunPreferences : Preferences {
  RunPreferences() : Preferences(PersistentFolder() + "/preferences.json") {}
};
[[maybe_unused]] const bool reserved = (ReserveFileName("preferences.json*"), true);
}  // namespace

Preferences& preferences() {
  return PerRun<RunPreferences>();
}

}  // namespace engine
