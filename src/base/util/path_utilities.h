#pragma once

#include <string>
#include <string_view>

struct PathUtilities {
  // Without double quotes, commas and percent signs, and without blanks at its ends.
  static std::string ValidatePath(std::string_view path);
  // Of a "file://" address; anything else is a path already.
  static std::string GetPathOfFile(std::string_view url);
  // The name under which a downloaded file is cached: the last part of the address without ".txt", with "_"
  // for "?", "=" and "&", then "_" and the version where there is one.
  static std::string GetFileNameInUrl(std::string_view url, std::string_view version);
};
