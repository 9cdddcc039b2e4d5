/*
 * Gives the states of the cloud's library their names and answers the check for them with the
 * state that is set in `found`.
 */
#include "services/cloud_platform.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"

DESCRIBE_ENUM(DependencyStatus) {
  value("Available", DependencyStatus::Available);
  value("UnavailableDisabled", DependencyStatus::UnavailableDisabled);
  value("UnavailableInvalid", DependencyStatus::UnavailableInvalid);
  value("UnavailableMissing", DependencyStatus::UnavailableMissing);
  value("UnavailablePermission", DependencyStatus::UnavailablePermission);
  value("UnavailableUpdaterequired", DependencyStatus::UnavailableUpdaterequired);
  value("UnavailableUpdating", DependencyStatus::UnavailableUpdating);
  value("UnavailableOther", DependencyStatus::UnavailableOther);
}

void CloudPlatform::CheckAndFixDependencies(std::function<void(DependencyStatus)> done) const {
  // The status is copied at the time of the call, so changing `found` afterwards does not alter an
  // answer that is already on its way.
  engine::PostToMain([done = std::move(done), status = found] { done(status); });
}

CloudPlatform& cloudPlatform() {
  return engine::PerRun<CloudPlatform>();
}
