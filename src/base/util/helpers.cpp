/*
 * Reads numbers and file types out of addresses, checks the clip lists of songs and turns hex text
 * into a colour. Bad input leads to a log entry or a fallback value.
 */
#include "base/util/helpers.h"

#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/net/uri_extensions.h"

int32_t Helpers::GetParamValueInUrl(std::string_view url, std::string_view name) {
  std::string failure;
  if (url.find("://") == url.npos) {
    failure = "not an absolute address: " + std::string(url);
  } else if (const auto pairs = UriExtensions::ParseQueryString(url); !pairs) {
    failure = "a name comes twice in " + std::string(url);
  } else if (const auto found = pairs->find(std::string(name)); found == pairs->end()) {
    failure = "no \"" + std::string(name) + "\" in " + std::string(url);
  } else {
    const std::optional<int64_t> value = ParseInt(found->second);
    // Narrowing must give the same number back, so 3000000000 is refused. A parameter that really
    // is -1 looks like a failure to the caller, though without the warning.
    if (value && *value == int32_t(*value)) return int32_t(*value);
    failure = "not a number: " + found->second;
  }
  LogWarning(failure);
  return -1;
}

std::string Helpers::ProcessURL(std::string_view url, std::string& compressionType) {
  compressionType.clear();
  const auto pairs = UriExtensions::ParseQueryString(url);
  if (!pairs || !pairs->count("type")) return std::string(url);
  compressionType = pairs->at("type");
  // Everything from the last dot on is replaced, the query with it: "song.mp3?type=ogg" becomes
  // "song.ogg".
  return std::string(url.substr(0, url.rfind('.'))) + "." + compressionType;
}

void Helpers::ValidateSongConfig(std::span<const std::pair<std::string, std::string>> songs,
                                 std::string_view fileName) {
  for (const auto& [name, clips] : songs) {
    for (const std::string& piece : Split(clips, ';')) {
      // The check goes on after a bad piece, so one song may be logged several times.
      if (ParseNumber(piece)) continue;
      LogError("[Editor] Error parse str_SongClip: " + name + "\n" + std::string(fileName));
    }
  }
}

Colour32 Helpers::ColorFromHex(std::string_view text) {
  uint8_t parts[4] = {};
  // Two digits make one part: "FF8000" gives 255, 128, 0 and leaves the fourth at 0. A single
  // digit left at the end isn't read, and a pair that isn't hex leaves its part at 0.
  for (size_t i = 0; i < 4 && i * 2 + 1 < text.size(); ++i) {
    if (const std::optional<std::string> byte = FromHex(text.substr(i * 2, 2)))
      parts[i] = uint8_t((*byte)[0]);
  }
  return {parts[0], parts[1], parts[2], parts[3]};
}
