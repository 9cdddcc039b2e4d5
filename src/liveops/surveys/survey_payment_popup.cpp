/*
 * Leads the player through a survey page by page in one popup and reports how it went. OnSet
 * copies the survey and Open resets the state; OnSend and OnBackClick then keep the current answer
 * and change pages behind a fade. config_->questions, answers_ and time_ share the page index,
 * though answers_ reaches only as far as the player got. A filled time_ also marks a survey as
 * running, and OnClose empties it. While isAnimating_ is set, sending, going back and closing are
 * ignored.
 */
#include "liveops/surveys/survey_payment_popup.h"

#include "analytics/analytics_helper.h"
#include "base/util/helpers.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/layout.h"
#include "liveops/surveys/survey_controller.h"
#include "navigation/messages/message_popup.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "ui/effects/fade_group.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Params;

DESCRIBE(SurveyPaymentPopup) {
  using Popup = SurveyPaymentPopup;
  base<SVView>();
  field("group", &Popup::group).Required();
  field("bg", &Popup::bg).Required();
  field("titleTxt", &Popup::titleTxt).Required();
  field("pageTxt", &Popup::pageTxt).Required();
  field("introTxt", &Popup::introTxt).Required();
  field("contentTxt", &Popup::contentTxt).Required();
  field("buttonTxt", &Popup::buttonTxt).Required();
  field("window", &Popup::window).Required();
  field("optionGroup", &Popup::optionGroup).Required();
  field("toggles", &Popup::toggles).Required();
  field("other", &Popup::other).Required();
  field("input", &Popup::input).Required();
  field("inputAnswer", &Popup::inputAnswer).Required();
  field("buttonSend", &Popup::buttonSend).Required();
  field("buttonBack", &Popup::buttonBack).Required();
  method("OnSend", &Popup::OnSend);
  method("OnBackClick", &Popup::OnBackClick);
  method("OnClose", &Popup::OnClose);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleSeveral", &Popup::ShowSampleSeveral);
  method("ShowSampleText", &Popup::ShowSampleText);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleIntro", &Popup::ShowSampleIntro);
}

namespace {

constexpr float kPageChange = 0.35f;                       // seconds, each for going dark and for coming back
constexpr float kMostOfPage = 716, kMostOfQuestion = 240;  // in height; answers that don't fit scroll
constexpr size_t kReportedLetters = 100;                   // of a text
constexpr const char *kSendLabel = "83", *kNextLabel = "683", *kBeginLabel = "1096";

std::string JoinKeys(const std::vector<std::string>& keys) {
  std::string joined;
  for (const std::string& key : keys) joined += (joined.empty() ? "" : "_") + key;
  return joined;
}

// Cuts by code points rather than bytes, so a letter of several bytes isn't split. The view looks
// into a temporary that lives until the end of this statement, so it can't be kept in a variable.
std::string FirstLetters(const std::string& text) {
  return ToUtf8(std::u32string_view(ToUtf32(text)).substr(0, kReportedLetters));
}

}  // namespace

const SurveyQuestion& SurveyPaymentPopup::Question() const {
  return config_->questions[size_t(pageIdx_)];
}
bool SurveyPaymentPopup::IsOnly() const {
  return Question().choiceType == "only";
}

void SurveyPaymentPopup::OnCreated() {
  SVView::OnCreated();
  // Only the pattern row is connected here; ShowOptions connects the rows it makes from it.
  toggles.front()->changed.Add(this, &SurveyPaymentPopup::OnChangeToggle);
  other->changed.Add(this, &SurveyPaymentPopup::OnChangeOtherToggle);
  input->changed.Add(this, &SurveyPaymentPopup::OnEditInput);
  inputAnswer->changed.Add(this, &SurveyPaymentPopup::OnEditInputAnswer);
}

