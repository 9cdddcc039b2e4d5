/*
 * Sends a few one-off reports and answers the consent questions on a device that has nothing to
 * ask. The consent methods run the callback at once, so callers go on in the same call. The launch
 * report and the song data URL keep their state per run.
 */
#include "analytics/small_trackers.h"

#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "game.h"
#include "services/device.h"

void LaunchTimeTracker::LogLaunchTime() {
  struct Told {
    bool isTold = false;
  };
  // The exchange sets the mark as it reads it, so a second call in the run ends here.
  if (std::exchange(PerRun<Told>().isTold, true)) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "app_launch_time", {{"time", Time().RealTime()},
                          {"device_name", device().model},
                          {"device_os_version", std::to_string(device().sdkLevel)}});
}

void ReportRating(const std::string& action, Orvane::Utils::Params params) {
  constexpr const char* kCount = "accumulated_count";
  Orvane::Utils::AnalyticsHelper& events = Orvane::Utils::AnalyticsHelper::Instance();
  // The count is raised before it is sent: a stored 4 goes out as 5.
  events.LogNormalAnalytic("rating_impression", kCount, CountPreference(kCount));
  params.insert(params.begin(), {"action", action});
  events.LogNormalAnalyticMultipleKeyValue("popup_rating", std::move(params));
}

void IDFAHelper::CheckAndShowPopupToViewRW(const Callback& callback, const std::string&) {
  if (callback) callback();
}
void IDFAHelper::CheckAndShowPopupToPlay(const Callback& callback, const std::string&) {
  if (callback) callback();
}
Routine IDFAHelper::C_InitAndWait(Callback callback) {
  if (callback) callback();
  // Makes the function a coroutine, though it waits for nothing.
  co_return;
}

std::string IDFAHelper::RefreshSongDataURL(const std::string& url) {
  struct Kept {
    std::string url;
  };
  return PerRun<Kept>().url = url;
}
