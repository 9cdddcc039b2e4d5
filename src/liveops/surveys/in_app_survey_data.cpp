/*
 * Turns the survey's JSON text into pages, questions and answers and makes them ready to show. The
 * DESCRIBE blocks tie each JSON name to a field, and Load picks the text, reads it, then tidies
 * the pages. Page texts are resolved in place during Load, while questions and answers keep both
 * text and key until Text() is called.
 */
#include "liveops/surveys/in_app_survey_data.h"

#include "catalogue/assets/resources2.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/built_in_texts.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"

DESCRIBE(InAppSurveyAnswerData) {
  using Data = InAppSurveyAnswerData;
  field("answerId", &Data::answerId);
  field("answerContent", &Data::answerContent);
  field("localizedId", &Data::localizedId);
  field("hexColor", &Data::hexColor);
  field("extra", &Data::extra);
  field("allowShuffleOrder", &Data::allowShuffleOrder);
  field("styleIndex", &Data::styleIndex);
  field("haveSkipFunction", &Data::haveSkipFunction);
  field("noBackground", &Data::noBackground);
  field("fontStyle", &Data::fontStyle);
}
DESCRIBE(InAppSurveyData) {
  using Data = InAppSurveyData;
  field("questionId", &Data::questionId);
  field("priority", &Data::priority);
  field("questionType", &Data::questionType);
  field("question", &Data::question);
  field("localizedId", &Data::localizedId);
  field("answers", &Data::answers);
  field("isOneColumn", &Data::isOneColumn);
}
DESCRIBE(InAppSurveyGroupQuestion) {
  using Data = InAppSurveyGroupQuestion;
  field("groupId", &Data::groupId);
  field("priority", &Data::priority);
  field("listQuestions", &Data::listQuestions);
  field("needContinueButton", &Data::needContinueButton);
  field("nextButtonText", &Data::nextButtonText);
  field("localizedId", &Data::localizedId);
  field("additionalText", &Data::additionalText);
  field("localizedIdAddition", &Data::localizedIdAddition);
  field("enableNextButtonBG", &Data::enableNextButtonBG);
  field("hideBeforeAnswer", &Data::hideBeforeAnswer);
  field("havePreferNotToSay", &Data::havePreferNotToSay);
}
DESCRIBE(InAppSurveyWrapData) {
  field("surveyId", &InAppSurveyWrapData::surveyId);
  field("listGroupOfQuestion", &InAppSurveyWrapData::listGroupOfQuestion);
}

namespace {

// Without a key the fallback is returned as it is and Localization isn't asked.
std::string TextOfKey(const std::string& key, const std::string& fallback) {
  return key.empty() ? fallback : Localization::Get(key, fallback, false, false);
}

}  // namespace

std::string InAppSurveyAnswerData::Text() const {
  return TextOfKey(localizedId, answerContent);
}
std::string InAppSurveyData::Text() const {
  return TextOfKey(localizedId, question);
}

InAppSurveyWrapData InAppSurveyWrapData::Load() {
  std::string text = AbtestController::Instance()->GetDataOptionAb(ABName::AB_DEMOGRAPHIC2);
  if (text.empty()) text = ConfigManager::Instance()->configsFrb->demographic_data;
  InAppSurveyWrapData survey;
  // Text that can't be read as JSON is treated like a missing one: the built-in survey is read
  // into the same object.
  if (!ReadJsonText(text, survey)) ReadJsonText(DemographicSurvey(), survey);
  std::vector<InAppSurveyGroupQuestion>& pages = survey.listGroupOfQuestion;
  // InAppSurveyQuestion::SetUp calls back() and front() on a page's questions, so a page without
  // questions must not get through.
  std::erase_if(pages, [](const auto& page) { return page.listQuestions.empty(); });
  // Highest priority first. Equal ones keep the document's order: priorities 1, 5, 5 become the
  // two fives as they stood, then 1.
  std::ranges::stable_sort(pages, std::greater(), &InAppSurveyGroupQuestion::priority);
  for (InAppSurveyGroupQuestion& page : pages) {
    // From here on nextButtonText holds the text to show, so the page uses it without looking at
    // localizedId again.
    page.nextButtonText = TextOfKey(page.localizedId, page.nextButtonText);
    page.additionalText = TextOfKey(page.localizedIdAddition, page.additionalText);
    for (InAppSurveyData& question : page.listQuestions) {
      for (InAppSurveyAnswerData& answer : question.answers) {
        if (!Resources2::IsAbsoluteURL(answer.extra))
          answer.extra.clear();  // nobody has set where pictures lie
      }
    }
  }
  return survey;
}
