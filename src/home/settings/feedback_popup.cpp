/*
 * Fills, sends and closes a form that serves both for feedback and for song requests. OnSet
 * chooses the texts and whether the reasons show, from the model it is given. Submitting joins the
 * ticked reasons and the message into one text, reports it to analytics and starts SubmitMessage,
 * which locks the form while the request runs. Success empties and closes the form; failure
 * unlocks it with its content intact. The handle sending_ ties submitting and closing together,
 * since both stop the routine that it names.
 */
#include "home/settings/feedback_popup.h"

#include "analytics/analytics_helper.h"
#include "analytics/small_trackers.h"
#include "config/text/localization.h"
#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/time/clock.h"

using Orvane::Cantrels::FeedbackPopupController;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(FeedbackPopupController) {
  using Popup = FeedbackPopupController;
  base<SVView>();
  field("lbTitle", &Popup::lbTitle).Required();
  field("lbSubtitle", &Popup::lbSubtitle).Required();
  field("reasons", &Popup::reasons).Required();
  field("toggles", &Popup::toggles).Required();
  field("txtMessage", &Popup::txtMessage).Required();
  field("subFeedBack", &Popup::subFeedBack).Required();
  field("submitButton", &Popup::submitButton).Required();
  field("lbSubmitButton", &Popup::lbSubmitButton).Required();
  method("OnSubmitButtonClicked", &Popup::OnSubmitButtonClicked);
  method("OnCloseButtonClicked", &Popup::OnCloseButtonClicked);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleRequest", &Popup::ShowSampleRequest);
}

