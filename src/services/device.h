#pragma once

#include <functional>
#include <string>

// What the phone tells of itself.
struct Device {
  std::string model;
  int sdkLevel = 0;                  // of its system's programming interface
  std::string language = "English";  // that its owner reads, by its English name
  std::string locale = "en-US";      // the same by its code, with the country if it is known
  std::string uniqueId;              // made at random once, and kept
  int memoryMegabytes = 0;
  int processors = 0, megahertz = 0;   // cores, and how fast one runs at most
  std::function<int()> freeMegabytes;  // where the game keeps its files
  std::function<void()> openSettings;  // shows the screen with the phone's own settings
  // Shows an address in the browser or the store; false where there is none.
  std::function<bool(const std::string& address)> openAddress;
};

// That of this run. Here it is the computer; tests write what they need.
Device& device();
