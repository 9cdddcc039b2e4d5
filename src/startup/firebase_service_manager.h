#pragma once

#include <atomic>
#include <future>
#include <memory>

#include "base/bus/singletons.h"
#include "services/cloud_platform.h"

// Starts the cloud's library. Whoever needs it waits for it on a thread of his own; when the game closes
// first, the wait ends with an exception.
class FirebaseServiceManager : public MonoSingleton<FirebaseServiceManager> {
 public:
  template <class T>
  using Awaited = std::shared_future<std::shared_ptr<T>>;

  void Init();
  std::shared_future<void> WaitUntilDependenciesReady() const { return isReady_; }
  Awaited<CloudAuth> GetFirebaseAuthAsync() const { return comingAuth_; }
  Awaited<CloudAnalytics> GetFirebaseAnalyticsAsync() const { return comingAnalytics_; }

  std::atomic<DependencyStatus> dependencyStatus = DependencyStatus::UnavailableOther;
  std::shared_ptr<CloudAuth> auth;
  std::shared_ptr<CloudAnalytics> analytics;

  void OnDestroyed() override;

 private:
  void OnChecked(DependencyStatus status);
  void InitializeFirebaseServices();

  std::promise<void> ready_;
  std::promise<std::shared_ptr<CloudAuth>> authReady_;
  std::promise<std::shared_ptr<CloudAnalytics>> analyticsReady_;
  const std::shared_future<void> isReady_ = ready_.get_future();
  const Awaited<CloudAuth> comingAuth_ = authReady_.get_future();
  const Awaited<CloudAnalytics> comingAnalytics_ = analyticsReady_.get_future();
};
