#include "engine/files/preferences.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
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
    std::string file;  // where a long text is written
  };
  std::string path;
  std::map<std::string, Kept, std::less<>> values;
  std::vector<std::string> outdated;  // files that the main one may still name
  int64_t edits = 0, savedEdits = 0;
  bool savesSoon = false;

  // Writes the main file, from any thread; never an older state over a newer one.
  struct MainFile {
    std::mutex lock;
    int64_t edits = 0;  // that it has
  };
  std::shared_ptr<MainFile> file = std::make_shared<MainFile>();
  static bool Write(MainFile& file, const std::string& path, const Json& all, int64_t edits) {
    const std::scoped_lock hold(file.lock);
    if (file.edits > edits) return true;
    if (!WriteFile(path, all.Dump(1))) {
      LogError("Can't write " + path);
      return false;
    }
    file.edits = edits;
    return true;
  }

  const Json* Find(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second.value;
  }
  void Set(std::string_view key, Json value) {
    const auto found = values.find(key);
    if (found == values.end()) {
      values.emplace(key, Kept{std::move(value), ""});
      ++edits;
    } else if (found->second.value != value) {
      Drop(found->second);
      found->second.value = std::move(value);
    }
  }
  void Drop(Kept& old) {
    if (!old.file.empty()) outdated.push_back(std::exchange(old.file, ""));
    ++edits;
  }

  std::string Beside(const std::string& file) const { return path.substr(0, path.rfind('/') + 1) + file; }
  // A name that the main file doesn't have, so that a crash leaves the old state whole.
  std::string FreeName() const {
    const std::string stem = path.substr(path.rfind('/') + 1) + ".";
    for (int number = 1;; ++number) {
      std::string name = stem + std::to_string(number);
      const bool isTaken = std::find(outdated.begin(), outdated.end(), name) != outdated.end() ||
                           std::any_of(values.begin(), values.end(),
                                       [&](const auto& kept) { return kept.second.file == name; });
      if (!isTaken) return name;
    }
  }
  // As the main file has it; null when its own can't be written.
  Json Write(Kept& kept) const {
    if (kept.value.AsText().size() < kLong) return kept.value;
    if (kept.file.empty()) {
      std::string name = FreeName();
      if (!WriteFile(Beside(name), kept.value.AsText())) return {};
      kept.file = std::move(name);
    }
    return Json::Object({{kFile, kept.file}});
  }
  // As the main file has them all; null when a file of their own can't be written.
  Json WriteValues() {
    Json all = Json::Object();
    all.members().reserve(values.size());
    for (auto& [key, kept] : values) {
      Json value = Write(kept);
      if (value.IsNull()) {
        LogError("Can't write " + path);
        return {};
      }
      all.members().emplace_back(key, std::move(value));
    }
    return all;
  }
  // Once the main file no longer names them.
  void Forget(const std::vector<std::string>& files) {
    for (const std::string& name : files) {
      if (std::erase(outdated, name) > 0) DeleteFile(Beside(name));
    }
  }
};

Preferences::Preferences(std::string path) : data_(std::make_shared<Data>()) {
  data_->path = std::move(path);
  const std::optional<std::string> text = ReadFile(data_->path);
  if (!text) return;
  Json::Parsed parsed = Json::Parse(*text);
  if (!parsed) LogError(data_->path + ": " + parsed.error);
  if (!parsed.value.IsObject()) return;
  for (auto& [key, value] : parsed.value.members()) {
    Data::Kept kept{std::move(value), ""};
    if (kept.value.IsObject()) {
      kept.file = kept.value[kFile].AsText();
      std::optional<std::string> written = ReadFile(data_->Beside(kept.file));
      if (!written) {
        LogError(data_->Beside(kept.file) + " is missing");
        continue;
      }
      kept.value = std::move(*written);
    }
    data_->values[key] = std::move(kept);
  }
}

Preferences::~Preferences() {
  Save();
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
  data_->Drop(found->second);
  data_->values.erase(found);
}

void Preferences::DeleteAll() {
  for (auto& [key, kept] : data_->values) data_->Drop(kept);
  data_->values.clear();
}

bool Preferences::Save() {
  if (data_->edits == data_->savedEdits) return true;
  const Json all = data_->WriteValues();
  if (all.IsNull() || !Data::Write(*data_->file, data_->path, all, data_->edits)) return false;
  data_->savedEdits = data_->edits;
  data_->Forget(std::vector(data_->outdated));
  return true;
}

void Preferences::SaveSoon() {
  if (std::exchange(data_->savesSoon, true)) return;
  CallLater(kSoon, [kept = std::weak_ptr(data_)] {
    const std::shared_ptr<Data> data = kept.lock();
    if (!data) return;
    data->savesSoon = false;
    if (data->edits == data->savedEdits) return;
    auto all = std::make_shared<const Json>(data->WriteValues());
    if (all->IsNull()) return;
    const auto written = std::make_shared<bool>(false);
    const int64_t edits = data->edits;
    RunInBackground(
        [=, file = data->file, path = data->path] { *written = Data::Write(*file, path, *all, edits); },
        [kept, written, edits, outdated = data->outdated] {
          const std::shared_ptr<Data> data = kept.lock();
          if (!data || !*written) return;
          data->savedEdits = std::max(data->savedEdits, edits);
          data->Forget(outdated);
        });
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
