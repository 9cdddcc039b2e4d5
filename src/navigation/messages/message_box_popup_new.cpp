/*
 * Shows one message at a time and takes it through its answer, its time limit or the back key.
 * OnSet makes a fresh shared model for each message, and messageData_ is both the present message
 * and the sign that the box is open. Answer compares that pointer before and after a reaction to
 * learn whether the box has moved on to another message.
 */
#include "navigation/messages/message_box_popup_new.h"

#include "base/util/helpers.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"

DESCRIBE(MessageBoxPopupNew) {
  base<SVView>();
  field("lblTitle", &MessageBoxPopupNew::lblTitle).Required();
  field("lblMessage", &MessageBoxPopupNew::lblMessage).Required();
  field("lblYes", &MessageBoxPopupNew::lblYes).Required();
  field("lblNo", &MessageBoxPopupNew::lblNo).Required();
  field("exitObj", &MessageBoxPopupNew::exitObj).Required();
  field("safe", &MessageBoxPopupNew::safe).Required();
  method("OnYesButtonClicked", &MessageBoxPopupNew::OnYesButtonClicked);
  method("OnNoButtonClicked", &MessageBoxPopupNew::OnNoButtonClicked);
  method("ShowSample", &MessageBoxPopupNew::ShowSample);
  method("ShowSampleLong", &MessageBoxPopupNew::ShowSampleLong);
}

void MessageBoxPopupNew::OnSet(const Any& data) {
  const auto* given = data.As<MessageBoxDataModel>();
  if (!given) LogWarning(Name() + " was opened without a message");
  // Data of another type still gives a usable box: the default model has no title or text, one
  // button with the word for "OK", and no second button.
  messageData_ = std::make_shared<MessageBoxDataModel>(given ? *given : MessageBoxDataModel());
  guard_.ShowNext();
  const MessageBoxDataModel& message = *messageData_;
  exitObj->SetActive(!message.keyBack);
  lblTitle->SetText(message.title);
  lblMessage->SetText(message.message);
  // A button can't be without a word.
  lblYes->SetText(message.messageYes.empty() ? Localization::Get("OK") : message.messageYes);
  lblNo->SetText(message.messageNo);
  // The label's parent is switched, so that the whole button goes and not just its word.
  lblNo->object().parent()->SetActive(!message.messageNo.empty());
  safe->SetState(message.isNoSafe ? 1 : 0, true);
  // The timer of the message before must not close this one. A box that is already open starts the
  // new count here; one that is still coming starts it in OnAfterShow, so the time of its entry
  // isn't counted.
  StopRoutine(autoClose_);
  if (ViewState == quillet::sv2::SVState::Ready) CloseLater();
}

void MessageBoxPopupNew::OnAfterShow() {
  SVView::OnAfterShow();
  CloseLater();
}

void MessageBoxPopupNew::CloseLater() {
  // The default of -1 means no limit, and so does 0.
  if (messageData_ && messageData_->timeAutoClose > 0)
    autoClose_ = StartRoutine(AutoClose(messageData_->timeAutoClose));
}
Routine MessageBoxPopupNew::AutoClose(float seconds) {
  co_await Seconds(seconds);
  OnClose();
}

// Runs no callback of the message. Answer calls them around it, so a box closed by its timer calls
// none.
void MessageBoxPopupNew::OnClose() {
  StopRoutine(autoClose_);
  messageData_ = nullptr;
  SVView::OnClose();
}

void MessageBoxPopupNew::OnYesButtonClicked() {
  Answer(&MessageBoxDataModel::OnYesButtonClicked, &MessageBoxDataModel::OnYesButtonComplete);
}
void MessageBoxPopupNew::OnNoButtonClicked() {
  Answer(&MessageBoxDataModel::OnNoButtonClicked, &MessageBoxDataModel::OnNoButtonComplete);
}

// The reaction may show the next message in this very box, which then stays open.
void MessageBoxPopupNew::Answer(Action MessageBoxDataModel::*reaction,
                                Action MessageBoxDataModel::*complete) {
  // This second owner keeps the callbacks alive while OnSet or OnClose lets go of messageData_.
  const std::shared_ptr<const MessageBoxDataModel> answered = messageData_;
  if (!answered || !guard_.TakesPress()) return;
  // The back key passes no reaction, so there only the complete callback runs.
  if (reaction) Helpers::Callback((*answered).*reaction);
  // If the reaction has set a new message, the pointers differ, even for equal texts, and the box
  // stays. If it has closed the box, messageData_ is null and OnClose isn't run twice.
  if (messageData_ == answered) OnClose();
  Helpers::Callback((*answered).*complete);
}

void MessageBoxPopupNew::OnKeyBack() {
  if (!messageData_ || Cantrels::SceneManager::Instance()->IsWaiting()) return;
  if (!messageData_->keyBack) return Answer(nullptr, &MessageBoxDataModel::OnNoButtonComplete);
  exitObj->SetActive(false);
  // Copied, because the call may replace or drop the message that holds it.
  const Action back = messageData_->keyBack;
  back();
}

void MessageBoxPopupNew::ShowSample() {
  MessageBoxDataModel question("Your stars are safe.", "Leave", {}, "Stay", {}, "Leave the recital?");
  question.isNoSafe = true;
  OnSet(question);
}
void MessageBoxPopupNew::ShowSampleLong() {
  OnSet(MessageBoxDataModel(SampleTexts::Long(), "Put the music away", {}, "Keep listening to it", {},
                            SampleTexts::kLongTitle));
}
