/*
 * Hands out this run's one set of answers, kept by PerRun.
 */
#include "analytics/analytics_context.h"

#include "game.h"

AnalyticsContext& analyticsContext() {
  return PerRun<AnalyticsContext>();
}
