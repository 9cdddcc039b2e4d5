/*
 * Shows the text of a MessageBoxDataModel and leaves the closing to its Yes reaction. Button and
 * back key both end in Close, but the key counts only between OnShow and OnHide.
 */
#include "navigation/messages/message_invite_friends.h"

#include "engine/data/describe.h"
#include "navigation/messages/sample_texts.h"

DESCRIBE(MessageInviteFriends) {
  base<SSController>();
  field("lbtitle", &MessageInviteFriends::lbtitle).Required();
  method("Close", &MessageInviteFriends::Close);
  method("ShowSample", &MessageInviteFriends::ShowSample);
  method("ShowSampleLong", &MessageInviteFriends::ShowSampleLong);
}

void MessageInviteFriends::OnSet(const Any& data) {
  // Empty data leaves the present text and reaction as they are.
  if (data.IsEmpty()) return;
  const auto* message = data.As<MessageBoxDataModel>();
  if (!message) return LogError("MessageInviteFriends shows a MessageBoxDataModel only");
  mess_ = *message;
  lbtitle->SetPlainText(mess_.message);  // it may name a friend
}

void MessageInviteFriends::Close() {
  if (!mess_.OnYesButtonClicked) return OnClose();  // nobody else would
  // Copied first, since the reaction may set another message and so overwrite mess_ while it is
  // still running.
  const auto reaction = mess_.OnYesButtonClicked;
  reaction();
}

void MessageInviteFriends::OnKeyBack() {
  if (isOpen_) Close();
}

void MessageInviteFriends::ShowSample() {
  OnSet(MessageBoxDataModel("Your friend is here.\nYou both get 50 diamonds.", {}));
}
void MessageInviteFriends::ShowSampleLong() {
  OnSet(MessageBoxDataModel(SampleTexts::Long(), {}));
}
