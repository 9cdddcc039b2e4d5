/*
 * Ties the names used in a survey's data to the members of SurveyQuestion and ConfigSurveyItem,
 * where the entries of "questions" rely on the description of SurveyQuestion above it, so a member
 * can be renamed freely while the quoted name must stay as the data has it.
 */
#include "liveops/config_survey_payment.h"

#include "engine/data/describe.h"

DESCRIBE(SurveyQuestion) {
  field("content", &SurveyQuestion::content);
  field("choiceType", &SurveyQuestion::choiceType);
  field("options", &SurveyQuestion::options);
  field("otherAnswer", &SurveyQuestion::otherAnswer);
  field("optional", &SurveyQuestion::optional);
}
DESCRIBE(ConfigSurveyItem) {
  field("enable", &ConfigSurveyItem::enable);
  field("randomChoice", &ConfigSurveyItem::randomChoice);
  field("showPerSession", &ConfigSurveyItem::showPerSession);
  field("showPerDay", &ConfigSurveyItem::showPerDay);
  field("maxShow", &ConfigSurveyItem::maxShow);
  field("intro", &ConfigSurveyItem::intro);
  field("title", &ConfigSurveyItem::title);
  field("questions", &ConfigSurveyItem::questions);
  field("locations", &ConfigSurveyItem::locations);
  field("name", &ConfigSurveyItem::name);
  field("jsonCondition", &ConfigSurveyItem::jsonCondition);
}
