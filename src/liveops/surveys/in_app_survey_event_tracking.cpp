/*
 * Sends the survey's analytics events, each with a running number of its own. The public methods
 * only choose an event name and its parameters; TellCounted adds the count, logs the event and
 * moves the count on.
 */
#include "liveops/surveys/in_app_survey_event_tracking.h"

#include "analytics/analytics_helper.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Params;
using Tracking = InAppSurveyEventTracking;

namespace {

// The number sent is the one read before logging, and the next one is stored afterwards: an event
// that reads 3 is sent with 3 and leaves 4. The count hangs on the event name, so renaming an
// event starts another count.
void TellCounted(const char* event, const Params& more = {}) {
  AnalyticsHelper& facade = AnalyticsHelper::Instance();
  const int count = facade.GetAccumulatedCount(event, 1);
  Params params{{"accumulated_count", count}};
  params.insert(params.end(), more.begin(), more.end());
  facade.LogNormalAnalyticMultipleKeyValue(event, std::move(params));
  facade.SetAccummulatedCount(event, count + 1);
}

void TellQuestion(const char* event, int surveyId, int questionId, int order) {
  TellCounted(event, {{"survey_id", surveyId}, {"question_id", questionId}, {"question_order", order}});
}

}  // namespace

void Tracking::LogFNWelcome() {
  TellCounted("FN_welcome");
}
void Tracking::LogFNDemographicIntro() {
  TellCounted("FN_demographic_intro");
}
void Tracking::LogDemographicIntro() {
  TellCounted("demographic_intro");
}
void Tracking::LogFNDemographicSurveyQuestion(int surveyId, int questionId, int questionOrder) {
  TellQuestion("FN_demographic_survey_question", surveyId, questionId, questionOrder);
}
void Tracking::LogDemographicSurveyQuestion(int surveyId, int questionId, int questionOrder) {
  TellQuestion("demographic_survey_question", surveyId, questionId, questionOrder);
}
void Tracking::LogFNDemographicSurveyEnd(int surveyId) {
  TellCounted("FN_demographic_survey_end", {{"survey_id", surveyId}});
}
void Tracking::LogDemographicSurveyEnd(int surveyId) {
  TellCounted("demographic_survey_end", {{"survey_id", surveyId}});
}
void Tracking::LogDemographicSurveyThanks() {
  TellCounted("demographic_survey_thanks");
}

void Tracking::LogDemographicSurvey(int surveyId, const SurveyAnswers& answers) {
  Params params{{"survey_id", surveyId}};
  for (const InAppSurveyAnswerResult& result : answers) {
    const std::string name = "q" + std::to_string(result.questionId);
    // A question answered twice keeps its first place but takes the later value, so no name occurs
    // twice: q4=1, q7=2, q4=3 is sent as q4=3, q7=2.
    const auto earlier = std::ranges::find(params, name, &Orvane::Utils::Param::name);
    earlier == params.end() ? params.push_back({name, result.answer}) : void(earlier->value = result.answer);
  }
  TellCounted("demographic_survey", params);
}
