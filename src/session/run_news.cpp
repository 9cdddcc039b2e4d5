/*
 * Hands out the one RunNews that PerRun keeps for this run.
 */
#include "session/run_news.h"

#include "engine/app/app.h"

RunNews& runNews() {
  return engine::PerRun<RunNews>();
}
