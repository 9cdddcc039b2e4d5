/*
 * Leads the player through the survey, and holds the welcome and the page indicator that go with
 * it. InAppSurvey builds its pages hidden in Setup, plays the intro, and lets updateQuestion show
 * the page at curIndex. Answers come back through CollectAnswer, which counts leftOnPage_ down and
 * turns the page at zero. After the last page PressNext marks the survey as done, logs and saves
 * it, and ends with thanks or at once. The samples go through the same Setup and updateQuestion,
 * but skip the loading and the intro of the first frame.
 */
#include "liveops/surveys/in_app_survey.h"

#include "ads/mediation/segmentation_for_irs.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "config/abtest/kvb_config.h"
#include "config/remote/built_in_texts.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/surveys/in_app_survey_event_tracking.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/player_data_service.h"
#include "ui/effects/fade_group.h"

using Tracking = InAppSurveyEventTracking;

DESCRIBE_ENUM(PagingManager::PagingType) {
  value("ThreeDot", PagingManager::PagingType::ThreeDot);
  value("Line", PagingManager::PagingType::Line);
}
DESCRIBE(PagingIndicator) {
  field("image", &PagingIndicator::image);
  field("normalColor", &PagingIndicator::normalColor);
  field("selectedColor", &PagingIndicator::selectedColor);
}
DESCRIBE(PagingManager) {
  field("pagingType", &PagingManager::pagingType);
  field("indicatorPrefab", &PagingManager::indicatorPrefab);
  field("pivot", &PagingManager::pivot);
  field("groupLineProgress", &PagingManager::groupLineProgress);
  field("imgProgress", &PagingManager::imgProgress);
  field("numPage", &PagingManager::numPage);
}
DESCRIBE(WelcomeSurvey) {
  field("bgCanvas", &WelcomeSurvey::bgCanvas).Required();
  field("text", &WelcomeSurvey::text).Required();
  field("cover", &WelcomeSurvey::cover).Required();
  field("notes", &WelcomeSurvey::notes);
  field("transTime", &WelcomeSurvey::transTime);
  method("ShowSample", &WelcomeSurvey::ShowSample);
}
DESCRIBE(InAppSurvey) {
  field("prefabSurveyItem", &InAppSurvey::prefabSurveyItem).Required();
  field("pivotSurvey", &InAppSurvey::pivotSurvey).Required();
  field("introCanvas", &InAppSurvey::introCanvas).Required();
  field("surveyCanvas", &InAppSurvey::surveyCanvas).Required();
  field("outtroCanvas", &InAppSurvey::outtroCanvas).Required();
  field("letFind", &InAppSurvey::letFind).Required();
  field("tellUs", &InAppSurvey::tellUs).Required();
  field("pagingManager", &InAppSurvey::pagingManager);
  field("curIndex", &InAppSurvey::curIndex);
  field("transTime", &InAppSurvey::transTime);
  field("ease", &InAppSurvey::ease);
  method("ShowSample", &InAppSurvey::ShowSample);
  method("ShowSampleOne", &InAppSurvey::ShowSampleOne);
  method("ShowSampleAges", &InAppSurvey::ShowSampleAges);
  method("ShowSampleSeveral", &InAppSurvey::ShowSampleSeveral);
  method("ShowSampleLong", &InAppSurvey::ShowSampleLong);
  method("ShowSampleIntro", &InAppSurvey::ShowSampleIntro);
  method("ShowSampleThanks", &InAppSurvey::ShowSampleThanks);
}

// ---- Dots

void PagingManager::OnFirstFrame() {
  // Without dots listIndicator stays empty, and ShowIndicator then has nothing to light. They are
  // made once, here, so numPage has to be right before the first frame.
  if (preferences().GetInt(PreferenceKey::kIsSurveyDone) == 1 || pagingType == PagingType::Line) return;
  for (int i = 0; i < numPage; ++i) {
    SceneObject& made = Instantiate(*indicatorPrefab, pivot.Get());
    made.SetActive(false);
    listIndicator.push_back(*made.Get<PagingIndicator>());
  }
}

void PagingManager::ShowIndicator(int page) {
  if (pagingType == PagingType::Line) {
    // Pages count from 0: of three, page 0 fills a third and page 2 the whole line. The max keeps
    // a numPage of 0 from dividing by zero. The line is hidden at -1 and at numPage, the places
    // before the first page and after the last.
    imgProgress->style.fillAmount = float(page + 1) / float(std::max(numPage, 1));
    return groupLineProgress->SetActive(page != numPage && page != -1);
  }
  for (int i = 0; i < int(listIndicator.size()); ++i) {
    listIndicator[size_t(i)]->object().SetActive(true);
    listIndicator[size_t(i)]->SetSelected(i == page);
  }
}

// ---- The welcome

void WelcomeSurvey::OnFirstFrame() {
  SetDefaultText();
  AudioEffectManager::Instance()->PlaySound(notes, 0.8f);
  StartRoutine(ShowWelcome());
}

