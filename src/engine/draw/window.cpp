#include "engine/draw/window.h"

#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/frame_pace.h"
#include "engine/draw/device.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr Vec2 kFirstSize{720, 1280};
constexpr float kUsualDots = 96;       // to an inch, on a display that tells none
constexpr float kWidestShape = 0.75f;  // of a tablet; a wider display shows the view between bars

SDL_Window* madeByDevice = nullptr;  // by the device
SDL_Window* window = nullptr;        // the same while a run shows it

Vec2 WindowPixels() {
  int width = 1, height = 1;
  SDL_GL_GetDrawableSize(window, &width, &height);
  return {float(std::max(width, 1)), float(std::max(height, 1))};
}

// The screen of this run. Its shape is that of the window as the run begins.
struct Screen {
  Vec2 size = kFirstSize;  // rendered pixels
  Vec2 fullSize;           // before fewer or more were asked for
  Rect safeArea;           // without a size: all of it
  float dotsPerInch = 320;
  float shape = kFirstSize.x / kFirstSize.y;
  Vec2 fakeWindow;

  Screen() {
    if (!window) {
      if (const App* app = App::Current()) size = app->options().screen;
      shape = size.x / size.y;
      fullSize = size;
      return;
    }
    const Vec2 pixels = WindowPixels();
    shape = std::min(pixels.x / pixels.y, kWidestShape);
    size = fullSize = {std::floor(std::min(pixels.x, pixels.y * shape)), pixels.y};
    float dots = 0;
    const bool isKnown = !SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dots, nullptr, nullptr);
    dotsPerInch = isKnown && dots > 0 ? dots : kUsualDots;
  }
};

Screen& screen() {
  return PerRun<Screen>();
}

std::string title;

std::vector<void (*)(const SDL_Event&)>& handlers() {
  static std::vector<void (*)(const SDL_Event&)> handlers;
  return handlers;
}

// The greatest rectangle of the view's shape in the middle of the window, from its upper left.
Rect ViewIn(Vec2 size) {
  const float width = std::min(size.x, size.y * screen().shape), height = width / screen().shape;
  return {(size.x - width) / 2, (size.y - height) / 2, width, height};
}

Vec2 WindowSize() {
  if (!window) return screen().fakeWindow.x > 0 ? screen().fakeWindow : screen().size;
  int width = 1, height = 1;
  SDL_GetWindowSize(window, &width, &height);
  return {float(std::max(width, 1)), float(std::max(height, 1))};
}

// Pictures a second; 0 where the display tells none.
float ToldRefreshRate() {
  SDL_DisplayMode mode;
  if (!window || SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode)) return 0;
  return float(mode.refresh_rate);
}

std::chrono::steady_clock::time_point lastFrame;

void DrawFrame() {
  if (!window) {
    Frame::Look();
    return;
  }
  Device::SetScreenSize(int(screen().size.x), int(screen().size.y));
  FramePace& pace = PerRun<FramePace>();
  if (Frame::DrawIfChanged()) {
    const Vec2 pixels = WindowPixels();
    if (pace.IsLate()) Device::Finish();  // what the card needs counts, too
    pace.PictureDrawn(Time().RealTime());
    Device::Present(ViewIn(pixels), int(pixels.y));
    if (Device::HasPace()) {
      const float rate = ToldRefreshRate();
      pace.PictureShown(Time().RealTime(), rate > 0 ? 1 / double(rate) : 0);
      lastFrame = std::chrono::steady_clock::now();
      return;
    }
  }
  pace.PictureShown(Time().RealTime(), 0);
  // Nobody else sets the pace where nothing new is shown, or on a display that has none.
  const auto next = lastFrame + std::chrono::nanoseconds(int64_t(1e9 / double(DisplayRefreshRate())));
  std::this_thread::sleep_until(next);
  lastFrame = std::max(next, std::chrono::steady_clock::now() - std::chrono::milliseconds(2));
}

[[maybe_unused]] const bool draws = AddFrameStep(FrameStep::Draw, DrawFrame);

}  // namespace