void SurveyPaymentPopup::OnSet(const Any& data) {
  const auto* const given = data.As<NewSurveyData>();
  if (!given) return OnClose();
  type_ = given->type;
  // Stored before the survey is looked up, so the caller is also called back when there is nothing
  // to show.
  closePopupCb_ = given->OnCloseCb;
  SurveyController::UpdateCondition(type_);
  const ConfigSurveyItem* const survey = SurveyController::GetPopupDataByEnum(type_);
  if (!survey || survey->questions.empty()) return OnClose();
  // A copy of its own, so the open popup doesn't depend on the controller's document staying as it
  // is.
  config_ = std::make_shared<ConfigSurveyItem>(*survey);
  Open();
  // Must follow Open, which drops the answers and times of an earlier survey.
  Report("popup_survey_show", false, false);
}

void SurveyPaymentPopup::Open() {
  // One counter for each question. From here on OnClose has a survey to report.
  time_.assign(config_->questions.size(), 0);
  answers_.clear();
  pageIdx_ = 0;
  completeSurvey_ = isAnimating_ = false;
  // A fade left from earlier use would go on changing alpha after it is set below.
  KillTweens(*this);
  KillTweens(*group);
  group->alpha = 1;
  titleTxt->SetText(Localization::Get(config_->title));
  buttonBack->object().SetActive(false);
  const bool hasIntro = !config_->intro.empty();
  introTxt->object().SetActive(hasIntro);
  for (SceneObject* const part :
       {&pageTxt->object(), &contentTxt->object(), window.Get(), &inputAnswer->object()})
    part->SetActive(!hasIntro);
  if (hasIntro) {
    introTxt->SetText(Localization::Get(config_->intro));
    buttonTxt->SetText(Localization::Get(kBeginLabel));
    buttonSend->interactable = true;
  } else {
    ResetStatus();
    SetupQuestionPage();
    buttonSend->interactable = false;
  }
  Resize(0);
}

void SurveyPaymentPopup::OnFrame() {
  // Coming back to a page adds to its earlier time. After OnClose time_ is empty and nothing is
  // counted.
  if (size_t(pageIdx_) < time_.size()) time_[size_t(pageIdx_)] += Time().DeltaTime();
}

// ---- A page

void SurveyPaymentPopup::SetupQuestionPage() {
  if (size_t(pageIdx_) >= config_->questions.size()) return LogError("xxx page out of range");
  const SurveyQuestion& question = Question();
  const bool isText = question.choiceType == "free";
  contentTxt->object().SetActive(true);
  contentTxt->SetText(Localization::Get(question.content));
  pageTxt->object().SetActive(true);
  pageTxt->SetText(std::to_string(pageIdx_ + 1) + "/" + std::to_string(config_->questions.size()));
  buttonTxt->SetText(
      Localization::Get(size_t(pageIdx_) + 1 == config_->questions.size() ? kSendLabel : kNextLabel));
  inputAnswer->object().SetActive(isText);
  window->SetActive(!isText);
  if (!isText) ShowOptions(question);
}

// Rows are reused from page to page: missing ones are cloned from the first, surplus ones are
// hidden. After a page with five options, one with three leaves two rows hidden.
void SurveyPaymentPopup::ShowOptions(const SurveyQuestion& question) {
  const std::vector<std::string> options =
      question.options.empty() ? std::vector<std::string>() : Split(question.options, ',');
  while (toggles.size() < options.size()) {
    Toggle& made = Instantiate(*toggles.front(), &optionGroup->object());
    // Removing before adding leaves one handler, even if the clone brought the pattern's along.
    made.changed.Remove(this, &SurveyPaymentPopup::OnChangeToggle);
    made.changed.Add(this, &SurveyPaymentPopup::OnChangeToggle);
    toggles.push_back(made);
  }
  // A shared group makes the rows exclude each other. Without it several can be on, and the marks
  // change from round to square to match.
  const Ref<ToggleGroup> shared = IsOnly() ? optionGroup : nullptr;
  const auto dress = [&](Toggle& row, bool isShown) {
    row.object().SetActive(isShown);
    row.group = isShown ? shared : nullptr;
    for (const char* const mark : {"Off", "On"}) {
      row.object().Find(mark)->Find("Round")->SetActive(bool(shared));
      row.object().Find(mark)->Find("Square")->SetActive(!shared);
    }
  };
  for (size_t i = 0; i < toggles.size(); ++i) {
    Toggle& row = *toggles[i];
    dress(row, i < options.size());
    if (i >= options.size()) continue;
    // The object's name carries the option's key: Read returns it as the answer and
    // FillOutOldChoice finds the row by it.
    row.object().SetName(options[i]);
    row.object().Find("Label")->Get<Label>()->SetText(Localization::Get(options[i]));
  }
  dress(*other, question.otherAnswer);
  // Newly cloned rows join the same parent, so these two are moved behind them each time, the text
  // box last and thus right after its toggle.
  other->object().SetSiblingIndex(int(optionGroup->object().children().size()));
  input->object().SetSiblingIndex(int(optionGroup->object().children().size()));
  window->Get<ScrollView>()->SetOffset({});
}

