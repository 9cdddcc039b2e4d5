#pragma once

#include <algorithm>
#include <cctype>
#include <string_view>

// Whether a name that was set from afar may become part of a path.
inline bool IsAssetName(std::string_view name, bool mayHaveFolders = false) {
  return !name.empty() && std::all_of(name.begin(), name.end(), [=](unsigned char c) {
    return (c < 128 && std::isalnum(c)) || c == '_' || c == '-' || (c == '/' && mayHaveFolders);
  });
}
