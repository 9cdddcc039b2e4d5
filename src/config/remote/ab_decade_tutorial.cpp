/*
 * Gives the settings in force for the tutorial: the data of the experiment's option when its
 * number is 0 or more, otherwise a copy of the remote record, or the defaults, switched off, when
 * there is none.
 */
#include "config/remote/ab_decade_tutorial.h"

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/json.h"

DESCRIBE(Orvane::ABDecadeTutorial) {
  using Decades = Orvane::ABDecadeTutorial;
  field("enabled", &Decades::enabled);
  field("url", &Decades::url);
  field("urlVersion", &Decades::urlVersion);
}

namespace Orvane {

ABDecadeTutorial ABDecadeTutorial::GetCurrent() {
  const AbtestController& tests = *AbtestController::Instance();
  if (tests.GetOptionAb(ABName::AB_TUTORIAL_DECADE) >= 0) {
    ABDecadeTutorial chosen;
    const Json::Parsed data = Json::Parse(tests.GetDataOptionAb(ABName::AB_TUTORIAL_DECADE));
    if (!data || !data.value.IsObject() || !ReadJson(data.value, chosen)) {
      LogWarning("AB_TUTORIAL_DECADE: the option's data is no object");
      // Drops what a failed read may already have filled in.
      chosen = {};
    }
    // Having an option is enough: with unreadable data, or data that says false, the tutorial is
    // still on.
    chosen.enabled = true;
    return chosen;
  }
  const FeatureRecord& remote = ConfigManager::Instance()->configsFrb->decadeTutorial;
  return remote ? remote.As<ABDecadeTutorial>() : ABDecadeTutorial();
}

}  // namespace Orvane
