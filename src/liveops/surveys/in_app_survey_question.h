#pragma once

#include "engine/ui/controls.h"
#include "liveops/surveys/in_app_survey_answer.h"
#include "onboarding/choice/in_app_survey_answer_result.h"
#include "ui/panels.h"

// A small question among several on a page.
class InAppMiniQuestion : public Component {
 public:
  Ref<TextOrv> txtQuestionContent;
  Ref<SceneObject> pivotGroup1Column, pivotGroup2Column;

  using Chosen = std::function<void(int questionId, const std::string& answer)>;
  void Setup(const InAppSurveyData& question, const SceneObject& answerPattern, Chosen chosen);

 private:
  std::vector<Ref<InAppSurveyAnswer>> listAnswerObject_;
};

// A page of the survey about the player. It tells its results once: one for each of its questions.
class InAppSurveyQuestion : public Component {
 public:
  using Collect = std::function<void(const InAppSurveyAnswerResult&)>;

  Ref<TextOrv> txtQuestion, txtOptional, textNextButton, notSayTxt;
  Ref<SceneObject> goAnswer;  // the pattern of a choice
  Ref<SceneObject> prefabMiniQuestion;
  Ref<SceneObject> pivotAnswers_1Column, pivotAnswers_2Column, pivotMiniQuestion;
  Ref<Image> bgNextButton;
  Ref<SceneObject> guidelineText;
  Ref<CanvasGroupController> canvasCtrl;
  std::vector<Ref<UiRect>>
      moveItems;  // what slides in, one after the other; the choices come after the first
  float timeToNext = 0.1f, delayTime = 0.05f;  // seconds

  void SetUp(int surveyId, InAppSurveyGroupQuestion page, Collect collect);
  void PressNext();
  void Skip();  // the player would rather not say
  void MoveIn(float seconds, Ease ease);
  void MoveOut(float seconds, Ease ease);

 private:
  void Build();
  void BuildOne();
  void BuildSeveral();
  void ShuffleAnswers(std::vector<InAppSurveyAnswerData>& answers) const;
  void OnChosen(InAppSurveyAnswer& answer, bool isSelected);
  void ShowNext(bool isAnswered);
  Routine NextSoon();
  Routine SlideIn(float seconds, Ease ease);
  Routine SlideOut(float seconds, Ease ease);

  InAppSurveyGroupQuestion page_;
  int surveyId_ = 0, questionId_ = 0;  // of several questions the document's last one
  Collect collectAnswerCallback_;
  std::vector<Ref<InAppSurveyAnswer>> listAnswerObject_;
  std::vector<std::string> listSelectedAnswer_;           // of a page with one question
  std::map<int, std::string> answerForMultipleQuestion_;  // of one with several
  bool isPressNext_ = false;
};
