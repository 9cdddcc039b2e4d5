#pragma once

#include <functional>
#include <optional>
#include <string>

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
  // Calls in a later frame, once the newest state that was to be saved is on the disk, or one after it.
  static void WhenSaved(std::function<void()> saved);

  // The same, and the state before it is this one, too: nothing older comes back, even where a file is
  // damaged.
  static bool SaveForGood(const engine::Json& profile);
  static void SaveForGoodInBackground(engine::Json profile, std::function<void(bool isSaved)> done);

  // ---- Profiles of others who play here, each with its own file. An owner is a checked id.

  static std::optional<engine::Json> LoadAside(const std::string& owner);
  static bool SaveAside(const std::string& owner, const engine::Json& profile);
};
