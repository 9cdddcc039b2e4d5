#pragma once

#include <functional>

#include "game.h"

// Explains the kinds of tiles that a player meets for the first time: 1 slides, 2 companions, 3 big tiles.
class NewTileCards : public Component {
 public:
  virtual void ShowTut(int kind, std::function<void()> closed) = 0;        // before the song
  virtual void ShowActionTut(int kind, std::function<void()> closed) = 0;  // one was missed, and waits
};
