/*
 * Turns SDL's window events into calls of the input functions, with points converted to screen
 * points. The left mouse button acts as one more finger, and key names and typed text go on as
 * they come. Handle keeps nothing between events and is registered while the program's statics are
 * set up.
 */
#include <SDL.h>

#include "engine/draw/screen.h"
#include "engine/draw/window.h"
#include "engine/input/clipboard.h"
#include "engine/input/touch.h"

namespace engine {
namespace {

// Touch ids are cut to 0 to 255 below, so -1 never meets one.
constexpr int kMouse = -1;

void Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      // SDL may report a touch as a mouse event too, which would press twice.
      if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT) {
        FingerDown(kMouse, WindowToScreen({float(event.button.x), float(event.button.y)}));
      }
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID && event.motion.state & SDL_BUTTON_LMASK) {
        FingerMove(kMouse, WindowToScreen({float(event.motion.x), float(event.motion.y)}));
      }
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT) FingerUp(kMouse);
      break;
    case SDL_MOUSEWHEEL:
      WheelTurned(WindowToScreen({float(event.wheel.mouseX), float(event.wheel.mouseY)}),
                  event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION: {
      int width = 1, height = 1;
      if (SDL_Window* window = SDL_GetWindowFromID(event.tfinger.windowID)) {
        SDL_GetWindowSize(window, &width, &height);
      }
      // SDL gives touches as fractions of the window: 0.5 of a width of 800 is 400.
      const Vec2 point = WindowToScreen({event.tfinger.x * float(width), event.tfinger.y * float(height)});
      const int finger = int(event.tfinger.fingerId & 0xff);
      event.type == SDL_FINGERDOWN ? FingerDown(finger, point) : FingerMove(finger, point);
      break;
    }
    case SDL_FINGERUP: FingerUp(int(event.tfinger.fingerId & 0xff)); break;
    case SDL_KEYDOWN:
      // Leaves before KeyDown, so that pasting isn't reported as the key V as well.
      if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & KMOD_CTRL)) {
        TextTyped(Clipboard());
        break;
      }
      // Held keys repeat, which only typing wants.
      if (!event.key.repeat || event.key.keysym.sym == SDLK_BACKSPACE) {
        KeyDown(SDL_GetKeyName(event.key.keysym.sym));
      }
      break;
    case SDL_KEYUP: KeyUp(SDL_GetKeyName(event.key.keysym.sym)); break;
    case SDL_TEXTINPUT: TextTyped(event.text.text); break;
    default: break;
  }
}

[[maybe_unused]] const bool handles = AddWindowEventHandler(Handle);

}  // namespace
}  // namespace engine
