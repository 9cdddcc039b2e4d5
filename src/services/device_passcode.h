#pragma once

#include <functional>
#include <string>

#include "engine/time/event.h"

// The lock of the player's own device, which a game may ask for. A computer has none that it could: the
// stand-in says so.
struct DevicePasscode {
  static constexpr const char* SUCCESS = "success";
  // Answers that fail contain one of these, or say something else.
  static constexpr const char* PASSCODE_NOT_SET = "Passcode not set";
  static constexpr const char* CANCELED = "Canceled by user";

  std::function<bool()> IsTouchIDSetup = [] { return false; };  // there is a lock
  std::function<void()> EvaluatePolicy;                         // asks for it; the answer comes later
  engine::Event<std::string> onEvaluatePolicyFinished;

  DevicePasscode();
};

// That of this run; tests answer for the player.
DevicePasscode& devicePasscode();
