/*
 * Measures the longest frame while bundles come from a server process, and how much later a
 * template comes through a bundle than directly. BundledGame forks a server, makes a headless app
 * that uses it, and steps that app in LongestUntil until the wanted text has come. The first two
 * benchmarks make a new BundledGame each round; ShippedTemplate compares two ways of loading in
 * TestApps instead.
 */
#include <benchmark/benchmark.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "../own_time.h"
#include "catalogue/bundle_server.h"
#include "engine/app/test_app.h"
#include "engine/data/random.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"

// What bundles from a web server cost the frames in which they come.
namespace {

// A server in a process of its own, and a game without a window that asks it.
class BundledGame {
 public:
  explicit BundledGame(BundleServer& server) {
    // Listening begins before the fork, so the port is open in both processes. The app is made
    // after it, so the child has no copy of one.
    server.Listen(0);
    server_ = fork();
    if (server_ == 0) {
      // Ends the server even when the parent dies without running the destructor.
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      server.Serve(3600);
      // Leaves without the exit handlers and destructors that the child copied from its parent.
      _exit(0);
    }
    app_ = std::make_unique<engine::App>(engine::AppOptions{.dataFolder = folder_, .headless = true});
    server.Use();
    for (int i = 0; i < 10; ++i) app_->Step();
  }
  ~BundledGame() {
    // The app goes before the server it asks, and the folder goes last, when neither uses it.
    app_.reset();
    kill(server_, SIGKILL);
    waitpid(server_, nullptr, 0);
    engine::DeleteFolder(folder_);
  }

  // The longest frame until that text of a bundle has come.
  double LongestUntil(const std::string& id) {
    bool isDone = false;
    std::string error;
    Resources2::Load_AssetBundle<std::string>(id)
        .Set_OnComplete([&](const std::string&) { isDone = true; })
        .Set_OnError([&](const std::string& text) { error = text; });
    double longest = 0;
    while (!isDone && error.empty()) {
      const double begun = Milliseconds();
      app_->Step();
      longest = std::max(longest, Milliseconds() - begun);
      // Outside the measured span; it leaves the server time to answer between frames.
      usleep(1000);
    }
    if (!error.empty()) throw std::runtime_error(error);
    return longest;
  }

 private:
  const std::string folder_ = "/tmp/brasswick-bundles-" + std::to_string(getpid());
  pid_t server_;
  std::unique_ptr<engine::App> app_;
};

void TwentyMegabytes(benchmark::State& state) {
  BundleServer server;
  engine::Random random(1);
  BundleServer::Files files{{"first.txt", "here"}};
  for (int i = 0; i < 20; ++i) {
    std::string bytes(1 << 20, ' ');
    // The mask leaves values from 0 to 15. 20 parts of 1,048,576 bytes make about 21 MB.
    for (char& byte : bytes) byte = char(random.Next() & 15);
    files.push_back({"part" + std::to_string(i) + ".bytes", std::move(bytes)});
  }
  server.Publish("large", files);
  double longest = 0;
  for (auto _ : state) longest = std::max(longest, BundledGame(server).LongestUntil("large|first"));
  state.counters["longest frame, ms"] = longest;
}

void ListOf500(benchmark::State& state) {
  BundleServer server;
  server.Publish("small", {{"first.txt", "here"}});
  std::vector<ListedBundle> all;
  // These are entries of the list and nothing more; the one bundle asked for is "small".
  for (int i = 0; i < 500; ++i)
    all.push_back(
        {"themes/place_" + std::to_string(i), std::string(32, 'a'), {"tilesets/place", "harbour/room"}});
  server.List(std::move(all));
  double longest = 0;
  for (auto _ : state) longest = std::max(longest, BundledGame(server).LongestUntil("small|first"));
  state.counters["longest frame, ms"] = longest;
}

// How many frames later a template of the game comes through its bundle than by itself, and the time of both.
void ShippedTemplate(benchmark::State& state) {
  constexpr const char* kTheme = "themes/OCEAN";
  // Index 0 is the load by itself and 1 the load as a bundle. frames keeps the numbers of the last
  // round, while time adds up the rounds and is divided at the end.
  int frames[2] = {};
  double time[2] = {};
  for (auto _ : state) {
    for (const bool isBundle : {false, true}) {
      engine::TestApp app;
      // Called and stepped before the time begins, so that this start isn't counted.
      Resources2::Api();
      app.step(3);
      Ref<engine::Template> loaded;
      const double begun = Milliseconds();
      if (isBundle) {
        Resources2::Load_AssetBundle<engine::Template>(kTheme).Set_OnComplete(
            [&](Ref<engine::Template> it) { loaded = it; });
      } else {
        engine::LoadResourceLater<engine::Template>(kTheme, [&](Ref<engine::Template> it) { loaded = it; });
      }
      for (frames[isBundle] = 0; !loaded; ++frames[isBundle]) app.step();
      time[isBundle] += Milliseconds() - begun;
    }
  }
  state.counters["frames later"] = frames[1] - frames[0];
  state.counters["ms by itself"] = time[0] / double(state.iterations());
  state.counters["ms as a bundle"] = time[1] / double(state.iterations());
}

BENCHMARK(TwentyMegabytes)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(ListOf500)->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK(ShippedTemplate)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
