/*
 * Picks the name=value pairs out of an address, each from a '?' or '&' to the next one, after
 * cutting off the fragment.
 */
#include "engine/net/uri_extensions.h"

namespace {
bool IsWordLetter(unsigned char c) {
  return std::isalnum(c) || c == '_' || c >= 0x80;
}
}  // namespace

std::optional<std::map<std::string, std::string>> UriExtensions::ParseQueryString(std::string_view uri) {
  uri = uri.substr(0, uri.find('#'));
  std::map<std::string, std::string> pairs;
  for (size_t at = uri.find_first_of("?&"); at != uri.npos; at = uri.find_first_of("?&", at + 1)) {
    const std::string_view pair = uri.substr(at + 1, uri.find_first_of("?&", at + 1) - at - 1);
    const size_t equals = pair.find('=');
    // Skips a pair without '=', or with nothing on one side of it. From "?a=1&b=&c=x=y#z" come a
    // as "1" and c as "x=y".
    if (equals == pair.npos || equals + 1 == pair.size() || equals == 0 || !IsWordLetter(pair[0])) continue;
    const std::string_view name = pair.substr(0, equals);
    const auto fits = [](char c) { return c == '.' || IsWordLetter(c); };
    if (!std::all_of(name.begin(), name.end(), fits)) continue;
    if (!pairs.emplace(name, pair.substr(equals + 1)).second) return std::nullopt;
  }
  return pairs;
}
