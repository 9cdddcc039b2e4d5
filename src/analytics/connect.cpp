// What the layers below tell the statistics, and when those start.
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "config/config_analytics.h"
#include "game.h"
#include "playerdata/profile_neighbours.h"

using namespace Orvane::Utils;

namespace {

// Fills the function slots that the configuration and the profile call, so that those layers can
// report without knowing the analytics. Events sent this way get the same checks and ids as the
// others.
void Connect() {
  configAnalytics().SendEvent = [](const std::string& event, const ConfigAnalytics::Parameters& parameters) {
    Params params;
    for (const auto& [name, value] : parameters) params.push_back({name, value});
    AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, std::move(params));
  };
  configAnalytics().SetUserProperty = [](const std::string& name, const std::string& value) {
    AnalyticsHelper::Instance().AddFirebaseUserProperties(name, value);
  };

  AskedByProfile().logEvent = [](std::string_view name, const Json& parameters) {
    AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(std::string(name), ToParams(parameters));
  };
  AskedByProfile().setUserProperty = [](std::string_view name, int value) {
    // User properties are texts, so a 12 from the profile goes out as "12".
    AnalyticsHelper::Instance().AddFirebaseUserProperties(std::string(name), std::to_string(value));
  };
  AskedByProfile().countCoins = [](int change) { LogActionService::Instance()->logCoin(change); };
}

// Initializing this constant registers Connect for its start stage; until that has run, the slots
// keep what they held before. Nobody reads the value itself.
[[maybe_unused]] const bool connected = AddStartStep(StartStage::TypesDescribed, Connect);

}  // namespace
