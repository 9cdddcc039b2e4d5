#pragma once

#include "services/analytics_sinks.h"

// What the attribution service tells of the player's way here.
struct AppsFlyerCallback {
  // Follows a link by what stood in it: "type", then "path" or "songID".
  static void ProcessDeepLink(const TextMap& values);
};
