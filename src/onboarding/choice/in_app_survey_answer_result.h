#pragma once

#include <string>
#include <vector>

// What a player has answered to one question of the survey: the ids of the answers, "9;16".
struct InAppSurveyAnswerResult {
  int groupId = 0;
  int questionId = 0;
  std::string questionType;  // "age", "genre"
  std::string answer;
};
// Comes with the message DoneInappSurvey.
using SurveyAnswers = std::vector<InAppSurveyAnswerResult>;
