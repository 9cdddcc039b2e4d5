#include "services/cloud_platform.h"

#include "engine/app/app.h"
#include "engine/time/scheduler.h"

void CloudPlatform::CheckAndFixDependencies(std::function<void(DependencyStatus)> done) const {
  engine::PostToMain([done = std::move(done), status = found] { done(status); });
}

CloudPlatform& cloudPlatform() {
  return engine::PerRun<CloudPlatform>();
}
