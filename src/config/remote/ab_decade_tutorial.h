#pragma once

#include <string>

namespace Orvane {

// Whether the age that a player tells chooses the decades of the first songs.
struct ABDecadeTutorial {
  bool enabled = false;
  std::string url;
  int urlVersion = 0;

  // An experiment decides before the remote configuration.
  static ABDecadeTutorial GetCurrent();
};

}  // namespace Orvane
