#pragma once

#include <functional>

// What the cloud's own library needs on a phone, by its numbers.
enum class DependencyStatus : int {
  Available = 0,
  UnavailableDisabled,
  UnavailableInvalid,
  UnavailableMissing,
  UnavailablePermission,
  UnavailableUpdaterequired,
  UnavailableUpdating,
  UnavailableOther,
};

struct CloudAuth {};       // signs the device in
struct CloudAnalytics {};  // counts events

// Here all is there from the beginning; a test plays what is missing.
struct CloudPlatform {
  DependencyStatus found = DependencyStatus::Available;
  // Answers in a later frame.
  void CheckAndFixDependencies(std::function<void(DependencyStatus)> done) const;
};

// That of this run.
CloudPlatform& cloudPlatform();
