/*
 * Merges JSON files into one map of texts and answers lookups by name, with the environment asked
 * first. Setting does this for the running app from its two files. SettingOr resolves one marked
 * value that way, and FillSettings does the same for the marked strings inside a JSON text.
 */
#include "engine/files/settings.h"

#include <cstdlib>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"

namespace engine {

Settings::Settings(const std::vector<std::string>& files) {
  std::vector<std::string> secrets;
  for (const std::string& file : files) {
    const std::optional<std::string> text = ReadFile(file);
    if (!text) continue;
    const Json::Parsed parsed = Json::Parse(*text);
    if (!parsed || !parsed.value.IsObject()) {
      LogError(file + ": " + (parsed ? "not an object" : parsed.error));
      continue;
    }
    for (const auto& [name, value] : parsed.value.members()) {
      if (name != "secrets") {
        values_[name] = value.AsText();
        continue;
      }
      for (const auto& [secret, hidden] : value.members()) {
        values_[secret] = hidden.AsText();
        secrets.push_back(secret);
      }
    }
  }
  // Done through Get once all files are read, so that the text hidden is the one in force, even
  // when a later file or the environment replaced it.
  for (const std::string& secret : secrets) HideInLog(Get(secret));
}

std::string Settings::Get(std::string_view name) const {
  if (const char* given = std::getenv(("BRASSWICK_" + std::string(name)).c_str())) return given;
  const auto found = values_.find(name);
  return found == values_.end() ? "" : found->second;
}

namespace {
struct RunSettings {
  Settings settings{{ResourceFile("config/settings"), PersistentFolder() + "/settings.json"}};
};
}  // namespace

std::string Setting(std::string_view name) {
  return PerRun<RunSettings>().settings.Get(name);
}

std::string SettingOr(std::string_view value) {
  constexpr std::string_view kMark = "setting:";
  return value.starts_with(kMark) ? Setting(value.substr(kMark.size())) : std::string(value);
}

std::string FillSettings(std::string json) {
  for (size_t from = 0; (from = json.find("\"setting:", from)) != json.npos;) {
    const size_t end = json.find('"', from + 1);
    if (end == json.npos) break;
    // Dump writes the value with its own quotes and escapes, so the replaced range takes in both
    // old quotes.
    const std::string value = Json(SettingOr(json.substr(from + 1, end - from - 1))).Dump();
    json.replace(from, end + 1 - from, value);
    // Steps past the inserted text, so that a value is never itself searched for marks.
    from += value.size();
  }
  return json;
}

}  // namespace engine
