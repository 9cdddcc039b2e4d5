#pragma once

#include "engine/draw/animator.h"
#include "engine/sound/clip.h"
#include "liveops/surveys/in_app_survey_question.h"

// A dot for each page.
class PagingIndicator : public Component {
 public:
  Ref<Image> image;
  Colour normalColor, selectedColor;
  void SetSelected(bool isSelected) {
    if (image) image->colour = isSelected ? selectedColor : normalColor;
  }
};

// How far the player has come through some pages: as dots or as a line. The survey hides it: nobody should
// count what is still to come.
class PagingManager : public Component {
 public:
  enum class PagingType : int32_t { ThreeDot = 0, Line = 1 };
  PagingType pagingType = PagingType::ThreeDot;
  Ref<SceneObject> indicatorPrefab, pivot, groupLineProgress;
  std::vector<Ref<PagingIndicator>> listIndicator;
  Ref<Image> imgProgress;
  int numPage = 3;

  void SetUp(int pages) { numPage = pages; }
  void ShowIndicator(int page);
  void OnFirstFrame() override;
};

// Greets who is to be asked, and goes by itself.
class WelcomeSurvey : public Component {
 public:
  Ref<CanvasGroup> bgCanvas;
  Ref<TextOrv> text;
  Ref<Image> cover;
  Ref<AudioClip> notes;
  float transTime = 1;  // seconds

  void OnFirstFrame() override;
  void ShowSample() { SetDefaultText(); }

 private:
  void SetDefaultText();
  Routine ShowWelcome();
};

// The survey about the player: a line, one question after the other, and thanks. What was answered stands in
// the profile at once.
class InAppSurvey : public Component {
 public:
  static constexpr const char* SHOWN_WELCOME = "TEMP_SHOWN_WELCOME";  // there until the survey is done

  Ref<SceneObject> prefabSurveyItem, pivotSurvey;
  Ref<CanvasGroupController> introCanvas, surveyCanvas, outtroCanvas;
  Ref<UiRect> letFind, tellUs;  // for who plays the first song yet, and for others
  Ref<PagingManager> pagingManager;
  int curIndex = 0;
  float transTime = 0.5f;  // seconds
  Ease ease = Ease::OutQuad;

  void OnFirstFrame() override;
  void Skip();  // the present question
  static void SetDone();

  void ShowSample() { ShowSamplePage(0); }
  void ShowSampleOne() { ShowSamplePage(1); }
  void ShowSampleAges() { ShowSamplePage(2); }
  void ShowSampleSeveral();
  void ShowSampleLong();
  void ShowSampleIntro();
  void ShowSampleThanks();

 private:
  void Setup(InAppSurveyWrapData survey);
  void CollectAnswer(const InAppSurveyAnswerResult& result);
  void PressNext();
  void updateQuestion();
  Routine ShowIntro();
  Routine ShowOuttro();
  void Finish();
  void ShowSamplePage(int page);
  void ShowSampleOf(InAppSurveyWrapData survey, int page);

  InAppSurveyWrapData surveyData_;
  std::vector<Ref<InAppSurveyQuestion>> listQuestions_;
  SurveyAnswers surveyResult_;
  size_t leftOnPage_ = 0;  // questions whose answer hasn't come
  bool isSample_ = false;
};
