#pragma once

#include "engine/ui/ui_rect.h"
#include "game.h"

// A letter of the word.
struct HuntedKey {
  std::string letter;
  bool isFound = false;

  // Missing ones are only a breath.
  std::string Text() const { return isFound ? letter : "<color=#00000050>" + letter + "</color>"; }
};

// A word as a row of piano keys, no wider than its rectangle.
class WordKeys : public Component {
 public:
  Ref<SceneObject> key;  // the first one
  float spacing = 6;
  void Show(const std::vector<HuntedKey>& word);
};
