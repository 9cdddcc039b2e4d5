#pragma once

#include "onboarding/choice/in_app_survey_answer_result.h"

// What the makers hear of the survey about the player. Events of new players have names of their own,
// "FN_...", and each name has its own count.
struct InAppSurveyEventTracking {
  static void LogFNWelcome();
  static void LogFNDemographicIntro();
  static void LogDemographicIntro();
  static void LogFNDemographicSurveyQuestion(int surveyId, int questionId, int questionOrder);
  static void LogDemographicSurveyQuestion(int surveyId, int questionId, int questionOrder);
  static void LogDemographicSurvey(int surveyId, const SurveyAnswers& answers);
  static void LogFNDemographicSurveyEnd(int surveyId);
  static void LogDemographicSurveyEnd(int surveyId);
  static void LogDemographicSurveyThanks();
};