namespace Orvane::Cantrels {
namespace {

// As the makers read them, whatever the player's language.
constexpr const char* kReasons[] = {"Too much Ads",       "\nAds last too long", "\nMusic doesn't sync",
                                    "\nCannot load song", "\nSound quality",     "\nOther"};
constexpr const char* kSongRequest = "SongRequest";
constexpr HttpLimits kFeedbackLimits{.connect = 10, .silence = 15};
constexpr size_t kSaysNothing = 7;  // characters

}  // namespace

FeedbackDataModel FeedbackDataModel::OfFeedback() {
  return {.title = Localization::Get("58", true),
          .subtitle = Localization::Get("59"),
          .buttonLabel = Localization::Get("62", true)};
}
FeedbackDataModel FeedbackDataModel::OfSongRequest() {
  return {.title = Localization::Get("pu_requestsong_title"),
          .subtitle = Localization::Get("pu_requestsong_subject"),
          .buttonLabel = Localization::Get("pu_requestsong_btn"),
          .type = kSongRequest};
}

// The settings screen hides its feedback and request rows when this is false.
bool FeedbackPopupController::HasReceiver() {
  return !Setting("feedbackUrl").empty();
}

void FeedbackPopupController::OnSet(const Any& data) {
  const auto* const given = data.As<FeedbackDataModel>();
  // Data of another kind, or none, opens the ordinary feedback form.
  FeedbackDataModel model = given ? *given : FeedbackDataModel::OfFeedback();
  // The form is cleared only when its purpose changes, so an unsent message is still there on
  // reopening. Clearing also unticks the reasons, which a song request hides but Feedback would
  // still add. The comparison has to come before model_ is replaced.
  if (model.type != model_.type) ResetForm();
  model_ = std::move(model);
  lbTitle->SetText(model_.title);
  lbSubtitle->SetText(model_.subtitle);
  reasons->SetActive(model_.type != kSongRequest);
  ShowHint(nullptr);
  // Takes its button label from model_, so it must follow the assignment above.
  ShowSending(false);
}

// ---- What is said

std::string FeedbackPopupController::Feedback() const {
  std::string text;
  // The position of a toggle is its index into kReasons, so there may be no more toggles than the
  // six reasons, in the same order. With the first two ticked, the text is "Too much Ads", a line
  // break and "Ads last too long".
  for (size_t i = 0; i < toggles.size(); ++i) {
    if (toggles[i]->IsOn()) text += kReasons[i];
  }
  return text + txtMessage->Text();
}

void FeedbackPopupController::ResetForm() {
  for (const Ref<Toggle>& toggle : toggles) toggle->SetOn(false);
  txtMessage->SetText("");
}

bool FeedbackPopupController::ValidationMessage() {
  if (LengthUtf16(txtMessage->Text()) > kSaysNothing) return true;
  txtMessage->SetText("");
  ShowHint("68");
  return false;
}

void FeedbackPopupController::ShowHint(const char* key) {
  // A null key hides the line and leaves its old text, which the next hint replaces.
  subFeedBack->object().SetActive(key);
  if (key) subFeedBack->SetText(Localization::Get(key));
}

// ---- Its way

void FeedbackPopupController::OnSubmitButtonClicked() {
  LogInfo("OnSubmitButtonClicked");
  AnalyticsHelper::Instance().LogNormal("feedback_sent");
  // Read once, so that the report and the request carry the same text.
  const std::string feedback = Feedback();
  ReportRating("submit", {{"submit_score", "dislike"}, {"type", "feedback"}, {"feedback", feedback}});
  preferences().Save();
  // Ends a routine still under way, so that two of them don't drive the labels and the closing at
  // once.
  StopRoutine(sending_);
  sending_ = StartRoutine(SubmitMessage(feedback));
}

// The text is taken by value because the routine lives on after the caller's local is gone.
Routine FeedbackPopupController::SubmitMessage(std::string feedback) {
  ShowHint(nullptr);
  ShowSending(true);
  // Real time, to match the RealSeconds waits below.
  const double begun = Time().RealTime();
  HttpCall form =
      PostForm(Setting("feedbackUrl"), {{"game_id", Setting("feedbackGameId")}, {"feedback", feedback}});
  form.limits = kFeedbackLimits;
  const std::shared_ptr<HttpRequest> request = SendHttp(std::move(form));
  const auto isAnswered = [request] { return request->IsDone(); };
  co_await Until(isAnswered);
  // Returning here skips the reset, so the player can submit the same text again.
  if (request->error() != HttpError::None) {
    LogError("The feedback wasn't sent: " + request->errorText());
    ShowSending(false);
    ShowHint("FeedbackFailed");
    co_return;
  }
  LogInfo("Upload feedback succeed");
  // Keeps the sending label up for at least a second: an answer after 0.3 s leaves 0.7 s to wait,
  // while one after 3 s gives a negative rest.
  co_await RealSeconds(begun + waitBeforeDone - Time().RealTime());
  lbSubmitButton->SetText(Localization::Get("149"));
  co_await RealSeconds(waitBeforeClose);
  // Needed before closing, as OnSet keeps the content when the same kind of form opens again. The
  // form stays locked here; the next OnSet unlocks it.
  ResetForm();
  OnClose();
}

void FeedbackPopupController::ShowSending(bool isSending) {
  lbSubmitButton->SetText(isSending ? Localization::Get("148") : model_.buttonLabel);
  // Message, reasons and button are locked together, so what is seen stays what is being sent.
  submitButton->interactable = txtMessage->interactable = !isSending;
  for (const Ref<Toggle>& toggle : toggles) toggle->interactable = !isSending;
}

// The back key comes here as well. What was typed isn't cleared.
void FeedbackPopupController::OnCloseButtonClicked() {
  ReportRating("cancel", {{"type", "feedback"}, {"feedback", ""}});
  AnalyticsHelper::Instance().LogNormal("feedback_close");
  // Left running, the routine would go on to change and close a popup that is already closed.
  StopRoutine(sending_);
  OnClose();
}

// ---- Samples

void FeedbackPopupController::ShowSample() {
  OnSet(FeedbackDataModel::OfFeedback());
  toggles[1]->SetOn(true);
  txtMessage->SetText(
      "The violins come late on the last page, and my cat noticed before I did. Otherwise a lovely evening!");
  // Comes after OnSet, which hides the hint.
  ShowHint("FeedbackFailed");
}
void FeedbackPopupController::ShowSampleRequest() {
  OnSet(FeedbackDataModel::OfSongRequest());
  txtMessage->SetText("");
  ShowHint(nullptr);
}

}  // namespace Orvane::Cantrels
