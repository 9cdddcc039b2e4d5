#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/ordered_map.h"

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

// The surveys by their keys.
struct ConfigSurveyPayment {
  static constexpr const char* PREFIX =
      "PREF_SURVEY";  // of the preference that counts how often one was shown

  std::optional<engine::OrderedMap<std::string, ConfigSurveyItem>> items;  // none until they are asked for
  std::map<std::string, int> sessions;                                     // shown in this run
};
