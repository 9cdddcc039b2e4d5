#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"
#include "engine/time/clock.h"

namespace engine {

class Random;

struct AppOptions {
  std::string dataFolder;     // what must last; empty: the system's folder for it
  std::string cacheFolder;    // what may go; empty: the system's, or inside a given dataFolder
  std::string contentFolder;  // the game's own files; empty: found beside the program or in its source tree
  std::string firstScene;     // empty: none
  bool headless = false;      // without window and sound device
  Vec2 screen{720, 1280};     // what a run without a window says of itself
  uint64_t seed = 0;          // 0: from the time
  Clock::Source clock = Clock::SystemSource();
  std::string network =
      {};  // plays as if there were "none", a "carrier" or a "local" one; empty: what there is
};

// The parts of a frame, in their order.
enum class FrameStep {
  Input,
  MainQueue,
  DelayedCalls,
  Bus,
  FirstFrames,
  Fixed,
  Frame,
  Routines,
  Tweens,
  Animation,
  Late,
  NewFirstFrames,
  Layout,
  Draw,
  EndOfFrame,
  Destruction,
};

// The moments of the start.
enum class StartStage { ProgramEntered, TypesDescribed, WindowOpen, BeforeFirstScene, AfterFirstScene };

// Thrown by App where there is no display to open a window on.
class NoDisplay : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One run of the game. There is one at a time; the next one in the same process starts from nothing.
class App {
 public:
  explicit App(AppOptions options);  // throws FolderInUse where another game has its folder
  ~App();                            // tells everybody (paused, quit), then destroys all objects

  // Runs frames until the window is closed or Quit is called.
  void Run();
  // One frame; while the app is paused only its paused steps.
  void Step();

  const AppOptions& options() const;
  static App* Current();

 private:
  friend Clock& Time();
  friend Random& Dice();
  friend void SetPaused(bool paused);
  friend void SetFocused(bool focused);
  friend void Quit();
  friend void AtVeryEnd(std::function<void()> action);
  void WaitForFrame();
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// True from the start until the app begins to close.
bool IsPlaying();
// Ends the run after this frame.
void Quit();
// Runs after everybody has saved and gone, while no other game can have the folders yet. Only files, JSON and
// the log are still there.
void AtVeryEnd(std::function<void()> action);
// What the window's system reports, and what tests play: hidden or shown, keyboard lost or won.
void SetPaused(bool paused);
void SetFocused(bool focused);

// Calls `action` in each frame at the end of that step, or at a moment of the start. Both are for the whole
// program: call them from a static initialiser.
bool AddFrameStep(FrameStep step, void (*action)());
bool AddStartStep(StartStage stage, void (*action)());
// The same for each time that the app is hidden or shown again, after the components were told.
bool AddPauseStep(void (*action)(bool paused));
// In place of frames while the app is paused, some ten times a second: no routine runs then, and nobody hears
// of time.
bool AddPausedStep(void (*action)());

// The one T of this run, made on first use and gone with the run. All class-wide state lives in such.
template <class T>
T& PerRun();

namespace detail {
template <class T>
inline constinit void* perRun = nullptr;
void KeepPerRun(void*& slot, void* value, void (*destroy)(void*));
// For the app, at its very end: destroys them all, the newest first.
void EndPerRun();
}  // namespace detail

template <class T>
T& PerRun() {
  void*& slot = detail::perRun<T>;
  if (!slot) detail::KeepPerRun(slot, new T(), [](void* value) { delete static_cast<T*>(value); });
  return *static_cast<T*>(slot);
}

}  // namespace engine
