#pragma once

#include "analytics/params.h"
#include "game.h"

namespace Orvane::Utils {

// Reports what happens in the game, one call for each event. No call fails, waits or throws. An event leaves
// with the ids of the device and the player; some carry how often they were sent.
class AnalyticsHelper {
 public:
  static AnalyticsHelper& Instance();

  // ---- Any event

  void LogNormalAnalytic(const std::string& name, const std::string& key = {}, const ParamValue& value = {});
  void LogNormalAnalyticMultipleKeyValue(const std::string& name, const Params& params);
  // With its running count, which the next one of that name raises.
  void LogNormal(const std::string& name);
  void LogWithAccumulatedCount(const std::string& name) { LogNormal(name); }
  void LogEventWithAccummulatedUpdate(const std::string& name, Params params);
  int GetAccumulatedCount(const std::string& name, int fallback) const;
  void SetAccummulatedCount(const std::string& name, int count);
};

}  // namespace Orvane::Utils