// Clears the inputs for the page in pageIdx_, which must already be the new one because Question()
// decides whether the button starts enabled. The values are set silently, so the handlers don't
// answer to the clearing.
void SurveyPaymentPopup::ResetStatus() {
  for (const Ref<Toggle>& toggle : toggles) {
    toggle->group = nullptr;
    toggle->SetSilently(false);
  }
  other->group = nullptr;
  other->SetSilently(false);
  input->SetSilently("");
  input->interactable = false;
  input->object().SetActive(false);
  inputAnswer->SetSilently("");
  toggleOk_ = inputOk_ = false;
  buttonSend->interactable = Question().optional;
}

// Puts back what was kept for this page, if anything. It has to run after SetupQuestionPage, when
// the rows bear this page's keys. Here the values are set with SetOn and SetText rather than
// silently, so that the handlers open the button again.
void SurveyPaymentPopup::FillOutOldChoice() {
  if (size_t(pageIdx_) >= answers_.size()) return;
  const Answer answer = answers_[size_t(pageIdx_)];
  if (Question().choiceType == "free") return inputAnswer->SetText(answer.text);
  for (const std::string& key : answer.chosen) {
    const auto row =
        std::ranges::find(toggles, key, [](const Ref<Toggle>& toggle) { return toggle->object().name(); });
    if (row != toggles.end()) (*row)->SetOn(true);
  }
  if (answer.text.empty()) return;
  // The text goes in before the toggle, because OnChangeOtherToggle looks at it to decide whether
  // the answer is complete.
  input->SetText(answer.text);
  other->SetOn(true);
}

// ---- When the player may go on

void SurveyPaymentPopup::ShowButton() {
  buttonSend->interactable = toggleOk_ || (!IsOnly() && inputOk_);
}

// Looks over the rows afresh instead of trusting the new value: where several may be chosen,
// switching one off can leave others on.
void SurveyPaymentPopup::OnChangeToggle(bool) {
  toggleOk_ = std::ranges::any_of(toggles, [](const Ref<Toggle>& toggle) { return toggle->IsOn(); });
  ShowButton();
}

void SurveyPaymentPopup::OnChangeOtherToggle(bool isOn) {
  input->interactable = isOn;
  input->object().SetActive(isOn);
  // During a page change FillOutOldChoice may switch this on; only a toggle outside of that takes
  // the focus. The size is left alone too, as Change calls Resize itself.
  if (isOn && !isAnimating_) input->Focus();
  inputOk_ = isOn && !input->Text().empty();
  // With a single choice the "other" row counts only with a text. With several, a chosen row is
  // enough even while the text is empty.
  buttonSend->interactable = inputOk_ || (!IsOnly() && toggleOk_);
  if (!isAnimating_) Resize(kPageChange);
}

void SurveyPaymentPopup::OnEditInput(const std::string& text) {
  inputOk_ = !text.empty();
  buttonSend->interactable = inputOk_ || (!IsOnly() && toggleOk_);
}

void SurveyPaymentPopup::OnEditInputAnswer(const std::string& text) {
  // An optional question may be sent with the text erased again.
  inputOk_ = !text.empty() || Question().optional;
  buttonSend->interactable = inputOk_;
}

// ---- The way

