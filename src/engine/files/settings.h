#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Named texts that differ from one installation to the next: addresses, keys, passwords. They come from the
// game's config/settings.json, then from settings.json in the data folder, then from the environment
// ("BRASSWICK_" + name); the later wins. What stands under "secrets" never appears in a log line.
class Settings {
 public:
  // Reads the files in order; a missing one is normal.
  explicit Settings(const std::vector<std::string>& files);
  std::string Get(std::string_view name) const;  // an absent name reads as empty

 private:
  std::map<std::string, std::string, std::less<>> values_;
};

// A setting of the running app.
std::string Setting(std::string_view name);
// What a file of the game means by a value: "setting:NAME" stands for that setting, all else for itself.
std::string SettingOr(std::string_view value);
// A JSON text with such values filled in.
std::string FillSettings(std::string json);

}  // namespace engine
