/*
 * Builds one page of the survey, gathers what the player chooses and hands the results to the
 * collect callback. SetUp must come first; it builds either a single question with its choices or
 * several small questions. A choice, the next button or Skip ends in PressNext, which reports once
 * and then locks the page. MoveIn and MoveOut slide the page's items in and out one after the
 * other.
 */
#include "liveops/surveys/in_app_survey_question.h"

#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "liveops/surveys/in_app_survey_event_tracking.h"

DESCRIBE(InAppMiniQuestion) {
  field("txtQuestionContent", &InAppMiniQuestion::txtQuestionContent).Required();
  field("pivotGroup1Column", &InAppMiniQuestion::pivotGroup1Column).Required();
  field("pivotGroup2Column", &InAppMiniQuestion::pivotGroup2Column).Required();
}
DESCRIBE(InAppSurveyQuestion) {
  using Page = InAppSurveyQuestion;
  field("txtQuestion", &Page::txtQuestion).Required();
  field("txtOptional", &Page::txtOptional).Required();
  field("textNextButton", &Page::textNextButton).Required();
  field("notSayTxt", &Page::notSayTxt).Required();
  field("goAnswer", &Page::goAnswer).Required();
  field("prefabMiniQuestion", &Page::prefabMiniQuestion).Required();
  field("pivotAnswers_1Column", &Page::pivotAnswers_1Column).Required();
  field("pivotAnswers_2Column", &Page::pivotAnswers_2Column).Required();
  field("pivotMiniQuestion", &Page::pivotMiniQuestion).Required();
  field("bgNextButton", &Page::bgNextButton).Required();
  field("guidelineText", &Page::guidelineText).Required();
  field("canvasCtrl", &Page::canvasCtrl).Required();
  field("moveItems", &Page::moveItems).Required();
  field("timeToNext", &Page::timeToNext);
  field("delayTime", &Page::delayTime);
  method("PressNext", &Page::PressNext);
  method("Skip", &Page::Skip);
}

namespace {

constexpr float kBeforeSliding = 0.185f;  // seconds
constexpr float kBarelySeen = 1.0f / 255;
constexpr const char* kNoAnswer = "0";

Ref<InAppSurveyAnswer> MakeAnswer(const SceneObject& pattern, SceneObject& place) {
  SceneObject& made = Instantiate(pattern, &place);
  made.SetActive(true);
  return *made.Get<InAppSurveyAnswer>();
}

}  // namespace

// Makes one choice object for each answer, in the column layout the question asks for. Just one
// choice can be on at a time, and each touch tells the page the question's id and the answer's id.
void InAppMiniQuestion::Setup(const InAppSurveyData& question, const SceneObject& answerPattern,
                              Chosen chosen) {
  // The question's own wording goes first here, and Text() with its key is used only when that is
  // empty. BuildOne asks Text() straight away.
  txtQuestionContent->SetText(question.question.empty() ? question.Text() : question.question);
  SceneObject& place = *(question.isOneColumn ? pivotGroup1Column : pivotGroup2Column);
  place.SetActive(true);
  for (const InAppSurveyAnswerData& data : question.answers) {
    const Ref<InAppSurveyAnswer> answer = MakeAnswer(answerPattern, place);
    answer->SetUp(
        data,
        [this, answer, id = question.questionId, chosen](bool) {
          // This runs on a touch, when the list has been filled, so it also reaches choices made
          // after this one.
          for (const Ref<InAppSurveyAnswer>& one : listAnswerObject_) one->SetSelectedState(one == answer);
          chosen(id, answer->GetAnswerID());
        },
        false);
    listAnswerObject_.push_back(answer);
  }
}

// ---- A page is made

void InAppSurveyQuestion::SetUp(int surveyId, InAppSurveyGroupQuestion page, Collect collect) {
  surveyId_ = surveyId;
  page_ = std::move(page);
  // Must be read before the sort, which can put another question last. The list may not be empty
  // here; Load drops such pages.
  questionId_ = page_.listQuestions.back().questionId;
  std::ranges::stable_sort(page_.listQuestions, std::greater(), &InAppSurveyData::priority);
  collectAnswerCallback_ = std::move(collect);
  Build();
}

// The order matters: BuildOne may replace notSayTxt and change needContinueButton and
// hideBeforeAnswer, so the default text is set before it and the next button after it.
void InAppSurveyQuestion::Build() {
  guidelineText->SetActive(!page_.additionalText.empty());
  txtOptional->SetText(page_.additionalText);
  notSayTxt->SetText(Localization::Get("Skip"));
  page_.listQuestions.size() > 1 ? BuildSeveral() : BuildOne();
  textNextButton->SetText(page_.nextButtonText);
  bgNextButton->colour.a = page_.enableNextButtonBG ? 1 : kBarelySeen;
  bgNextButton->object().SetActive(page_.needContinueButton && !page_.hideBeforeAnswer);
}

