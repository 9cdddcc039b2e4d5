#pragma once

#include <functional>
#include <optional>

#include "engine/data/json.h"

// The file of the profile. Killed at any moment, the game finds the old state or the new one.
struct ProfileFile {
  // What was saved last, else what was saved before that; none for a new player. A file that can't be read is
  // kept aside.
  static std::optional<engine::Json> Load();
  // Waits for the disk.
  static bool Save(const engine::Json& profile);
  // Doesn't; `failed` is called in a later frame.
  static void SaveInBackground(const engine::Json& profile, std::function<void()> failed);
  static bool IsSaving();  // some state waits for the disk
};
