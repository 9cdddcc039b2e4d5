#pragma once

#include <map>
#include <string>

#include "navigation/project_constants.h"

namespace quillet::sv2 {

// Which screens and popups are templates of the view stack, and where those lie.
struct InfoPrefabs {
  static constexpr const char* path = "templates/StateView/Popups/";
  static const std::map<Scenes, std::string>& ScenesMapper();
};

}  // namespace quillet::sv2

using quillet::sv2::InfoPrefabs;