void InAppSurveyQuestion::BuildOne() {
  InAppSurveyData& question = page_.listQuestions.front();
  txtQuestion->SetText(question.Text());
  std::vector<InAppSurveyAnswerData>& answers = question.answers;
  // Searches from the end, so of several answers with id 0 the last one is taken.
  const auto silent =
      std::find_if(answers.rbegin(), answers.rend(), [](const auto& a) { return a.answerId == 0; });
  if (silent != answers.rend()) {
    // With such an answer the page has no next button: the first touch on a choice ends it, and
    // the answer itself becomes the text of the skip button.
    page_.needContinueButton = page_.hideBeforeAnswer = false;
    page_.havePreferNotToSay = true;
    notSayTxt->SetText(silent->Text());
    // A reverse iterator's base() lies one element further on, hence the step. With ids 3, 0, 5
    // silent.base() is at the 5 and next(silent).base() at the 0, which is erased. The text had to
    // be read first, as silent points into this vector.
    answers.erase(std::next(silent).base());
  }
  ShuffleAnswers(answers);
  SceneObject& place = *(question.isOneColumn ? pivotAnswers_1Column : pivotAnswers_2Column);
  place.SetActive(true);
  for (const InAppSurveyAnswerData& data : answers) {
    const Ref<InAppSurveyAnswer> answer = MakeAnswer(*goAnswer, place);
    answer->SetUp(
        data, [this, answer](bool isSelected) { OnChosen(*answer, isSelected); }, page_.needContinueButton);
    listAnswerObject_.push_back(answer);
    // The list has already grown by one, so the first choice lands at index 1, the second at 2,
    // and so on. moveItems therefore needs at least one item of its own beforehand.
    moveItems.insert(moveItems.begin() + std::ssize(listAnswerObject_), answer->body);
  }
}

void InAppSurveyQuestion::BuildSeveral() {
  txtQuestion->object().SetActive(false);
  pivotMiniQuestion->SetActive(true);
  // The map has one entry for each question id, so changing an answer doesn't count twice, and ids
  // must differ within a page for the sizes to meet. A change after the last answer starts another
  // NextSoon, whose PressNext then does nothing.
  const auto take = [this](int question, const std::string& answer) {
    answerForMultipleQuestion_[question] = answer;
    if (answerForMultipleQuestion_.size() == page_.listQuestions.size()) StartRoutine(NextSoon());
  };
  for (const InAppSurveyData& question : page_.listQuestions) {
    SceneObject& made = Instantiate(*prefabMiniQuestion, pivotMiniQuestion.Get());
    made.SetActive(true);
    made.Get<InAppMiniQuestion>()->Setup(question, *goAnswer, take);
  }
}

// Those that may move change places with each other.
void InAppSurveyQuestion::ShuffleAnswers(std::vector<InAppSurveyAnswerData>& answers) const {
  std::vector<InAppSurveyAnswerData> moving;
  std::ranges::copy_if(answers, std::back_inserter(moving), &InAppSurveyAnswerData::allowShuffleOrder);
  Dice().Shuffle(moving);
  // The shuffled answers are dealt back into the movable places only. With A, B, C, D, where B and
  // D may move, A and C stay and B and D may swap. What is moved in has the flag set too, so the
  // test on later places isn't disturbed.
  auto next = moving.begin();
  for (InAppSurveyAnswerData& answer : answers) {
    if (answer.allowShuffleOrder) answer = std::move(*next++);
  }
}

// ---- The player answers

void InAppSurveyQuestion::OnChosen(InAppSurveyAnswer& answer, bool isSelected) {
  if (isPressNext_) return;
  // False means the touch itself ends the page: either it has no next button, or this answer skips
  // it.
  const bool isPicked = page_.needContinueButton && !answer.Data().haveSkipFunction;
  // Cards on a page with a next button can be chosen together. Erasing first keeps an id from
  // being listed twice. A text button, or an answer that ends the page, replaces the whole choice
  // instead.
  if (isPicked && answer.Data().styleIndex != 0) {
    std::erase(listSelectedAnswer_, answer.GetAnswerID());
    if (isSelected) listSelectedAnswer_.push_back(answer.GetAnswerID());
  } else {
    for (const Ref<InAppSurveyAnswer>& one : listAnswerObject_) one->SetSelectedState(one == &answer);
    listSelectedAnswer_ = {answer.GetAnswerID()};
  }
  if (!isPicked) return void(StartRoutine(NextSoon()));
  if (page_.hideBeforeAnswer) ShowNext(!listSelectedAnswer_.empty());
}

