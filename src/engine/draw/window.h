#pragma once

#include "engine/data/math.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

// The game's window. One serves all runs of a process.
class Window {
 public:
  Window();  // throws NoDisplay
  ~Window();
  Window(const Window&) = delete;

  // Takes what the system reports since the last call: closed, hidden or shown, keyboard lost or won, and
  // whatever the handlers below make of it. `wait`: up to a tenth of a second for something to happen.
  void HandleEvents(bool wait);
};

// For the whole program: each event of the window also goes to `handler`. Call it from a static initialiser.
bool AddWindowEventHandler(void (*handler)(const SDL_Event& event));

// Brings the window back to the player, from wherever it was hidden; none without one.
void RaiseWindow();

namespace detail {
// For the device as it opens.
SDL_Window* MakeWindow(bool visible);
}  // namespace detail

}  // namespace engine