void SurveyPaymentPopup::Change(std::function<void()> atDark) {
  isAnimating_ = true;
  FadeGroup(*group, 0, kPageChange).OnComplete([this, atDark = std::move(atDark)] {
    atDark();
    Resize(kPageChange);
    FadeGroup(*group, 1, kPageChange).OnComplete([this] { isAnimating_ = false; });
  });
}

void SurveyPaymentPopup::GoTo(int page) {
  // Changed before the fade, since the steps in the dark work on the new page. The old page's
  // answer must therefore be kept before GoTo is called.
  pageIdx_ = page;
  buttonBack->object().SetActive(page > 0);
  Change([this] {
    ResetStatus();
    SetupQuestionPage();
    FillOutOldChoice();
  });
}

// As high as the page wants it.
void SurveyPaymentPopup::Resize(float seconds) {
  if (!config_) return;
  // The sizes measured below would otherwise still be those of the former contents.
  ForceLayout(*window);
  ForceLayout(bg->object());
  // Question and answers share one height: a question that wants 300 is held to 240 and leaves the
  // answers at most 476, one of 100 leaves them up to 616.
  const float question = std::min(contentTxt->PreferredSize().y, kMostOfQuestion);
  contentTxt->object().Get<LayoutElement>()->preferredHeight = question;
  window->Get<LayoutElement>()->minHeight =
      std::min(PreferredSizeOf(optionGroup->object()).y, kMostOfPage - question);
  ForceLayout(bg->object());
  const float height = PreferredSizeOf(bg->object()).y;
  // A resize still under way would pull the height towards its old goal.
  KillTweens(*bg);
  if (seconds <= 0) return bg->SetHeight(height);
  TweenNumber(*bg, bg->Height(), height, seconds, [this](float now) { bg->SetHeight(now); });
}

SurveyPaymentPopup::Answer SurveyPaymentPopup::Read() const {
  if (Question().choiceType == "free") return {.chosen = {}, .text = inputAnswer->Text()};
  Answer answer;
  for (const Ref<Toggle>& toggle : toggles) {
    // Hidden rows belong to other pages and must not count.
    if (toggle->object().IsActive() && toggle->IsOn()) answer.chosen.push_back(toggle->object().name());
  }
  // The text counts only while its toggle is on; an empty one leaves no trace in the answer.
  if (other->IsOn()) answer.text = input->Text();
  return answer;
}

// False where there is no answer yet.
bool SurveyPaymentPopup::Keep() {
  Answer answer = Read();
  const bool isThere = !answer.chosen.empty() || !answer.text.empty();
  const auto page = size_t(pageIdx_);
  // Leaving an optional page unanswered still makes an empty entry, so it is reported as seen. A
  // required page without an answer gets none. An entry that exists is overwritten below even with
  // nothing, so a withdrawn answer doesn't return.
  if (answers_.size() <= page && (isThere || Question().optional)) answers_.resize(page + 1);
  if (page < answers_.size()) answers_[page] = std::move(answer);
  return isThere;
}

void SurveyPaymentPopup::OnSend() {
  if (isAnimating_ || time_.empty()) return;
  // With the intro on show the same button only begins the survey: the first page takes the
  // intro's place and pageIdx_ stays 0.
  if (introTxt->object().IsActive()) {
    Report("popup_survey_start", true, false);
    return Change([this] {
      introTxt->object().SetActive(false);
      ResetStatus();
      SetupQuestionPage();
    });
  }
  // Keep stands first so that it also runs for optional questions.
  if (!Keep() && !Question().optional) return;
  if (size_t(pageIdx_) + 1 < config_->questions.size()) return GoTo(pageIdx_ + 1);
  Send();
}

// The order matters: Report reads time_, which OnClose empties, and completeSurvey_ must be set
// before OnClose, or the finished survey would be reported as closed as well.
void SurveyPaymentPopup::Send() {
  Report("popup_survey_send", false, true);
  completeSurvey_ = true;
  SurveyController::UpdateCondition(type_, true);
  OnClose();
  MessagePopup::MessagePopupData thanks;
  thanks.type = MessagePopup::MessagePopupType::Ok;
  thanks.title = Localization::Get("800");
  thanks.content = Localization::Get("865");
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessagePopup, thanks);
}

