// How the statistics come up, and what they say then.
#include "analytics/analytics_helper.h"
#include "analytics/analytics_questions.h"
#include "analytics/apps_flyer_callback.h"
#include "analytics/dispatch.h"
#include "analytics/my_fire_base_analytic.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "services/device.h"

AnalyticsQuestions& AskedByAnalytics() {
  return PerRun<AnalyticsQuestions>();
}

namespace Orvane::Utils {

void AnalyticsHelper::Initialize() {
  if (analyticsDispatch().InUse().attribution) {
    IAttribution& attribution = analyticsSinks().attribution;
    // Emptied first, so that a second Initialize doesn't handle each deep link twice. The handler
    // is added before start, so that a link which arrives while the service starts already finds
    // it.
    attribution.onDeepLink.RemoveAll();
    attribution.onDeepLink.Add(AppsFlyerCallback::ProcessDeepLink);
    attribution.start();
    AddFirebaseUserProperties("appsflyerid", attribution.deviceId());
    AskedByAnalytics().showServiceLog("AppsFlyerSDK",
                                      {"Version: " + attribution.version(), "status: success"});
  }
  // Outside the check above: the device is reported whether or not attribution is in use.
  const Device& phone = device();
  LogNormalAnalyticMultipleKeyValue(
      "event_device_system_info",
      {{"cpu_count", phone.processors}, {"cpu_frequency", phone.megahertz}, {"ram", phone.memoryMegabytes}});
}

void AnalyticsHelper::InitializeTapStream() {
  // Dereferenced without a check, so the configuration must be loaded before this is called.
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  // Without the switch in the configuration the install tracker isn't started at all.
  if (config.enableTapStream)
    analyticsSinks().installTracker.start(config.tapStreamAccountName, config.tapStreamSDKSecret);
}

void AnalyticsHelper::InitFirebaseSegment() {
  // Does nothing while the mobile service is not in use.
  if (analyticsDispatch().InUse().mobile) MyFireBaseAnalytic::SegmentUserType();
}

}  // namespace Orvane::Utils
