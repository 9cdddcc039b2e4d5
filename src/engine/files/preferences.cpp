#include "engine/files/preferences.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

namespace engine {

struct Preferences::Data {
  std::string path;
  std::map<std::string, Json, std::less<>> values;
  bool changed = false;

  const Json* Find(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
  }
  void Set(std::string_view key, Json value) {
    const auto found = values.find(key);
    if (found == values.end()) {
      values.emplace(key, std::move(value));
    } else if (found->second == value) {
      return;
    } else {
      found->second = std::move(value);
    }
    changed = true;
  }
};

Preferences::Preferences(std::string path) : data_(new Data{std::move(path), {}, false}) {
  const std::optional<std::string> text = ReadFile(data_->path);
  if (!text) return;
  Json::Parsed parsed = Json::Parse(*text);
  if (!parsed) LogError(data_->path + ": " + parsed.error);
  if (!parsed.value.IsObject()) return;
  for (auto& [key, value] : parsed.value.members()) data_->values[key] = std::move(value);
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
  data_->values.erase(found);
  data_->changed = true;
}

void Preferences::DeleteAll() {
  data_->changed |= !data_->values.empty();
  data_->values.clear();
}

bool Preferences::Save() {
  if (!data_->changed) return true;
  Json all = Json::Object();
  all.members().reserve(data_->values.size());
  for (const auto& [key, value] : data_->values) all.members().emplace_back(key, value);
  if (!WriteFile(data_->path, all.Dump(1))) {
    LogError("Can't write " + data_->path);
    return false;
  }
  data_->changed = false;
  return true;
}

namespace {
struct RunPreferences : Preferences {
  RunPreferences() : Preferences(PersistentFolder() + "/preferences.json") {}
};
[[maybe_unused]] const bool reserved = (ReserveFileName("preferences.json"), true);
}  // namespace

Preferences& preferences() {
  return PerRun<RunPreferences>();
}

}  // namespace engine
