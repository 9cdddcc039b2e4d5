#pragma once

#include "base/bus/singletons.h"

enum class SplashScreenType : int32_t { Video = 0, Animation = 1, Image = 2, Skip = 3 };

// Keeps how the logo was shown until it can be reported.
class IntroAnalytics : public Cantrel::Singleton<IntroAnalytics> {
 public:
  static void SaveSplashScreenType(SplashScreenType type);
  static void SaveEndSplashScreenTime(float seconds);
  // Once, when there is something to tell.
  static void LogEventSplashScreenInfo();
  static void EndSplashScreenEventLog(const std::string& type, float seconds);
};
