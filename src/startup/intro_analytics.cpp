/*
 * Keeps the logo's type and duration in the preferences, so that they outlast the scene that
 * measured them, and sends them later as one event. The two Save functions write;
 * LogEventSplashScreenInfo reads, sends and deletes.
 */
#include "startup/intro_analytics.h"

#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

namespace {

constexpr const char *kEnd = "splashscreen_end", *kType = "splashscreen_type",
                     *kDuration = "splashscreen_duration";

}  // namespace

DESCRIBE_ENUM(SplashScreenType) {
  value("Video", SplashScreenType::Video);
  value("Animation", SplashScreenType::Animation);
  value("Image", SplashScreenType::Image);
  value("Skip", SplashScreenType::Skip);
}

void IntroAnalytics::SaveSplashScreenType(SplashScreenType type) {
  preferences().SetText(kType, EnumName(type));
}

void IntroAnalytics::SaveEndSplashScreenTime(float seconds) {
  preferences().SetFloat(kDuration, seconds);
}

void IntroAnalytics::LogEventSplashScreenInfo() {
  const std::string type = preferences().GetText(kType);
  const float duration = preferences().GetFloat(kDuration, -1);
  // A missing duration reads as -1 and stops here as 0 does, so nothing is sent before both values
  // exist. Deleting them after the event keeps it from being sent twice.
  if (duration <= 0 || Trim(type).empty()) return;
  EndSplashScreenEventLog(type, duration);
  preferences().Delete(kType);
  preferences().Delete(kDuration);
}

void IntroAnalytics::EndSplashScreenEventLog(const std::string& type, float seconds) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      kEnd, {{kType, type}, {kDuration, seconds}});
}
