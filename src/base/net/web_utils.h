#pragma once

#include <functional>

#include "game.h"

// Whether the device is really online, found out by one small request. Silence for 10 s is offline.
struct WebUtils {
  static Routine CheckInternet(std::function<void(bool)> callback);
};

class PingInternetConnected : public Component {
 public:
  // The same by a whole page.
  Routine CheckInternetConnection(std::function<void(bool)> callback);
};
