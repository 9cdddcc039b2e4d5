/*
 * Runs the start-up steps of the analytics and social services through the sinks and questions
 * that other code supplies. DoInit starts the mobile sink before it asks for the dependency check,
 * whose status is only logged and doesn't hold back the steps after it. SegmentUserType turns
 * stored play counts into one user property.
 */
#include "analytics/my_fire_base_analytic.h"

#include "analytics/analytics_questions.h"
#include "analytics/dispatch.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/game_info.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "services/cloud_platform.h"

void MyFireBaseAnalytic::DoInit() {
  analyticsSinks().mobile.start();
  AnalyticsQuestions& asked = AskedByAnalytics();
  cloudPlatform().CheckAndFixDependencies([](DependencyStatus status) {
    AskedByAnalytics().showServiceLog("FirebaseSDK", {"status: " + std::string(EnumName(status))});
  });
  asked.advertiseId();
  asked.startMessages();
}

void MyFireBaseAnalytic::SegmentUserType() {
  constexpr std::pair<const char*, const char*> kTypes[] = {{"single", "CACHE_COUNT_PLAY_SINGLE"},
                                                            {"multiplay", "CACHE_COUNT_PLAY_MULTIPLAY"},
                                                            {"challenge", "CACHE_COUNT_PLAY_CHALLENGE"}};
  int most = 0;
  const char* favourite = nullptr;
  for (const auto& [type, preference] : kTypes) {
    const int plays = preferences().GetInt(preference);
    // A tie keeps the earlier type, and zero never wins: counts of 4, 7 and 7 give "multiplay".
    if (plays <= most) continue;
    most = plays;
    favourite = type;
  }
  // Without a single play the property is left untouched.
  if (favourite) analyticsDispatch().SetUserProperty("user_type", favourite);
}

void FacebookSDKHelper::Initialize() {
  if (Norq::GameConfig::GameConfigManager::Shared().GameInfo->FacebookAppID.empty()) return;
  ISocialSdk& social = analyticsSinks().social;
  if (social.isReady()) {
    social.activate();
  } else {
    social.start();
  }
}
