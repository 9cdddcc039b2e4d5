#pragma once

#include <functional>
#include <string>

// What the player lets the game do on a phone. A computer asks nobody: all is granted, and was before.
struct Permissions {
  using Answer = std::function<void(const std::string& result)>;  // the name of a ResultCodePermission

  bool isAnswered = true;  // the player has said yes or no, and isn't asked again
  // Asks for a permission by its name; the answer comes in a later frame.
  std::function<void(const std::string& permission, Answer)> request;
  std::function<void()> openAppSettings;  // shows the page on which answers can be changed
};

// Those of this run; tests answer for the player.
Permissions& permissions();
