#pragma once

#include <string_view>

namespace Orvane::ActionSystem {

// Where an action came from.
struct ActionFrom {
  static constexpr const char* LOCAL_NOTIFICATION = "ln";
  static constexpr const char* PUSH_NOTIFICATION = "pn";
  static constexpr const char* INGAME_POPUP = "igpopup";
  static constexpr const char* DEEPLINK = "deeplink";

  // Whether that started a song which counts as an action's; links don't.
  static bool IsFromActionSystem(std::string_view placement) {
    for (const char* source : {LOCAL_NOTIFICATION, PUSH_NOTIFICATION, INGAME_POPUP}) {
      if (placement.find(source) != placement.npos) return true;
    }
    return false;
  }
};

}  // namespace Orvane::ActionSystem
