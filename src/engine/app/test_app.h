#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/math.h"

namespace engine {

class SceneObject;

// A whole game without window or sound, on fresh folders, with a clock that only moves when told. It
// starts in a few milliseconds and replays exactly.
class TestApp {
 public:
  struct Options {
    std::string firstScene;
    std::string contentFolder;  // empty: the project's
    std::string dataFolder;     // empty: a fresh one, removed at the end
    Vec2 screen{720, 1280};
    uint64_t seed = 1;
    UtcTime date = UtcTime::Of(2026, 1, 15, 12);
    int zoneMinutes = 0;
  };
  TestApp() : TestApp(Options{}) {}
  explicit TestApp(Options options);
  ~TestApp();

  // Runs frames of 1/60 s each. Waits first for background work that is due.
  void step(int frames = 1);
  // Runs frames for that much time.
  void run(double seconds);
  // Moves the clock without a frame: the next one is that much longer.
  void hitch(double seconds);
  void setDate(UtcTime date, int zoneMinutes = 0);

  // Runs until that holds; false when it takes longer than so many seconds.
  bool runUntil(const std::function<bool()>& holds, double seconds = 10);

  // What a player does, with one finger: presses, holds for so long and lets go.
  void tap(Vec2 point, double seconds = 0);
  // Where the object is seen, whatever lies over it.
  void tap(const SceneObject& object, double seconds = 0);
  // The button of that name that can be reached; false when there is none.
  bool tap(std::string_view button);

  // Draws what the cameras see now and writes it as a PNG file.
  bool screenshot(const std::string& path);

  // Every line since the start, and those that contain a text.
  const std::vector<LogLine>& log() const;
  int logged(std::string_view text) const;
  // The texts of all warnings and errors.
  std::vector<std::string> problems() const;
  const std::string& dataFolder() const;

  // Ends this run and starts another on the same folders, as a player would.
  void restart();
  // The same after the system has killed the game: what isn't on the disk by now is lost.
  void kill();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