// Button and hint take turns: the hint is back when the last choice is taken away.
void InAppSurveyQuestion::ShowNext(bool isAnswered) {
  bgNextButton->object().SetActive(isAnswered);
  guidelineText->SetActive(!isAnswered && !page_.additionalText.empty());
}

// The short wait lets the player see the choice marked before the page ends.
Routine InAppSurveyQuestion::NextSoon() {
  co_await Seconds(timeToNext);
  PressNext();
}

void InAppSurveyQuestion::Skip() {
  if (isPressNext_) return;
  listSelectedAnswer_.clear();
  for (const InAppSurveyData& question : page_.listQuestions)
    answerForMultipleQuestion_.try_emplace(question.questionId, kNoAnswer);
  PressNext();
}

void InAppSurveyQuestion::PressNext() {
  // The next button, Skip and a waiting NextSoon can all come here; only the first gets through,
  // so results are told once.
  if (std::exchange(isPressNext_, true)) return;
  AudioEffectManager::Instance()->PlayDemographicClicked();
  const bool isOne = page_.listQuestions.size() == 1;
  std::string chosen;
  // Sorted as numbers, so touching 10 and then 2 gives "2;10", whatever the order of touches; as
  // text, 10 would come first.
  std::ranges::sort(listSelectedAnswer_, {}, [](const std::string& id) { return ParseInt(id).value_or(0); });
  for (const std::string& id : listSelectedAnswer_) chosen += (chosen.empty() ? "" : ";") + id;
  if (chosen.empty()) chosen = kNoAnswer;
  for (const InAppSurveyData& question : page_.listQuestions) {
    const auto small = answerForMultipleQuestion_.find(question.questionId);
    // A small question still without an answer when next is pressed is reported with the button's
    // text.
    const std::string& told =
        small == answerForMultipleQuestion_.end() ? page_.nextButtonText : small->second;
    collectAnswerCallback_(
        {page_.groupId, question.questionId, question.questionType, isOne ? chosen : told});
  }
}

// ---- It comes and goes

void InAppSurveyQuestion::MoveIn(float seconds, Ease ease) {
  StartRoutine(SlideIn(seconds, ease));
}
void InAppSurveyQuestion::MoveOut(float seconds, Ease ease) {
  StartRoutine(SlideOut(seconds, ease));
}

Routine InAppSurveyQuestion::SlideIn(float seconds, Ease ease) {
  // The page stays hidden while it waits, so its items aren't seen at their resting places before
  // they jump aside.
  canvasCtrl->ToggleOnOff(false);
  co_await Seconds(kBeforeSliding);
  canvasCtrl->ToggleOnOff(true);
  const auto tell = IsNewUser() ? InAppSurveyEventTracking::LogFNDemographicSurveyQuestion
                                : InAppSurveyEventTracking::LogDemographicSurveyQuestion;
  tell(surveyId_, questionId_, object().SiblingIndex());
  const float far = RectOf(object()).Width();
  float delay = 0;
  for (const Ref<UiRect>& item : moveItems) {
    // Hidden items take no turn, so they leave no gap in the sequence. With 0.05 between items the
    // third visible one starts after 0.1 seconds.
    if (!item->object().IsActiveInHierarchy()) continue;
    // Set at once, since the tween begins only after its delay and the item would stand in place
    // until then.
    item->position.x = far;
    TweenNumber(*item, far, 0, seconds, [&rect = *item](float x) { rect.position.x = x; })
        .SetEase(ease)
        .SetDelay(delay);
    delay += delayTime;
  }
}

Routine InAppSurveyQuestion::SlideOut(float seconds, Ease ease) {
  co_await Seconds(kBeforeSliding);
  const float far = RectOf(object()).Width();
  float delay = 0;
  for (const Ref<UiRect>& item : moveItems) {
    if (!item->object().IsActiveInHierarchy()) continue;
    // A slide still running would write the same x. The new one starts from wherever the item is
    // now.
    KillTweens(*item);
    TweenNumber(*item, item->position.x, -far, seconds, [&rect = *item](float x) { rect.position.x = x; })
        .SetEase(ease)
        .SetDelay(delay);
    delay += delayTime;
  }
  // delay is already one step past the last item's start, so the page is switched off only after
  // the last item has arrived. With three items at 0.05 the last ends at 0.1 + seconds and the
  // wait is 0.2 + seconds.
  co_await Seconds(delay + seconds + delayTime);
  canvasCtrl->object().SetActive(false);
}
