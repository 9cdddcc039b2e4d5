/*
 * Runs a whole App without a window, on a clock that moves only when the test says so. The
 * constructor prepares folder, date and log hook, then starts the App; step runs the frames, and
 * run, runUntil and tap are built on it. Parts outlives each App: restart and kill destroy the App
 * and start another with the same options, clock and log.
 */
#include "engine/app/test_app.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/screen.h"
#include "engine/files/files.h"
#include "engine/input/touch.h"
#include "engine/net/http.h"
#include "engine/net/web_socket.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound_data.h"
#include "engine/time/scheduler.h"
#include "engine/time/time_passed.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui_rect.h"

namespace engine {
namespace {

constexpr double kTestFrame = 1.0 / 60;

// What the test's clocks read.
struct FakeTime {
  double seconds = 0;
  UtcTime utc;
  int64_t zoneTicks = 0;
};

std::string MakeFolder() {
  // In memory where there is such a place: a disk takes longer for the folder than the game for its start.
  const char* base = std::getenv("TMPDIR");
  if (!base || !*base) base = access("/dev/shm", W_OK) == 0 ? "/dev/shm" : "/tmp";
  std::string folder = base + std::string("/brasswick-test-XXXXXX");
  if (!mkdtemp(folder.data())) throw std::runtime_error("can't make a folder for a test: " + folder);
  return folder;
}

}  // namespace

struct TestApp::Parts {
  Options options;
  bool ownsFolder = false;
  FakeTime time;
  std::vector<LogLine> log;
  LogHook hookBefore;
  std::unique_ptr<App> app;

  // The previous App has to be gone by now; restart and kill see to that. The clocks capture this,
  // so Parts must not move while an App lives.
  void Start() {
    AppOptions app;
    app.dataFolder = options.dataFolder;
    app.contentFolder = options.contentFolder;
    app.firstScene = options.firstScene;
    app.headless = true;
    app.screen = options.screen;
    app.seed = options.seed;
    app.clock = {[this] { return time.seconds; }, [this] { return time.utc; },
                 [this](UtcTime) { return time.zoneTicks; }};
    // Hardly a test draws what it loads.
    Device::Rest();
    detail::KeepShippedSounds();
    // From here on, background work and what crosses the network is done between frames only.
    detail::StepBackgroundWork();
    detail::StepHttp();
    detail::StepSockets();
    detail::LetDeviceSleep(0);
    this->app = std::make_unique<App>(std::move(app));
  }
  void Move(double seconds) {
    time.seconds += seconds;
    time.utc.ticks += Round(seconds * double(kTicksPerSecond));
  }
};

// Start hands the folder's name to the App, which may read the date and write to the log as it
// starts, so all three are ready before it.
TestApp::TestApp(Options options) : parts_(new Parts{std::move(options)}) {
  if (parts_->options.dataFolder.empty()) {
    parts_->options.dataFolder = MakeFolder();
    parts_->ownsFolder = true;
  }
  setDate(parts_->options.date, parts_->options.zoneMinutes);
  parts_->hookBefore =
      SetLogHook([parts = parts_.get()](const LogLine& line) { parts->log.push_back(line); });
  parts_->Start();
}

TestApp::~TestApp() {
  // The App ends first, while its folder and the log are still there. The hook points at parts_,
  // so it is replaced before that goes.
  parts_->app.reset();
  SetLogHook(std::move(parts_->hookBefore));
  if (parts_->ownsFolder) DeleteFolder(parts_->options.dataFolder);
}

void TestApp::step(int frames) {
  for (; frames > 0; --frames) {
    // The clock goes first, so that background work, network and App all meet the new frame's
    // time.
    parts_->Move(kTestFrame);
    detail::StepBackgroundWork();
    detail::StepHttp();
    detail::StepSockets();
    parts_->app->Step();
  }
}

void TestApp::run(double seconds) {
  // Rounds up to whole frames: 0.02 s is 1.2 frames and runs 2. The subtraction keeps a quotient
  // that inexact division leaves a hair over a whole number from costing one more.
  step(int(std::ceil(seconds / kTestFrame - 1e-6)));
}

void TestApp::hitch(double seconds) {
  parts_->Move(seconds);
}

void TestApp::setDate(UtcTime date, int zoneMinutes) {
  parts_->time.utc = date;
  parts_->time.zoneTicks = zoneMinutes * 60 * kTicksPerSecond;
}

bool TestApp::runUntil(const std::function<bool()>& holds, double seconds) {
  // Asks before each frame and once more at the end: a condition that holds already costs no
  // frame, and one met in the last frame still counts. It may be asked again after it has held, so
  // it should change nothing.
  for (int frames = int(seconds * 60); frames > 0 && !holds(); --frames) step();
  return holds();
}

void TestApp::tap(Vec2 point, double seconds) {
  FingerDown(1, point);
  run(seconds);
  // With 0 seconds run does nothing, so this is the frame that meets the finger down; the last one
  // meets it lifted.
  step();
  FingerUp(1);
  step();
}

namespace {
Vec2 WhereItIsSeen(const SceneObject& object) {
  const Canvas* const canvas = object.GetInParents<Canvas>();
  const Camera* const camera = canvas ? &*canvas->ShownBy() : Camera::Main();
  Vec3 middle = object.Position();
  if (const auto* const rect = object.Get<UiRect>()) {
    const std::array<Vec3, 4> corners = rect->WorldCorners();
    middle = (corners[0] + corners[2]) * 0.5f;
  }
  return camera->ToScreen(middle).XY();
}
}  // namespace

void TestApp::tap(const SceneObject& object, double seconds) {
  tap(WhereItIsSeen(object), seconds);
}

bool TestApp::tap(std::string_view name) {
  for (const Button* button : FindAllOfType<Button>()) {
    if (button->object().name() != name) continue;
    const Vec2 point = WhereItIsSeen(button->object());
    // Several buttons may share the name. One that isn't the first hit at its own middle, say
    // because something covers it, is passed over for the next.
    const std::vector<TouchHit> hits = HitsAt(point);
    if (hits.empty() || hits[0].object != &button->object()) continue;
    tap(point);
    return true;
  }
  return false;
}

bool TestApp::screenshot(const std::string& path) {
  return SaveScreenshot(path);
}

const std::vector<LogLine>& TestApp::log() const {
  return parts_->log;
}

int TestApp::logged(std::string_view text) const {
  return int(std::count_if(parts_->log.begin(), parts_->log.end(),
                           [text](const LogLine& line) { return line.text.find(text) != line.text.npos; }));
}

std::vector<std::string> TestApp::problems() const {
  std::vector<std::string> texts;
  for (const LogLine& line : parts_->log) {
    if (line.level != LogLevel::Info) texts.push_back(line.text);
  }
  return texts;
}

const std::string& TestApp::dataFolder() const {
  return parts_->options.dataFolder;
}

void TestApp::restart() {
  parts_->app.reset();
  parts_->Start();
}

void TestApp::kill() {
  const std::string& folder = dataFolder();
  const std::string left = folder + ".left";
  // Copied before the App ends, since one that closes in good order may still write. The copy then
  // takes the folder's place, so the next run finds only what was there at the kill.
  std::filesystem::copy(folder, left, std::filesystem::copy_options::recursive);
  parts_->app.reset();
  DeleteFolder(folder);
  std::filesystem::rename(left, folder);
  parts_->Start();
}

}  // namespace engine
