/*
 * Returns a file that starts with "MThd", the mark of MIDI, as it is, and opens another with the
 * key and salt from the project's settings.
 */
#include "kit/chart_file.h"

#include "charts/chart_key.h"
#include "engine/data/crypto.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"

std::optional<std::string> ReadChartFile(const std::string& file, const std::string& project) {
  auto bytes = engine::ReadFile(file);
  // A file that can't be read leaves here too, as none.
  if (!bytes || bytes->starts_with("MThd")) return bytes;
  const engine::Settings settings({project + "/assets/config/settings.json"});
  const auto salt = engine::FromHex(settings.Get("midiSalt"));
  return ChartKey(settings.Get("midiKey"), salt.value_or("")).Open(*bytes);
}
