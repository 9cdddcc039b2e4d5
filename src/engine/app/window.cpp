/*
 * Opens the SDL window with its OpenGL ES context and turns what the system reports into Quit,
 * SetPaused and SetFocused. What is drawn goes between Clear and Show.
 */
#include "engine/app/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/app/app.h"

namespace engine {
namespace {

// A phone's 9:16, as large as fits most desktops.
constexpr int kWidth = 540, kHeight = 960;
constexpr Colour kInk{0x0E / 255.0f, 0x0B / 255.0f, 0x1F / 255.0f};

}  // namespace

Window::Window() {
  if (SDL_Init(SDL_INIT_VIDEO)) throw NoDisplay(SDL_GetError());
  // SDL reads these when it creates the window and the context, so they come before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  window_ = SDL_CreateWindow("Brasswick", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, kWidth, kHeight,
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (window_) context_ = SDL_GL_CreateContext(window_);
  if (!context_) {
    // Copied before the clean-up, whose calls could replace it. The destructor doesn't run for a
    // constructor that throws, so everything is undone here.
    const std::string error = SDL_GetError();
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw NoDisplay(error);
  }
  SDL_GL_SetSwapInterval(1);
}

Window::~Window() {
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::HandleEvents(bool wait) {
  // Without an event to fill, SDL leaves what arrived in the queue, for the loop below to take.
  if (wait) SDL_WaitEventTimeout(nullptr, 100);
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) Quit();
    if (event.type != SDL_WINDOWEVENT) continue;
    switch (event.window.event) {
      case SDL_WINDOWEVENT_HIDDEN:
      case SDL_WINDOWEVENT_MINIMIZED:
        SetPaused(true);
        break;
      case SDL_WINDOWEVENT_SHOWN:
      case SDL_WINDOWEVENT_RESTORED:
        SetPaused(false);
        break;
      case SDL_WINDOWEVENT_FOCUS_LOST:
        SetFocused(false);
        break;
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        SetFocused(true);
        break;
    }
  }
}

Vec2 Window::PixelSize() const {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  return {float(width), float(height)};
}

void Window::Clear() {
  // Asked for each frame because the window can be resized. A dense display has more pixels than
  // the nominal size: 540 x 960 at a scale of 2 gives 1080 x 1920.
  const Vec2 size = PixelSize();
  glViewport(0, 0, int(size.x), int(size.y));
  glClearColor(kInk.r, kInk.g, kInk.b, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Window::Show() {
  SDL_GL_SwapWindow(window_);
}

}  // namespace engine