Window::Window() {
  if (!Device::Open(true)) throw NoDisplay(SDL_GetError());
  window = madeByDevice;
  SDL_ShowWindow(window);
}

Window::~Window() {
  SDL_HideWindow(window);
  window = nullptr;
}

void Window::HandleEvents(bool wait) {
  if (wait) SDL_WaitEventTimeout(nullptr, 100);
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) Quit();
    if (event.type == SDL_APP_LOWMEMORY) LowMemory().Raise();
    if (event.type == SDL_WINDOWEVENT) {
      switch (event.window.event) {
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED: SetPaused(true); break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED: SetPaused(false); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: SetFocused(false); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: SetFocused(true); break;
        default:  // a new size, or a part that lay under another window
          Frame::Forget();
          break;
      }
    }
    for (const auto handler : handlers()) handler(event);
  }
}

void RaiseWindow() {
  if (!window) return;
  SDL_ShowWindow(window);
  SDL_RestoreWindow(window);
  SDL_RaiseWindow(window);
}

bool AddWindowEventHandler(void (*handler)(const SDL_Event& event)) {
  handlers().push_back(handler);
  return true;
}

namespace detail {

SDL_Window* MakeWindow(bool visible) {
  Vec2 size = kFirstSize;
  SDL_Rect area;
  if (visible && SDL_GetDisplayUsableBounds(0, &area) == 0 && area.h > 0) {
    // Nearly as high as the desktop; a phone's or tablet's whole display.
    size = area.h > area.w ? Vec2{float(area.w), float(area.h)}
                           : Vec2{float(area.h) * 0.9f * kFirstSize.x / kFirstSize.y, float(area.h) * 0.9f};
  }
  madeByDevice =
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x),
                       int(size.y), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  return madeByDevice;
}

}  // namespace detail

Vec2 ScreenSize() {
  return screen().size;
}
Rect SafeArea() {
  const Screen& s = screen();
  return s.safeArea.width > 0 ? s.safeArea : Rect{0, 0, s.size.x, s.size.y};
}
Vec2 FullScreenSize() {
  return screen().fullSize;
}

float DotsPerInch() {
  return screen().dotsPerInch;
}

float DisplayRefreshRate() {
  const float rate = ToldRefreshRate();
  return rate > 0 ? rate : 60;
}

void SetRenderSize(int width, int height) {
  Screen& s = screen();
  const Vec2 size{float(std::clamp(width, 1, 8192)), float(std::clamp(height, 1, 8192))};
  const Vec2 change{size.x / s.size.x, size.y / s.size.y};
  s.safeArea = {s.safeArea.x * change.x, s.safeArea.y * change.y, s.safeArea.width * change.x,
                s.safeArea.height * change.y};
  s.dotsPerInch *= change.y;
  s.size = size;
}

void SetFakeScreen(Vec2 size, Rect safeArea, float dotsPerInch, Vec2 fakeWindow) {
  Screen& s = screen();
  s.size = s.fullSize = size;
  s.shape = size.x / size.y;
  s.safeArea = safeArea;
  s.dotsPerInch = dotsPerInch;
  s.fakeWindow = fakeWindow;
}

void SetWindowTitle(std::string_view text) {
  title = text;
  if (window) SDL_SetWindowTitle(window, title.c_str());
}

Vec2 WindowToScreen(Vec2 point) {
  const Rect view = ViewIn(WindowSize());
  return {(point.x - view.x) / view.width * screen().size.x,
          (view.Top() - point.y) / view.height * screen().size.y};
}

bool SaveScreenshot(const std::string& path) {
  if (!Device::Open(false)) return false;
  const int width = int(screen().size.x), height = int(screen().size.y);
  Device::SetScreenSize(width, height);
  Frame::Paint();  // once before, so that what stands still is known to
  Frame::Draw();
  const std::string png = EncodePng(width, height, Device::ReadScreen());
  return !png.empty() && WriteFile(path, png);
}

}  // namespace engine
