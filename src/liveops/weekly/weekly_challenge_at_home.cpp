#include "actions/home_visit.h"
#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "engine/data/describe.h"
#include "liveops/visit/popup_session_controller.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "navigation/scene_manager.h"

using Orvane::WeeklyChallengeController;

// Home begins the weeks and ends them. What a week brought is told as its end is seen at home, else in a
// visit there.
class WeeklyChallengeAtHome : public Component {
 public:
  void OnEnabled() override { StartRoutine(Watch()); }

 private:
  Routine Watch() {
    while (true) {
      WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
      if (WeeklyChallengeController::HasCard()) {
        if (isVisitNew_ || !week.Initialized()) week.Init();
        if (!IsSongComing()) week.EndIfOver();
        if (!week.Initialized() && !isVisitNew_) isOwed_ = true;  // the visit's own moment has passed
        if (isOwed_ && IsHomeFree() && week.TellReward()) isOwed_ = false;
      }
      isVisitNew_ = false;
      co_await Seconds(1);
    }
  }
  void OnDisabled() override { isVisitNew_ = true; }
  // It was chosen in time, also where a video comes first.
  static bool IsSongComing() {
    const bool isVideoComing = AdHelper::IsInstanceValid() && AdHelper::Instance()->IsLookingForVideo();
    return isVideoComing || ::Cantrels::SceneManager::Instance()->IsWaiting() ||
           orv::AdsV2::Api()->showingAds;
  }

  bool isVisitNew_ = true, isOwed_ = false;
};
DESCRIBE(WeeklyChallengeAtHome) {}

[[maybe_unused]] static const bool tellsOfWeeks = AddStartStep(StartStage::TypesDescribed, [] {
  AtHome(Won::WeeklyChallenge, [] { return WeeklyChallengeController::Instance()->TellReward(); });
});
