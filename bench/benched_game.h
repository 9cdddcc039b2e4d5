/*
 * Runs the whole game inside a benchmark and times its frames one by one. Start makes the App and
 * takes its first two steps; then LongestUntil and LongestFor drive it through Frame, while a
 * caller can follow the scene stack with IsShown, Scene and CanBegin. One App lives at a time, and
 * the data folder stays until the BenchedGame ends.
 */
#pragma once

#include <unistd.h>

#include "engine/app/app.h"
#include "engine/draw/device.h"
#include "engine/files/files.h"
#include "engine/time/clock.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "own_time.h"

// The game as a player starts it, drawing into memory, on a fresh folder. Frames count by the main thread's
// own time.
class BenchedGame {
 public:
  explicit BenchedGame(std::string network = "none")
      : folder_("/tmp/brasswick-bench-" + std::to_string(getpid())), network_(std::move(network)) {
    // The 0 keeps a value that is already set, so another driver can be chosen from outside.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    Device::Open(true);  // takes as long as the system's drivers do
    Start();
  }
  ~BenchedGame() {
    app_.reset();
    DeleteFolder(folder_);
  }

  void Start() {
    // The old app goes first, outside the measured span. The folder isn't cleared, so a second
    // Start finds what the first one left there.
    app_.reset();
    beforeLogo = Milliseconds();
    app_ = std::make_unique<App>(
        AppOptions{.dataFolder = folder_, .firstScene = "IntroScene", .network = network_});
    app_->Step();
    app_->Step();
    beforeLogo = Milliseconds() - beforeLogo;
  }

  // In milliseconds.
  double Frame() {
    const double begun = Milliseconds();
    app_->Step();
    return Milliseconds() - begun;
  }
  // The longest frame until that holds.
  double LongestUntil(const std::function<bool()>& holds, double seconds = 60) {
    // When the limit is reached, the longest frame so far is returned without an error.
    const double end = Time().RealTime() + seconds;
    double longest = 0;
    while (!holds() && Time().RealTime() < end) longest = std::max(longest, Frame());
    return longest;
  }
  double LongestFor(double seconds) {
    return LongestUntil([] { return false; }, seconds);
  }

  static bool IsShown(const char* screen) {
    const auto stack = SSSceneManager::Instance();
    return stack && stack->IsSceneActive(screen);
  }
  static GamePlaySceneController* Scene() {
    const auto stack = SSSceneManager::Instance();
    return stack ? dynamic_cast<GamePlaySceneController*>(stack->GetController("GamePlay")) : nullptr;
  }
  static bool CanBegin() {
    return Scene() && Scene()->StartTile() && Scene()->StartTile()->CheckConditionToStart();
  }

  static double Megabytes() {
    const std::optional<std::string> sizes = ReadFile("/proc/self/statm");
    // The second number in statm is the resident size in pages: 25,000 pages of 4,096 bytes give
    // 102.4.
    const size_t resident = sizes ? sizes->find(' ') : std::string::npos;
    return resident == std::string::npos
               ? 0
               : std::atof(sizes->c_str() + resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
  }

  double beforeLogo = 0;  // of own work, in milliseconds

 private:
  const std::string folder_, network_;
  std::unique_ptr<App> app_;
};
