#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/time/event.h"
#include "services/event_params.h"

// The phone's services that count what players do. Each may take a while until it is ready; what it is told
// before is lost, so that whoever can wait asks first.

using Orvane::Utils::Params;
using TextMap = std::vector<std::pair<std::string, std::string>>;  // in its order

class IMobileAnalytics {
 public:
  virtual ~IMobileAnalytics() = default;
  virtual bool isReady() const = 0;
  virtual void start() = 0;
  virtual void logEvent(const std::string& name, const Params& params) = 0;
  virtual void setUserProperty(const std::string& name, const std::string& value) = 0;
  virtual void segment(const std::string& name, double seconds) = 0;  // so long the player did that
  virtual void appInstanceId(std::function<void(const std::string&)> callback) = 0;  // in a later frame
};

// Tells through which advertisement or link a player came.
class IAttribution {
 public:
  virtual ~IAttribution() = default;
  virtual bool isReady() const = 0;
  virtual void start() = 0;
  virtual std::string deviceId() = 0;  // of this install; never empty
  virtual std::string version() const = 0;
  virtual std::string installSource() const = 0;
  virtual void logEvent(const std::string& name, const TextMap& values) = 0;
  virtual void logAdRevenue(const std::string& network, const std::string& mediation, double revenue,
                            const std::string& currency, const TextMap& values) = 0;

  engine::Event<TextMap> onConversionData;
  engine::Event<TextMap> onDeepLink;
};

// A second one of that kind, which only counts installs.
class IInstallTracker {
 public:
  virtual ~IInstallTracker() = default;
  virtual void start(const std::string& account, const std::string& secret) = 0;
};

class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;
  virtual bool isReady() const = 0;
  virtual void setKey(const std::string& key, const std::string& value) = 0;
  virtual void recordException(const std::string& text) = 0;
};

class ISocialSdk {
 public:
  virtual ~ISocialSdk() = default;
  virtual bool isReady() const = 0;  // it was started
  virtual void start() = 0;
  virtual void activate() = 0;
};

// Those of this run. On a computer LocalSink is all of them.
struct AnalyticsSinks {
  IMobileAnalytics& mobile;
  IAttribution& attribution;
  IInstallTracker& installTracker;
  ICrashReporter& crashes;
  ISocialSdk& social;
};
AnalyticsSinks& analyticsSinks();
