#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

struct UriExtensions {
  // The name=value pairs of an address, the values as they stand there. None when a name comes twice.
  static std::optional<std::map<std::string, std::string>> ParseQueryString(std::string_view uri);
};
