#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/bus/question.h"
#include "engine/sound/clip.h"

// What the game's sounds ask of the screens and services above them. They fill in their answers when the game
// starts; until then these hold: no screen, no imported song, and a content service that has nothing.
struct AudioQuestions {
  Question<std::string()> openScreen = [] { return std::string(); };  // its name
  // Songs are played on the open screen, or soon, and no result lies over them.
  Question<bool()> isFieldOpen = [] { return false; };
  Question<int()> openPages = [] { return 0; };  // how many lists lie over the screen or home's tab
  // The uppermost last.
  Question<std::vector<uint64_t>()> openPopups = [] { return std::vector<uint64_t>(); };
  // Of the song now chosen, in seconds, as it was stored with its notes.
  Question<std::optional<float>()> importedSongLength = [] { return std::nullopt; };
  // Fetches the sound of a song by its content id, or a piece of it to choose by; one of the two is called in
  // the end.
  using Fetched = std::function<void(const Ref<AudioClip>&)>;
  using Failed = std::function<void(const std::string& error)>;
  Question<void(const std::string& qrdId, bool isPreview, Fetched, Failed)> fetchContentSound =
      [](auto&&, bool, auto&&, const Failed& failed) { failed("there is no content service"); };
};

// Those of this run.
AudioQuestions& AskedByAudio();