void WelcomeSurvey::SetDefaultText() {
  const KVBConfig& other = KVBConfig::GetCurrentConfig();
  const bool isBack = PlayerDataService::Instance()->isTutorialDone();
  std::string key = isBack ? "SURVEY_DEMO_WELCOME_BACK_01" : "SURVEY_DEMO_WELCOME_GENERAL_SHORT_02";
  // A configured text wins over both defaults. If the config is enabled but names no text, the
  // default stays, though the picture below still changes.
  if (other.enable && !other.localizeIntro.empty()) key = other.localizeIntro;
  text->SetText(Localization::Get(key));
  const char* const picture = other.enable ? "demographic_intro2" : "demographic_intro1";
  LoadResourceLater<Sprite>(
      picture, [this](Ref<Sprite> sprite) { cover->sprite = sprite; }, *this);
}

// With transTime 1 the welcome stands for 3.5 seconds, fades for one more and is switched off at
// 4.5.
Routine WelcomeSurvey::ShowWelcome() {
  co_await Seconds(transTime * 3.5f);
  FadeGroup(*bgCanvas, 0, transTime);
  // Sent as the fade begins, not when it ends, so listeners can start while the welcome is still
  // going.
  MessageBus::Announce(Message(MessageBusType::DoneWelcomeInappSurvey));
  preferences().SetInt(InAppSurvey::SHOWN_WELCOME, 1);
  preferences().Save();
  co_await Seconds(transTime);
  object().SetActive(false);
}

// ---- The survey

void InAppSurvey::OnFirstFrame() {
  // ShowSampleOf has already built its pages; going on would add those of the real survey and
  // start the intro over them.
  if (isSample_) return;
  Setup(InAppSurveyWrapData::Load());
  IsNewUser() ? Tracking::LogFNDemographicIntro() : Tracking::LogDemographicIntro();
  StartRoutine(ShowIntro());
}

void InAppSurvey::Setup(InAppSurveyWrapData survey) {
  surveyData_ = std::move(survey);
  for (CanvasGroupController* const part : {introCanvas.Get(), surveyCanvas.Get(), outtroCanvas.Get()})
    part->ToggleOnOff(false);
  for (const InAppSurveyGroupQuestion& page : surveyData_.listGroupOfQuestion) {
    InAppSurveyQuestion& made = *Instantiate(*prefabSurveyItem, pivotSurvey.Get()).Get<InAppSurveyQuestion>();
    made.object().SetActive(true);
    // Results of all pages come to the one CollectAnswer, which therefore goes by the count for
    // the present page.
    made.SetUp(surveyData_.surveyId, page, [this](const auto& result) { CollectAnswer(result); });
    made.object().SetActive(false);
    // Kept in the order of listGroupOfQuestion, as updateQuestion uses one index for both lists.
    listQuestions_.push_back(made);
  }
  if (pagingManager) pagingManager->object().SetActive(false);
}

Routine InAppSurvey::ShowIntro() {
  UiRect& line = *(PlayerDataService::Instance()->isTutorialDone() ? tellUs : letFind);
  // The full width of the survey, so that the line starts wholly to one side and leaves wholly to
  // the other.
  const float far = RectOf(object()).Width();
  const auto slide = [this, &line](float from, float to) {
    // Set at once, so that the line isn't seen at its old place before the tween's first step.
    line.position.x = from;
    return TweenNumber(line, from, to, transTime, [&line](float x) { line.position.x = x; }).SetEase(ease);
  };
  introCanvas->ToggleOnOff(true);
  line.object().SetActive(true);
  slide(far, 0);
  // Counted from the start of the slide: with transTime 0.5 the line takes half a second to come
  // in and stands for another 1.5.
  co_await Seconds(transTime * 4);
  slide(0, -far).OnComplete([this] { introCanvas->object().SetActive(false); });
  surveyCanvas->ToggleOnOff(true);
  updateQuestion();
}

// With curIndex 2, page 2 moves in, page 1 moves out and page 0 is off. When curIndex has passed
// the last page, that page moves out and none follows.
void InAppSurvey::updateQuestion() {
  for (int i = 0; i < int(listQuestions_.size()); ++i) {
    InAppSurveyQuestion& page = *listQuestions_[size_t(i)];
    if (i == curIndex) {
      page.object().SetActive(true);
      page.MoveIn(transTime, ease);
      leftOnPage_ = surveyData_.listGroupOfQuestion[size_t(i)].listQuestions.size();
    } else if (i == curIndex - 1) {
      page.MoveOut(transTime, ease);
    } else {
      page.object().SetActive(false);
    }
  }
}

void InAppSurvey::Skip() {
  // During the intro there is no question to skip, and after the last page curIndex equals the
  // size of the list.
  if (surveyCanvas->isON() && size_t(curIndex) < listQuestions_.size())
    listQuestions_[size_t(curIndex)]->Skip();
}

