/*
 * Works on paths and addresses as plain text, without touching a file.
 */
#include "base/util/path_utilities.h"

#include "engine/data/text.h"

std::string PathUtilities::ValidatePath(std::string_view path) {
  std::string clean(path);
  std::erase_if(clean, [](char c) { return c == '"' || c == ',' || c == '%'; });
  return std::string(engine::Trim(clean));
}

std::string PathUtilities::GetPathOfFile(std::string_view url) {
  constexpr std::string_view kScheme = "file://";
  return std::string(url.starts_with(kScheme) ? url.substr(kScheme.size()) : url);
}

std::string PathUtilities::GetFileNameInUrl(std::string_view url, std::string_view version) {
  // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole address is the
  // name.
  std::string name(url.substr(url.rfind('/') + 1));
  // Starting over also catches a ".txt" that a removal has just joined together.
  for (size_t at; (at = name.find(".txt")) != std::string::npos;) name.erase(at, 4);
  for (char& c : name) {
    if (c == '?' || c == '=' || c == '&') c = '_';
  }
  if (!version.empty()) name.append("_").append(version);
  return name;
}
