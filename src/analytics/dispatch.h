#pragma once

#include "game.h"
#include "services/analytics_sinks.h"

// The way that every event goes: to the services in use, to the local database, to whoever listens. What
// comes before a service is up waits for it; one that is switched off gets nothing. Main thread only.
class AnalyticsDispatch {
 public:
  AnalyticsDispatch();
  ~AnalyticsDispatch();

  void Send(const std::string& name, Params params);

  // To one service alone.
  void SendToAttribution(const std::string& name, TextMap values = {});
  void SetUserProperty(const std::string& name, const std::string& value);
  void AddSegment(const std::string& name, double seconds);

  struct Switches {
    bool mobile = true, attribution = true;
  };
  const Switches& InUse();

  Event<std::string, Params> onSent;  // what the mobile analytics got
  // Every event, last of all, with its moment in ms since 1970.
  Event<std::string, Params, int64_t> outlets;

  void SendWaiting();  // once a frame

 private:
  class Waiting;
  template <class Service, class Call>
  void Tell(bool isInUse, Service& service, Waiting& waiting, const Call& call);

  Switches inUse_;
  std::unique_ptr<Waiting> forMobile_, forAttribution_;
};

// That of this run.
AnalyticsDispatch& analyticsDispatch();
