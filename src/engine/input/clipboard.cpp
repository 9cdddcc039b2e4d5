#include "engine/input/clipboard.h"

#include <SDL.h>

#include <memory>

#include "engine/app/app.h"

namespace engine {
namespace {

// Without a window there is nobody to share it with.
struct OwnClipboard {
  std::string text;
};

}  // namespace

std::string Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return PerRun<OwnClipboard>().text;
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void SetClipboard(const std::string& text) {
  if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_SetClipboardText(text.c_str()) != 0)
    PerRun<OwnClipboard>().text = text;
}

}  // namespace engine
