#pragma once

#include <functional>
#include <string>

#include "engine/time/routine.h"
#include "services/event_params.h"

// Tells once how long the game took to show its home screen.
struct LaunchTimeTracker {
  static void LogLaunchTime();
};

// What players answer when they are asked how they like the game, in the rating prompt and the feedback form.
void ReportRating(const std::string& action, Orvane::Utils::Params params);

// The player's consent to being tracked. This device has nothing to ask.
struct IDFAHelper {
  using Callback = std::function<void()>;
  static void CheckAndShowPopupToViewRW(const Callback& callback, const std::string& placement);
  static void CheckAndShowPopupToPlay(const Callback& callback, const std::string& placement);
  static engine::Routine C_InitAndWait(Callback callback);
  static std::string RefreshSongDataURL(const std::string& url);  // keeps it
};

// The way of a song's files to the device; nobody counts it any more.
struct LoadSongAnalyticsHelper {
  static void LoadMidiStart(auto&&...) {}
  static void LoadSongStart(auto&&...) {}
  static void LoadSongSuccess(auto&&...) {}
  static void LoadSongFail(auto&&...) {}
  static void LoadAssetStart(auto&&...) {}
  static void LoadAssetSuccess(auto&&...) {}
  static void LoadAssetFail(auto&&...) {}
};
