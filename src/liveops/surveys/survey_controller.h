#pragma once

#include <functional>
#include <string>

#include "liveops/surveys/config_survey_payment.h"

// Shows the surveys that a document from afar describes: where they are meant for, as often as it allows.
struct SurveyController {
  static ConfigSurveyPayment& Config();
  static bool IsInitialized() { return Config().items.has_value(); }

  static std::string FindDue();  // the first that may be shown here and now; "": none, and always for a child
  // Opens that one. `onCloseSurvey` is called when it closes, or at once when there is none.
  static void CheckShowSurvey(std::function<void()> onCloseSurvey = {});

  static const ConfigSurveyItem* GetPopupDataByEnum(std::string_view key) {
    return Config().GetPopupDataByEnum(key);
  }
  static void UpdateCondition(const std::string& key, bool forceMaxShow = false) {
    Config().UpdateCondition(key, forceMaxShow);
  }
};
