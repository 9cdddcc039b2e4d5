#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "analytics/named_events.h"
#include "analytics/song_events.h"
#include "services/analytics_sinks.h"

namespace Orvane::Utils {

// Reports what happens in the game, one call for each event. No call fails, waits or throws, and any thread
// may make it. An event leaves with the ids of the device and the player; some carry how often they were
// sent.
class AnalyticsHelper : public SongEvents, public NamedEvents {
 public:
  static AnalyticsHelper& Instance();

  // ---- Start-up

  void Initialize();  // the attribution service; then tells of the device
  void InitializeTapStream();
  void InitFirebaseSegment();

  // ---- Any event. Of the pairs, one without a name or value is left out; a name that comes again ends them.

  void LogNormalAnalytic(const std::string& name, const std::string& key = {}, ParamValue value = {});
  void LogNormalAnalyticMultipleKeyValue(const std::string& name, Params params);
  void LogOpenGameError(const std::string& name, Params params);
  void LogSongPackRewardAnalyticDic(const std::string& name, Params params);
  void LogSearchEvent(Params params) { LogNormalAnalyticMultipleKeyValue("search", std::move(params)); }
  void LogRewardUnlockEvent(Params params) {
    LogNormalAnalyticMultipleKeyValue("reward_unlock", std::move(params));
  }
  void LogOnline(const std::string& event, const std::string& value = {}) {
    LogNormalAnalytic(event, event, value);
  }
  void LogEventOnline(const std::string& key, int value, const std::string& event) {
    LogNormalAnalytic(event, key, value);
  }
  void LogButtonClick(const std::string& event, const std::string& button) {
    LogNormalAnalytic(event, event, button);
  }
  void DelayLog(const std::string& name);  // a second later
  void LogStandardizedEvent(const std::string& name, const std::function<void(const std::string&)>& oldForm,
                            const std::function<void(const std::string&)>& newForm);

  // ---- With its running count, "accumulated_count", which the next one of that name raises

  void LogNormal(const std::string& name) { LogEventWithAccummulatedUpdate(name, {}); }
  void LogWithAccumulatedCount(const std::string& name) { LogNormal(name); }
  void LogEventWithAccummulatedUpdate(const std::string& name, Params params);
  // What the next one will carry.
  int GetAccumulatedCount(const std::string& name, int fallback) const;
  void SetAccummulatedCount(const std::string& name, int count);
  // Counts its calls under `preference`; the ones of those numbers are events, "name_9".
  void LogEventWithNumber(const std::string& name, const std::string& preference,
                          const std::optional<std::vector<int>>& numbers, Params params = {});

  // ---- For one service alone

  void LogAFAnalytic(const std::string& name, const std::string& key, const std::string& value);
  void LogAFAnalyticDic(const std::string& name, TextMap values);
  void LogAFAnalyticNotDic(const std::string& name) { LogAFAnalyticDic(name, {}); }
  void AddFirebaseUserProperties(const std::string& name, const std::string& value);
  void SetCrashlyticsKey(const std::string& key, const std::string& value);

  // ---- Advertisements

  void Check10AdsCondition();  // every tenth impression is an event of its own
};

}  // namespace Orvane::Utils
