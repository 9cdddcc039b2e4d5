/*
 * Shows a message with the buttons of its type and calls its callbacks in a fixed order: the
 * button's reaction, then OnClose, and OnHideComplete once the box is out of sight. The message
 * moves from messageData_ to leaving_ on the way out, so that it outlives the closing. Answer and
 * OnClose both close through Leave, which calls no callback of the message itself.
 */
#include "navigation/messages/message_popup.h"

#include "base/util/helpers.h"
#include "engine/data/describe.h"
#include "navigation/messages/sample_texts.h"

DESCRIBE(MessagePopup) {
  base<SVView>();
  field("title", &MessagePopup::title).Required();
  field("content", &MessagePopup::content).Required();
  field("vs", &MessagePopup::vs).Required();
  field("safe", &MessagePopup::safe).Required();
  field("closeBtn", &MessagePopup::closeBtn);
  method("OnYesBtnClicked", &MessagePopup::OnYesBtnClicked);
  method("OnNoBtnClicked", &MessagePopup::OnNoBtnClicked);
  method("OnConfirmClicked", &MessagePopup::OnConfirmClicked);
  method("OnOkClicked", &MessagePopup::OnOkClicked);
  method("ShowSample", &MessagePopup::ShowSample);
  method("ShowSampleLong", &MessagePopup::ShowSampleLong);
}

void MessagePopup::OnSet(const Any& data) {
  if (const auto* given = data.As<MessagePopupData>())
    messageData_ = std::make_shared<MessagePopupData>(*given);
  // Data of another type keeps the message that is already here; only a box without one falls back
  // to the defaults.
  if (!messageData_) {
    LogWarning("Data is null!");
    messageData_ = std::make_shared<MessagePopupData>();
  }
  guard_.ShowNext();
  title->SetText(messageData_->title);
  content->style.markup = true;
  messageData_->isPlainText ? content->SetPlainText(messageData_->content)
                            : content->SetText(messageData_->content);
  // The states follow the numbers of the enum: Later is 4 and picks state 4.
  vs->SetState(int(messageData_->type));
  safe->SetState(messageData_->isNoSafe ? 1 : 0, true);
  if (closeBtn) closeBtn->SetActive(messageData_->showClose);
}

// The reaction may show the next message in this very box, which then stays open.
void MessagePopup::Answer(MessagePopupData::Action MessagePopupData::*reaction) {
  const std::shared_ptr<const MessagePopupData> answered = messageData_;
  if (!answered || !guard_.TakesPress()) return;
  Helpers::Callback((*answered).*reaction);
  // Leave and not OnClose, which would call the message's OnClose callback here and then again
  // below. The box is left alone if the reaction has already closed it or set another message.
  if (messageData_ == answered) Leave();
  const bool isQuiet = reaction == &MessagePopupData::OnConfirm && answered->clearCloseCallback;
  if (!isQuiet) Helpers::Callback(answered->OnClose);
}

void MessagePopup::OnClose() {
  // Taken before Leave empties messageData_. A second call finds none and so doesn't repeat the
  // callback.
  const std::shared_ptr<const MessagePopupData> closed = messageData_;
  Leave();
  if (closed) Helpers::Callback(closed->OnClose);
}

void MessagePopup::Leave() {
  leaving_ = std::exchange(messageData_, nullptr);
  SVView::OnClose();
}

void MessagePopup::OnAfterShow() {
  SVView::OnAfterShow();
  if (const auto shown = messageData_) Helpers::Callback(shown->OnShowComplete);
}

void MessagePopup::OnAfterHide() {
  SVView::OnAfterHide();
  // Emptied before the call, so that the callback runs once for each closed message.
  if (const auto hidden = std::exchange(leaving_, nullptr)) Helpers::Callback(hidden->OnHideComplete);
}

void MessagePopup::ShowSample() {
  OnSet(MessagePopupData{.type = MessagePopupType::Later, .title = "A new hall", .content = "Visit it now?"});
}
void MessagePopup::ShowSampleLong() {
  OnSet(MessagePopupData{
      .type = MessagePopupType::Import, .title = SampleTexts::kLongTitle, .content = SampleTexts::Long()});
}
