#include "services/remote_files.h"

#include <algorithm>

#include "engine/files/files.h"

using engine::Json;

namespace {

// Adds `more` to `joined`. Answers the key of a value that both set, or "".
std::string Join(Json& joined, const Json& more, const std::string& key = "") {
  std::string clash;
  if (joined.IsObject() && more.IsObject()) {
    for (const auto& [name, value] : more.members()) {
      Json* const known = joined.Find(name);
      if (!known) {
        joined.Set(name, value);
      } else if (clash.empty()) {
        clash = Join(*known, value, key.empty() ? name : key + "." + name);
      }
    }
  } else if (joined.IsArray() && more.IsArray()) {
    for (Json item : more.items()) {
      const auto known = std::ranges::find_if(joined.items(), [&item](const Json& other) {
        return item.Find("dataVersion") && other["dataVersion"] == item["dataVersion"];
      });
      if (known == joined.items().end()) {
        joined.Add(std::move(item));
      } else if (clash.empty()) {
        item.Remove("dataVersion");
        clash = Join(*known, item, key);
      }
    }
  } else {
    clash = key;
  }
  return clash;
}

}  // namespace

void AddMissing(Json& values, const Json& more) {
  Join(values, more);
}

Json::Parsed JoinRemoteFiles(const std::vector<std::string>& files) {
  Json joined = Json::Object();
  std::vector<Json> before;
  for (const std::string& file : files) {
    const std::optional<std::string> text = engine::ReadFile(file);
    if (!text) return {.error = "can't read " + file};
    Json::Parsed parsed = Json::Parse(*text);
    if (!parsed.value.IsObject()) return {.error = file + ": " + (parsed ? "not an object" : parsed.error)};
    for (size_t i = 0; i < before.size(); ++i) {
      Json both = before[i];
      const std::string clash = Join(both, parsed.value);
      if (!clash.empty()) return {.error = files[i] + " and " + file + " both set " + clash};
    }
    Join(joined, parsed.value);
    before.push_back(std::move(parsed.value));
  }
  return {.ok = true, .value = std::move(joined)};
}
