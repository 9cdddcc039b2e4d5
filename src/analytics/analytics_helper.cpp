/*
 * Takes event calls from any thread and brings them to the main thread, where the dispatch sends
 * them on. Ordinary events pass through Checked, which drops incomplete pairs, before they are
 * sent. Numbered events keep their counts in the preferences, read and raised inside the same main
 * thread action, so two calls can't take the same number. The calls for one service skip the
 * common way of events and go to that service alone.
 */
#include "analytics/analytics_helper.h"

#include "analytics/dispatch.h"
#include "base/bus/async.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "engine/files/preferences.h"

namespace Orvane::Utils {

namespace {

constexpr const char* kCount = "accumulated_count";

std::string CountPreference(const std::string& event) {
  return PreferenceKey::kCountOf + event;
}

// At once on the main thread, else in its next frame. Whatever goes wrong stays here.
template <class Action>
void OnMainThread(Action action) {
  // From another thread the action is posted and the caller goes on at once, so an action must own
  // what it uses; this is why the lambdas below capture copies.
  if (!IsMainThread()) return PostToMain(std::move(action));
  try {
    action();
  } catch (...) {
    LogCurrentException("analytics");
  }
}

Params Checked(Params params) {
  Params checked;
  // Room for what is added later: the running count here, the device and player ids in the
  // dispatch.
  checked.reserve(params.size() + 3);  // the count and the ids
  for (Param& param : params) {
    if (param.name.empty() || param.value.IsNone()) continue;
    const auto isSame = [&](const Param& other) { return other.name == param.name; };
    // The first of two equal names wins, and the pairs after the second are dropped too: of a=1,
    // b=2, a=3, c=4 only a=1 and b=2 are sent.
    if (std::any_of(checked.begin(), checked.end(), isSame)) {
      LogV2::LogError(LogV2Type::EVENT_ANALYTICS,
                      "Something wrong while parsing parameter: " + param.name + " comes twice");
      break;
    }
    checked.push_back(std::move(param));
  }
  return checked;
}

}  // namespace

AnalyticsHelper& AnalyticsHelper::Instance() {
  static AnalyticsHelper helper;  // holds nothing
  return helper;
}

void AnalyticsHelper::LogNormalAnalytic(const std::string& name, const std::string& key, ParamValue value) {
  // Called with a name alone, this makes a pair with an empty key, which Checked removes, so the
  // event goes out without pairs of its own.
  LogNormalAnalyticMultipleKeyValue(name, {{key, std::move(value)}});
}

void AnalyticsHelper::LogNormalAnalyticMultipleKeyValue(const std::string& name, Params params) {
  OnMainThread([name, params = std::move(params)]() mutable {
    analyticsDispatch().Send(name, Checked(std::move(params)));
  });
}

void AnalyticsHelper::LogOpenGameError(const std::string& name, Params params) {
  LogNormalAnalyticMultipleKeyValue(name, std::move(params));
}

void AnalyticsHelper::LogSongPackRewardAnalyticDic(const std::string& name, Params params) {
  LogNormalAnalyticMultipleKeyValue(name, std::move(params));
}

void AnalyticsHelper::DelayLog(const std::string& name) {
  // The timer is set from the main thread too, whichever thread asked for the event.
  OnMainThread([name] { CallLater(1, [name] { Instance().LogNormalAnalytic(name); }); });
}

void AnalyticsHelper::LogStandardizedEvent(const std::string& name,
                                           const std::function<void(const std::string&)>&,
                                           const std::function<void(const std::string&)>& newForm) {
  // Only the new form is called, at once and on the caller's thread; the old one is accepted and
  // ignored.
  if (newForm) newForm(name);
}

void AnalyticsHelper::LogEventWithAccummulatedUpdate(const std::string& name, Params params) {
  OnMainThread([name, params = std::move(params)]() mutable {
    params = Checked(std::move(params));
    const auto isCount = [](const Param& param) { return param.name == kCount; };
    // A caller that brings its own count keeps it, and the stored one stays as it is. Otherwise
    // the first event carries 1 and leaves 2 in the preferences for the next.
    if (std::none_of(params.begin(), params.end(), isCount)) {
      const int count = Instance().GetAccumulatedCount(name, 1);
      params.push_back({kCount, count});
      Instance().SetAccummulatedCount(name, count + 1);
    }
    analyticsDispatch().Send(name, std::move(params));
  });
}

int AnalyticsHelper::GetAccumulatedCount(const std::string& name, int fallback) const {
  return preferences().GetInt(CountPreference(name), fallback);
}

void AnalyticsHelper::SetAccummulatedCount(const std::string& name, int count) {
  preferences().SetInt(CountPreference(name), count);
  preferences().SaveSoon();
}

void AnalyticsHelper::LogEventWithNumber(const std::string& name, const std::string& preference,
                                         const std::optional<std::vector<int>>& numbers, Params params) {
  // Without a list nothing is counted at all, whereas an empty list counts every call and sends
  // none.
  if (name.empty() || preference.empty() || !numbers) return;
  OnMainThread([=, params = std::move(params)]() mutable {
    // With the numbers 1 and 9, the first call sends "name_1", the next seven only raise the
    // count, and the ninth sends "name_9".
    const int count = preferences().GetInt(preference, 1);
    if (std::find(numbers->begin(), numbers->end(), count) != numbers->end())
      Instance().LogNormalAnalyticMultipleKeyValue(name + "_" + std::to_string(count), std::move(params));
    preferences().SetInt(preference, count + 1);
    preferences().SaveSoon();
  });
}

void AnalyticsHelper::LogAFAnalytic(const std::string& name, const std::string& key,
                                    const std::string& value) {
  LogAFAnalyticDic(name, {{key, value}});
}

void AnalyticsHelper::LogAFAnalyticDic(const std::string& name, TextMap values) {
  OnMainThread([name, values = std::move(values)] { analyticsDispatch().SendToAttribution(name, values); });
}

void AnalyticsHelper::AddFirebaseUserProperties(const std::string& name, const std::string& value) {
  OnMainThread([name, value] { analyticsDispatch().SetUserProperty(name, value); });
}

void AnalyticsHelper::SetCrashlyticsKey(const std::string& key, const std::string& value) {
  // Goes straight to the crash reports, with no switch and no waiting list in between.
  OnMainThread([key, value] { analyticsSinks().crashes.setKey(key, value); });
}

}  // namespace Orvane::Utils
