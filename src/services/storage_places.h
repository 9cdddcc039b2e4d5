#pragma once

#include <functional>
#include <string>
#include <vector>

// Where the player's own files can lie.
struct StoragePlaces {
  // The device's own storage, then drives that are plugged in. Absolute paths without "/" at the end.
  std::function<std::vector<std::string>()> drives;
  // What the system calls its folders for music and downloads, as paths below the first drive: "Musik".
  std::function<std::vector<std::string>()> musicFolders;
};

// Those of this run. Here it is the computer; tests and samples have their own.
StoragePlaces& storagePlaces();
