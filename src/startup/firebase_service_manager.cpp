/*
 * Checks the cloud library's dependencies and, once they are available, keeps the promises that
 * other threads wait on.
 */
#include "startup/firebase_service_manager.h"

void FirebaseServiceManager::Init() {
  cloudPlatform().CheckAndFixDependencies(
      [self = Ref<FirebaseServiceManager>(this)](DependencyStatus status) {
        if (self) self->OnChecked(status);
      });
}

void FirebaseServiceManager::OnChecked(DependencyStatus status) {
  // Keeping a promise twice would throw, so a second success must stop here.
  if (dependencyStatus == DependencyStatus::Available) return;  // begun twice
  // After a failure the promises stay open, so a later Init can still keep them.
  dependencyStatus = status;
  if (status == DependencyStatus::Available) return InitializeFirebaseServices();
  LogError("Could not resolve all cloud dependencies: " + std::to_string(int(status)));
}

void FirebaseServiceManager::InitializeFirebaseServices() {
  auth = std::make_shared<CloudAuth>();
  ready_.set_value();
  authReady_.set_value(auth);
  analyticsReady_.set_value(analytics);
}

// A promise that goes unkept wakes those who wait.
void FirebaseServiceManager::OnDestroyed() {
  if (dependencyStatus == DependencyStatus::Available) return;
  ready_ = {};
  authReady_ = {};
  analyticsReady_ = {};
}
