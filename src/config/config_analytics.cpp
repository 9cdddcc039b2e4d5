/*
 * Hands out the run's one set of statistics callbacks, which do nothing until filled in.
 */
#include "config/config_analytics.h"

#include "engine/app/app.h"

ConfigAnalytics& configAnalytics() {
  return engine::PerRun<ConfigAnalytics>();
}
