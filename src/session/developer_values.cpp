/*
 * Gives each run its own DeveloperValues, beginning with the defaults.
 */
#include "session/developer_values.h"

#include "engine/app/app.h"

DeveloperValues& developerValues() {
  return engine::PerRun<DeveloperValues>();
}
