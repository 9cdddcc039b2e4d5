#pragma once

#include "navigation/messages/message_data.h"
#include "navigation/screen_stack/ss_controller.h"
#include "ui/text/text_orv.h"

// A message with one button, as a popup of the screen stack. It stays until the message's reaction closes it.
class MessageInviteFriends : public SSController {
 public:
  Ref<TextOrv> lbtitle;

  void OnSet(const Any& data) override;
  void OnShow() override { isOpen_ = true; }
  void OnHide() override { isOpen_ = false; }
  void OnKeyBack() override;
  void Close();

  void ShowSample();
  void ShowSampleLong();

 private:
  MessageBoxDataModel mess_;
  bool isOpen_ = false;  // neither coming nor leaving
};
