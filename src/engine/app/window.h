#pragma once

#include "engine/data/math.h"

struct SDL_Window;

namespace engine {

// The game's window, with an OpenGL ES 3 context that belongs to the main thread.
class Window {
 public:
  Window();  // throws NoDisplay
  ~Window();
  Window(const Window&) = delete;

  // Takes what the system reports since the last call: closed, hidden or shown, keyboard lost or won.
  // `wait`: up to a tenth of a second for something to happen.
  void HandleEvents(bool wait);
  Vec2 PixelSize() const;
  void Clear();
  void Show();  // what was drawn since Clear

 private:
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
};

}  // namespace engine
