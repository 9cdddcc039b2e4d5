#include "engine/files/preferences.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

namespace engine {

namespace {
// A text of that many bytes lies in a file of its own, so that it isn't written again with every small
// change. The main file has {"file": NAME} in its place.
constexpr size_t kLong = 8192;
constexpr const char* kFile = "file";
}  // namespace

struct Preferences::Data {
  struct Kept {
    Json value;
    std::string file;  // where a long text is written
  };
  std::string path;
  std::map<std::string, Kept, std::less<>> values;
  std::vector<std::string> outdated;  // files that the main one may still name
  bool changed = false;

  const Json* Find(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second.value;
  }
  void Set(std::string_view key, Json value) {
    const auto found = values.find(key);
    if (found == values.end()) {
      values.emplace(key, Kept{std::move(value), ""});
      changed = true;
    } else if (found->second.value != value) {
      Drop(found->second);
      found->second.value = std::move(value);
    }
  }
  void Drop(Kept& old) {
    if (!old.file.empty()) outdated.push_back(std::exchange(old.file, ""));
    changed = true;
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
};

Preferences::Preferences(std::string path) : data_(new Data{std::move(path), {}, {}, false}) {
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
  if (!data_->changed) return true;
  Json all = Json::Object();
  all.members().reserve(data_->values.size());
  bool whole = true;
  for (auto& [key, kept] : data_->values) {
    all.members().emplace_back(key, data_->Write(kept));
    whole = whole && !all.members().back().second.IsNull();
  }
  if (!whole || !WriteFile(data_->path, all.Dump(1))) {
    LogError("Can't write " + data_->path);
    return false;
  }
  for (const std::string& file : std::exchange(data_->outdated, {})) DeleteFile(data_->Beside(file));
  data_->changed = false;
  return true;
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
