/*
 * Hands out the one set of callbacks that belongs to the run.
 */
#include "gameplay/scoring/run_news.h"

#include "engine/app/app.h"

RunNews& runNews() {
  return engine::PerRun<RunNews>();
}
