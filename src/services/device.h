#pragma once

#include <string>

// What the phone tells of itself.
struct Device {
  std::string model;
  int sdkLevel = 0;                  // of its system's programming interface
  std::string language = "English";  // that its owner reads, by its English name
  std::string uniqueId;              // made at random once, and kept
};

// That of this run. Here it is the computer; tests write what they need.
Device& device();
