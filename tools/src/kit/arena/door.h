#pragma once

#include <functional>
#include <optional>
#include <string>

#include "kit/arena/service.h"

namespace arena {

// Where `tools/arena do` reaches the arena that runs: a socket in its folder, for this machine's user alone.
class Door {
 public:
  explicit Door(const std::string& folder);
  ~Door();
  // Answers who stands there, and never waits for anybody to come.
  void Open(const std::function<std::string(const Words&)>& answer) const;
  // The answer of the arena of that folder; none where it doesn't run.
  static std::optional<std::string> Ask(const std::string& folder, const Words& words);

 private:
  int socket_ = -1;
};

}  // namespace arena
