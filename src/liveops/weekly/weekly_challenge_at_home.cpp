#include "engine/data/describe.h"
#include "liveops/weekly/weekly_challenge_controller.h"

using Orvane::WeeklyChallengeController;

// Home begins the weeks and ends them. A moment after coming there, or as a week ends, the player hears what
// it brought.
class WeeklyChallengeAtHome : public Component {
 public:
  void OnEnabled() override { StartRoutine(Watch()); }

 private:
  Routine Watch() {
    while (true) {
      WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
      if (WeeklyChallengeController::HasCard()) {
        if (isVisitNew_ || !week.Initialized()) week.Init();
        week.EndIfOver();
        if (!isVisitNew_) week.TellReward();
      }
      isVisitNew_ = false;
      co_await Seconds(1);
    }
  }
  void OnDisabled() override { isVisitNew_ = true; }

  bool isVisitNew_ = true;
};
DESCRIBE(WeeklyChallengeAtHome) {}
