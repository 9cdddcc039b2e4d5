/*
 * Finds the colour of a song label in a table built from the "label:colour" entries of the
 * configuration. A label without an entry gets the default colour.
 */
#include "online/lobby/label_config.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/app.h"
#include "engine/data/colour.h"
#include "engine/data/text.h"

namespace {

struct LabelColours {
  Colour defaultColor = *ParseColour("#2B85D1");
  std::map<std::string, Colour> labelColors;

  LabelColours() {
    std::vector<std::pair<std::string, std::string>> entries;
    for (const std::string& entry : ConfigManager::Instance()->configsFrb->songLabelConfig) {
      // Entries with fewer than two parts are skipped, and parts after the second are ignored.
      const std::vector<std::string> parts = Split(entry, ':');
      if (parts.size() >= 2) entries.emplace_back(parts[0], parts[1]);
    }
    // The default is settled in a pass of its own, because the next loop falls back on it for
    // unreadable colours, wherever "default" stands in the list.
    for (const auto& [label, colour] : entries) {
      if (label != "default") continue;
      defaultColor = ParseColour(colour).value_or(defaultColor);
      break;
    }
    for (const auto& [label, colour] : entries) {
      // emplace keeps the first colour if a label is listed twice.
      labelColors.emplace(label, ParseColour(colour).value_or(defaultColor));
    }
  }
};

}  // namespace

engine::Colour LabelConfig::GetLabelColor(const std::string& label) {
  const LabelColours& all = PerRun<LabelColours>();
  const auto found = all.labelColors.find(label);
  return found == all.labelColors.end() ? all.defaultColor : found->second;
}