void SurveyPaymentPopup::OnBackClick() {
  if (isAnimating_ || pageIdx_ == 0) return;
  // The result doesn't matter: the player may go back without having answered.
  Keep();
  GoTo(pageIdx_ - 1);
}

void SurveyPaymentPopup::OnKeyBack() {
  if (isAnimating_ || Cantrels::SceneManager::Instance()->IsWaiting()) return;
  pageIdx_ > 0 ? OnBackClick() : OnClose();
}

void SurveyPaymentPopup::OnClose() {
  if (isAnimating_) return;
  SVView::OnClose();
  // Needs the times, so it comes before they are cleared. An empty time_ means that no survey was
  // opened or that this one has been closed already.
  if (!completeSurvey_ && !time_.empty()) Report("popup_survey_close", false, true);
  time_.clear();
  // The callback is taken out before it is called, so closing twice calls it once.
  Helpers::Callback(std::exchange(closePopupCb_, nullptr));
}

// ---- What the makers hear

void SurveyPaymentPopup::Report(const char* event, bool withQuestions, bool withAnswers) {
  const int before = preferences().GetInt(GlobalService::LAST_SESSION_DAYDIFF);
  Params params{{"name", config_->name},
                {"session_day", PlayerDataService::Instance()->install_day_0h - before}};
  for (size_t i = 0; i < config_->questions.size(); ++i) {
    const SurveyQuestion& question = config_->questions[i];
    const std::string number = std::to_string(i + 1), asked = question.content + ";" + question.choiceType;
    if (withQuestions) params.push_back({"question_" + number, asked});
    if (!withAnswers || i >= answers_.size()) continue;
    const Answer& answer = answers_[i];
    std::string told = asked + ";" + JoinKeys(answer.chosen);
    // With nothing chosen a semicolon is left at the end. For content "c" and type "any", keys a
    // and b give "c;any;a_b", no key gives "c;any", and a text alone "c;any;other".
    told.erase(told.find_last_not_of(';') + 1);
    const std::string name = "answer_" + number;
    params.push_back({name, answer.text.empty() ? told : told + ";other"});
    if (!answer.text.empty()) params.push_back({name + "_other", FirstLetters(answer.text)});
    // Whole seconds, rounded to the nearest: 3.7 is sent as 4.
    params.push_back({name + "_time", int(std::nearbyint(time_[i]))});
  }
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, std::move(params));
}

// ---- Samples

void SurveyPaymentPopup::ShowSamplePage(SurveyQuestion question, const char* intro) {
  ConfigSurveyItem survey;
  survey.title = "This evening";
  survey.intro = intro;
  survey.questions = {std::move(question), {}, {}};
  config_ = std::make_shared<ConfigSurveyItem>(std::move(survey));
  Open();
}
void SurveyPaymentPopup::ShowSample() {
  ShowSamplePage({"How did the last song feel?", "only", "Too easy,Just right,Too hard"});
  // Open has just made a row for each of the three options, so this index exists.
  toggles[1]->SetOn(true);
}
void SurveyPaymentPopup::ShowSampleSeveral() {
  ShowSamplePage({"What do you play for?", "any", "The music,The stars,A quiet moment", true});
  toggles[0]->SetOn(true);
  other->SetOn(true);
}
void SurveyPaymentPopup::ShowSampleText() {
  ShowSamplePage({.content = "What would you like to play here?",
                  .choiceType = "free",
                  .options = "",
                  .optional = true});
}
void SurveyPaymentPopup::ShowSampleLong() {
  const std::string option = "Because it is the best thing to do on a long evening at home with friends";
  std::string options = option;
  // Nine more after the first make ten rows with the same long text.
  for (int i = 0; i < 9; ++i) options += "," + option;
  ShowSamplePage({SampleTexts::Long(), "only", options, true});
  titleTxt->SetText(SampleTexts::kLongTitle);
  buttonBack->object().SetActive(true);
}
void SurveyPaymentPopup::ShowSampleIntro() {
  // The empty question stays out of sight behind the intro.
  ShowSamplePage({}, "Three short questions about this evening. You can leave at any time.");
}
