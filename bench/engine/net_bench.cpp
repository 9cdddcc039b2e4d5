/*
 * Measures how a large download weighs on the frames: a forked process serves 200 MB, and the app
 * in this one writes them to a file while it steps. After each step the longest frame and the
 * largest growth of resident memory are kept, over all rounds.
 */
#include <benchmark/benchmark.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/app/app.h"
#include "engine/files/files.h"
#include "engine/net/http.h"
#include "engine/net/http_peer.h"

using namespace engine;

namespace {

double ResidentMegabytes() {
  std::ifstream file("/proc/self/statm");
  double total = 0, resident = 0;
  file >> total >> resident;
  // The second number in statm is the resident memory in pages, hence the page size.
  return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// 200 MB go to disk while frames run: what the longest frame took, and what memory grew by.
void DownloadBesideTheFrames(benchmark::State& state) {
  char folder[] = "/tmp/download-XXXXXX";
  if (!mkdtemp(folder)) return state.SkipWithError("no folder");
  HttpPeer peer;
  peer.Listen(0);
  // Listen comes before the fork, so the child can serve on the peer while the parent still asks
  // it for the address.
  const pid_t server = fork();  // a process of its own: what it holds doesn't count
  if (server == 0) {
    peer.Answers("/long", {.body = std::string(200'000'000, 'x')});
    for (;;) peer.Serve(1);
  }
  double longestFrame = 0, growth = 0;
  {
    // The block around it ends the app before its folder is deleted.
    App app({.dataFolder = folder, .headless = true});
    app.Step();
    // Read after a first step, so that what the app takes at its start doesn't count as growth.
    const double before = ResidentMegabytes();
    for (auto _ : state) {
      const auto request = SendHttp({.url = peer.Url("/long"), .toFile = std::string(folder) + "/long"});
      while (!request->IsDone()) {
        const double start = Time().RealTime();
        app.Step();
        longestFrame = std::max(longestFrame, Time().RealTime() - start);
        growth = std::max(growth, ResidentMegabytes() - before);
        usleep(1000);
      }
      if (!request->errorText().empty()) state.SkipWithError(request->errorText().c_str());
    }
  }
  kill(server, SIGKILL);
  waitpid(server, nullptr, 0);
  DeleteFolder(folder);
  state.counters["longest frame (ms)"] = longestFrame * 1000;
  state.counters["memory (MB)"] = growth;
}
// Real time, since waiting for the server costs this process hardly any CPU time.
BENCHMARK(DownloadBesideTheFrames)->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();

}  // namespace