void InAppSurvey::CollectAnswer(const InAppSurveyAnswerResult& result) {
  surveyResult_.push_back(result);
  PlayerDataModel& player = Profile();
  // A second answer to the same question replaces the first in the profile, while surveyResult_
  // keeps both for the log and the final message.
  player.demographicData[std::to_string(result.questionId)] = result.answer;
  player.NeedSave();
  SegmentationForIRS::SetDemographicInfo(result.questionId, result.answer);
  // Relies on one result for each question: a page with two goes from 2 to 1 and turns at 0.
  if (--leftOnPage_ == 0) PressNext();
}

void InAppSurvey::SetDone() {
  preferences().SetInt(PreferenceKey::kIsSurveyDone, 1);
  preferences().Delete(SHOWN_WELCOME);
  preferences().Save();
}

void InAppSurvey::PressNext() {
  ++curIndex;
  // Runs before the check for the end, because the last page also has to move out.
  updateQuestion();
  if (size_t(curIndex) < listQuestions_.size()) return;
  SetDone();
  Tracking::LogDemographicSurvey(surveyData_.surveyId, surveyResult_);
  (IsNewUser() ? Tracking::LogFNDemographicSurveyEnd
               : Tracking::LogDemographicSurveyEnd)(surveyData_.surveyId);
  PlayerDataService::Instance()->ForceSave(true);
  // During the tutorial there are no thanks, so that the survey ends at once. The cast gives both
  // branches the type void, which the conditional needs.
  PlayerDataService::Instance()->isTutorialDone() ? void(StartRoutine(ShowOuttro())) : Finish();
}

Routine InAppSurvey::ShowOuttro() {
  surveyCanvas->ToggleFadeOnOff(false, transTime);
  co_await Seconds(transTime);
  Tracking::LogDemographicSurveyThanks();
  outtroCanvas->object().Find("Cat")->Get<Animator>()->Play();
  outtroCanvas->ToggleFadeOnOff(true, transTime);
  // With transTime 0.5 the thanks take 3 seconds, their fade included, after the half second in
  // which the questions faded.
  co_await Seconds(transTime * 6);
  Finish();
}

void InAppSurvey::Finish() {
  // The answers go out before the object is switched off; this is the common end of both ways out
  // of PressNext.
  MessageBus::Announce(Message(MessageBusType::DoneInappSurvey, surveyResult_));
  object().SetActive(false);
}

// ---- Samples

void InAppSurvey::ShowSampleOf(InAppSurveyWrapData survey, int page) {
  isSample_ = true;
  // An intro still waiting would otherwise wake later, slide its line away and call updateQuestion
  // over the sample.
  StopAllRoutines();
  // The list has to be empty before Setup appends to it, or curIndex would point at pages of the
  // earlier sample.
  for (const Ref<InAppSurveyQuestion>& earlier : std::exchange(listQuestions_, {}))
    DestroyNow(earlier->object());
  Setup(std::move(survey));
  surveyCanvas->ToggleOnOff(true);
  curIndex = page;
  updateQuestion();
}
void InAppSurvey::ShowSamplePage(int page) {
  ShowSampleOf(InAppSurveyWrapData::Load(), page);
}
void InAppSurvey::ShowSampleSeveral() {
  InAppSurveyWrapData survey = InAppSurveyWrapData::Load();
  std::vector<InAppSurveyGroupQuestion>& pages = survey.listGroupOfQuestion;
  // Puts the first questions of the second and third pages on one page, so the loaded survey needs
  // at least three. The new list is built from copies before it replaces the old one.
  pages = {{.listQuestions = {pages[1].listQuestions[0], pages[2].listQuestions[0]}}};
  for (InAppSurveyData& question : pages[0].listQuestions) question.answers.resize(3);
  pages[0].listQuestions[0].isOneColumn = false;
  ShowSampleOf(std::move(survey), 0);
}
void InAppSurvey::ShowSampleLong() {
  InAppSurveyWrapData survey = InAppSurveyWrapData::Load();
  InAppSurveyData& question = survey.listGroupOfQuestion[0].listQuestions[0];
  question.localizedId = SampleTexts::kLongTitle;
  question.question = SampleTexts::kLongTitle;
  for (InAppSurveyAnswerData& answer : question.answers) {
    answer.localizedId.clear();
    answer.answerContent = "Music for the quiet hours of a long evening";
  }
  // A copy, because a vector may not insert a range of its own elements: growing would invalidate
  // the iterators. Four answers become eight.
  const std::vector<InAppSurveyAnswerData> more = question.answers;
  question.answers.insert(question.answers.end(), more.begin(), more.end());
  ShowSampleOf(std::move(survey), 0);
}
void InAppSurvey::ShowSampleIntro() {
  // An empty survey makes no pages, so the intro stands alone, without its slide.
  ShowSampleOf({}, 0);
  introCanvas->ToggleOnOff(true);
  tellUs->object().SetActive(true);
}
void InAppSurvey::ShowSampleThanks() {
  ShowSampleOf({}, 0);
  outtroCanvas->ToggleOnOff(true);
}
