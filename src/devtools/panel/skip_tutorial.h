#pragma once

#include <array>
#include <memory>

class ConfigSongDataItem;

// Brings a new player behind the first lessons in one step: with two songs played, and all events sent that
// the way through the lessons would have sent.
struct SkipTutorial {
  using Songs = std::array<std::shared_ptr<ConfigSongDataItem>, 2>;

  static bool& isSkipped();  // in this run
  // Ends on the home screen. False, with nothing changed, where there are no two songs for it.
  static bool Skip();
  static bool SkipTutNoMainMenu();
};

struct EventForSkipTutorial {
  static void MakeUpEvents(const SkipTutorial::Songs& unlockedSongs);
};
