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

}  // namespace engine
