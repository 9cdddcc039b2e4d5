/*
 * Holds the one running app and drives its frames: Run waits, where there is a window, for the
 * moment to begin, then Step does the world's part of each frame step and the actions registered
 * for it. Those actions stand in a table for the whole program, while clock, random numbers and
 * window live in Parts and end with the run. The free functions reach Parts through current:
 * without an app, Quit, AtVeryEnd, SetPaused and SetFocused do nothing, while Time and Dice throw.
 */
#include "engine/app/app.h"

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/app/focus.h"
#include "engine/app/frame_pace.h"
#include "engine/app/log.h"
#include "engine/data/random.h"
#include "engine/draw/window.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/scene/world.h"
#include "engine/time/time_passed.h"

namespace engine {
namespace {

// Counted from the last enumerator: Destruction is 15, which makes 16 steps. A step added after it
// would fall outside the arrays unless this line changes too.
constexpr int kFrameSteps = int(FrameStep::Destruction) + 1;
constexpr int kStartStages = int(StartStage::AfterFirstScene) + 1;

// What other parts of the program do in each frame and at the start.
using Actions = std::vector<void (*)()>;
struct Registered {
  Actions frame[kFrameSteps], start[kStartStages], paused;
  std::vector<void (*)(bool)> pause;
};
// The table is made on first use, so static initialisers of other files can register in whatever
// order they run.
Registered& registered() {
  static Registered registered;
  return registered;
}

// Each action has its own try, so one that throws is logged and the rest still run.
void RunAll(const Actions& actions) {
  for (void (*action)() : actions) {
    try {
      action();
    } catch (...) {
      LogCurrentException("app");
    }
  }
}

App* current = nullptr;
bool playing = false;

// The last time without frames, by TimePassed.
struct Break {
  double from = 0, seconds = 0;
};

struct Keyboard {
  bool isOurs = true;
};

}  // namespace

struct App::Parts {
  FolderLock folder;  // the last to go: all is saved by then
  AppOptions options;
  Clock clock;
  Random random;
  std::unique_ptr<Window> window;
  std::vector<std::function<void()>> atVeryEnd;
  bool paused = false, quitting = false;
};

App::App(AppOptions options) {
  if (current) throw std::logic_error("an app is running already");
  const uint64_t seed = options.seed ? options.seed : uint64_t(options.clock.utc().ticks);
  detail::BeginLogRun();
  SetFolders(options.dataFolder, options.cacheFolder, options.contentFolder);
  parts_.reset(
      new Parts{FolderLock(PersistentFolder()), options, Clock(options.clock), Random(seed), nullptr, {}});
  if (!options.headless) parts_->window = std::make_unique<Window>();
  // Set only after folder lock and window exist: if either throws, current is still null and
  // another App can be tried.
  current = this;
  playing = true;
  World::Current();
  for (int stage = 0; stage < kStartStages; ++stage) {
    // The first scene is loaded and switched to before this stage's actions run, so that they come
    // after it.
    if (StartStage(stage) == StartStage::AfterFirstScene && !options.firstScene.empty()) {
      LoadScene(options.firstScene);
      World::Current().ChangeScenes();
    }
    RunAll(registered().start[stage]);
  }
  // What the start took isn't part of the first frame.
  parts_->clock.SkipPause();
}

App::~App() {
  // The order matters: pausing saves the preferences, then objects hear of the quit and end, then
  // the per-run state goes, then the last actions run. The folder lock is still held through all
  // of it, since parts_ goes after this body and folder, its first member, is destroyed last.
  SetPaused(true);
  World::Current().TellQuit();
  playing = false;
  World::Current().End();
  detail::EndPerRun();
  for (const auto& action : parts_->atVeryEnd) {
    try {
      action();
    } catch (...) {
      LogCurrentException("app");
    }
  }
  detail::EndLogRun();
  current = nullptr;
}

// A time without frames was one away, whoever took it: the device slept, or the system held the program.
void App::Run() {
  constexpr double kAway = 2;  // seconds
  double last = TimePassed();
  while (!parts_->quitting) {
    // Read before waiting, because the events handled there may end the pause.
    const bool wasHidden = parts_->paused;  // then it is told already
    if (parts_->window) WaitForFrame();
    const double before = std::exchange(last, TimePassed());
    if (last - before > kAway && !wasHidden && !parts_->paused) {
      SetPaused(true);
      // SetPaused(true) has just noted the present moment; the break really began with the last
      // frame. With frames at 10 and 15 seconds, TimeAway then gives about 5 instead of almost 0.
      PerRun<Break>().from = before;
      SetPaused(false);
    }
    Step();
  }
}

// Takes what comes in at once: a press counts at the moment at which it was taken.
void App::WaitForFrame() {
  constexpr double kLook = 0.001;
  FramePace& pace = PerRun<FramePace>();
  parts_->window->HandleEvents(parts_->paused);
  while (!parts_->paused) {
    const double left = pace.NextFrame() - parts_->clock.RealTime();
    if (left <= 0) break;
    // Sleeps a millisecond at most, so events are taken at that pace even when the frame is still
    // far off.
    std::this_thread::sleep_for(std::chrono::duration<double>(std::min(left, kLook)));
    parts_->window->HandleEvents(false);
  }
  pace.FrameBegun(parts_->clock.RealTime());
}

void App::Step() {
  // Returns before the clock begins a frame and before the world is touched, so a paused app has
  // no frame time.
  if (parts_->paused) return RunAll(registered().paused);
  World& world = World::Current();
  world.ChangeScenes();
  parts_->clock.BeginFrame();
  detail::SetLogTime(parts_->clock.FrameRealTime());
  for (int i = 0; i < kFrameSteps; ++i) {
    switch (FrameStep(i)) {
      case FrameStep::FirstFrames:
      // First frames run twice, before Fixed and again after Late, so that objects made during the
      // frame can have theirs before Layout and Draw.
      case FrameStep::NewFirstFrames: world.RunFirstFrames(); break;
      case FrameStep::Fixed: world.RunFixedFrames(); break;
      case FrameStep::Frame: world.RunFrames(); break;
      case FrameStep::Late: world.RunLateFrames(); break;
      case FrameStep::Destruction: world.RemoveDestroyed(); break;
      default: break;
    }
    RunAll(registered().frame[i]);
  }
}

const AppOptions& App::options() const {
  return parts_->options;
}

App* App::Current() {
  return current;
}

bool IsPlaying() {
  return playing;
}

void Quit() {
  if (current) current->parts_->quitting = true;
}

void AtVeryEnd(std::function<void()> action) {
  if (current) current->parts_->atVeryEnd.push_back(std::move(action));
}

void SetPaused(bool paused) {
  // A repeated report ends here, so components and pause steps hear of changes only.
  if (!current || current->parts_->paused == paused) return;
  current->parts_->paused = paused;
  Break& away = PerRun<Break>();
  if (paused) {
    away.from = TimePassed();
  } else {
    away.seconds = TimePassed() - away.from;
    current->parts_->clock.SkipPause();
  }
  World::Current().TellPaused(paused);
  for (void (*action)(bool) : registered().pause) action(paused);
  // The system may end a hidden program without a word.
  if (paused) preferences().SaveNow();
}

double TimeAway() {
  return PerRun<Break>().seconds;
}

void SetFocused(bool focused) {
  // Without an app the test stops before PerRun is touched. The keyboard counts as ours at first,
  // so a first report of true tells nobody.
  if (!current || std::exchange(PerRun<Keyboard>().isOurs, focused) == focused) return;
  World::Current().TellFocused(focused);
}

bool IsFocused() {
  return PerRun<Keyboard>().isOurs;
}

bool AddFrameStep(FrameStep step, void (*action)()) {
  registered().frame[int(step)].push_back(action);
  return true;
}

bool AddStartStep(StartStage stage, void (*action)()) {
  registered().start[int(stage)].push_back(action);
  return true;
}

bool AddPausedStep(void (*action)()) {
  registered().paused.push_back(action);
  return true;
}

bool AddPauseStep(void (*action)(bool paused)) {
  registered().pause.push_back(action);
  return true;
}

Clock& Time() {
  if (!current) throw std::logic_error("there is no clock without an app");
  return current->parts_->clock;
}

Random& Dice() {
  if (!current) throw std::logic_error("there are no random numbers without an app");
  return current->parts_->random;
}

}  // namespace engine
