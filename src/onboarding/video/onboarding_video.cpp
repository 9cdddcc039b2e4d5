/*
 * Leads somebody new from a clip into the first song. Six seconds after the first frame a timer
 * shows the play object and lets touches count; the first touch that hits anything goes on to the
 * song, by way of the permission popup if that question is not answered yet. The two flags differ:
 * isCanPlay is raised by the timer, canPlay is lowered by the first touch.
 */
#include "onboarding/video/onboarding_video.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/input/touch.h"
#include "engine/time/scheduler.h"
#include "navigation/scene_manager.h"
#include "onboarding/first_song.h"
#include "services/permissions.h"
#include "session/play_request.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(OnboardingVideo) {
  field("onboarding", &OnboardingVideo::onboarding).Required();
}

namespace {
void TellVideo(const char* event) {
  AnalyticsHelper::Instance().LogNormalAnalytic(event, "from", "onboardingVideo");
}
}  // namespace

void OnboardingVideo::OnFirstFrame() {
  constexpr double kClip = 6;  // seconds
  AnalyticsHelper::Instance().LogOnBoarding("New Onboarding");
  const auto open = [this] {
    isCanPlay = true;
    onboarding->SetActive(true);
  };
  CallLater(kClip, open, {.owner = this});
}

void OnboardingVideo::OnFrame() {
  if (!isCanPlay) return;
  for (const Finger& finger : Fingers()) {
    if (finger.phase == FingerPhase::Pressed && !HitsAt(finger.position).empty()) PlaySong();
  }
}

void OnboardingVideo::PlaySong() {
  // Two fingers pressed in one frame both get here, and later touches do too; only the first
  // passes.
  if (!std::exchange(canPlay, false)) return;
  TellVideo("FN Tutorial Play Click");
  if (permissions().isAnswered) return PlaySongActive();
  TellVideo("FN Permission Start");
  // The popup receives the next step as a function. PlaySongActive is static, so calling it does
  // not need this component to be alive.
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ConfirmPermission,
                                                std::function<void()>(PlaySongActive));
}

void OnboardingVideo::PlaySongActive() {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs || songs->isEmpty()) return LogError("There is no song for somebody new");
  AnalyticsHelper::Instance().LogOnBoarding("Play Song");
  NoteFirstSongChosen();
  StartPlay({.song = songs->records.front(), .themes = "DEFAULT", .right = PlayRight::Makers});
  TellVideo("FN Permission End");
}
