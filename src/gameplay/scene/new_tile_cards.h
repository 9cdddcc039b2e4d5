#pragma once

#include <functional>

#include "game.h"

// Explains the kinds of tiles that a player meets for the first time: 1 slides, 2 companions, 3 big tiles.
class NewTileCards : public Component {
 public:
  virtual void ShowTut(int kind, std::function<void()> closed) = 0;        // before the song
  virtual void ShowActionTut(int kind, std::function<void()> closed) = 0;  // one was missed, and waits
};

// What some players get in its place, and in place of the forgiven misses: 0 is the card of the first song.
class ExperimentTutorial : public Component {
 public:
  virtual void ShowTut(int state, std::function<void()> closed) = 0;
  virtual bool CheckShowHandTut() = 0;  // shows what was missed, and lets the play go on
};
