/*
 * Holds the latest booked result for this run; BookLastRun replaces it and LastRun shares it
 * read-only.
 */
#include "session/run_result.h"

#include "game.h"

namespace {
struct LastRunHolder {
  std::shared_ptr<const RunResult> run;
};
}  // namespace

std::shared_ptr<const RunResult> LastRun() {
  return PerRun<LastRunHolder>().run;
}
void BookLastRun(std::shared_ptr<const RunResult> run) {
  PerRun<LastRunHolder>().run = std::move(run);
}
