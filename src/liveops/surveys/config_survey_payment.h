#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/ordered_map.h"
#include "navigation/project_constants.h"

// One page of a survey. Texts are keys of the table of texts.
struct SurveyQuestion {
  std::string content;
  std::string choiceType;    // "free": a text; "only": one of the options; else any of them
  std::string options;       // with "," between
  bool otherAnswer = false;  // a text of one's own beside the options
  bool optional = false;
};

// A survey, whom it is for, and how often it may be shown.
struct ConfigSurveyItem {
  bool enable = false, randomChoice = false;
  int showPerSession = 0, showPerDay = 0, maxShow = 0;
  std::string intro, title;
  std::vector<SurveyQuestion> questions;
  std::vector<std::string> locations;  // "home", "result"
  std::string name;                    // for the statistics
  engine::Json jsonCondition;
};

// The surveys by their keys. What was shown is kept on the device for each: on which day, how often on it,
// how often in all.
struct ConfigSurveyPayment {
  static constexpr const char* PREFIX =
      "PREF_SURVEY";  // of the preference that counts how often one was shown

  std::optional<engine::OrderedMap<std::string, ConfigSurveyItem>> items;  // none until they are asked for
  std::map<std::string, int> sessions;                                     // shown in this run

  void Init();
  const engine::OrderedMap<std::string, ConfigSurveyItem>& Items();
  const ConfigSurveyItem* GetPopupDataByEnum(std::string_view key);  // none for an unknown key

  bool CheckCondition(const std::string& key);     // it may be shown here and now
  bool CheckExtraCondition(std::string_view key);  // it is for this screen and this player
  void UpdateCondition(const std::string& key,
                       bool forceMaxShow);  // it was shown, or has been sent and is used up

  static std::string ConvertSceneLocation(Scenes scene);  // "home", "result", or ""
  static bool IsEventPassed(const std::string& event, int criterion);
};
