#pragma once

#include <string>

#include "config/text/localization.h"

// A language in its own words: "Tiếng Việt".
inline std::string OwnNameOf(const std::string& language) {
  return Localization::Get("In" + language, language, false, false);
}
