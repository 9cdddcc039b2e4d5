#pragma once

#include "navigation/messages/press_guard.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// A message with one of five rows of buttons.
class MessagePopup : public SVView {
 public:
  enum class MessagePopupType : int32_t { YesNo = 0, Confirm = 1, Ok = 2, Import = 3, Later = 4 };

  struct MessagePopupData {
    using Action = std::function<void()>;
    MessagePopupType type = MessagePopupType::YesNo;
    std::string title, content;
    bool isPlainText = false;  // the content names something of the player's: no mark in it acts
    Action OnYes, OnNo, OnConfirm, OnOK;
    Action OnClose;                   // however it is closed
    bool clearCloseCallback = false;  // not after Confirm
    bool showClose = true;
    bool isNoSafe = false;  // the second answer loses nothing, and stands out
    Action OnShowComplete, OnHideComplete;
  };

  Ref<TextOrv> title, content;
  Ref<VisualState> vs;    // a state for each type
  Ref<VisualState> safe;  // which answer stands out: "Yes" or "No"
  Ref<SceneObject> closeBtn;

  void OnSet(const Any& data) override;
  void OnClose() override;
  void OnAfterShow() override;
  void OnAfterHide() override;

  void OnYesBtnClicked() { Answer(&MessagePopupData::OnYes); }
  void OnNoBtnClicked() { Answer(&MessagePopupData::OnNo); }
  void OnConfirmClicked() { Answer(&MessagePopupData::OnConfirm); }
  void OnOkClicked() { Answer(&MessagePopupData::OnOK); }

  void ShowSample();
  void ShowSampleLong();

 private:
  void Answer(MessagePopupData::Action MessagePopupData::*reaction);
  void Leave();
  std::shared_ptr<const MessagePopupData> messageData_;  // none once it is closed
  PressGuard guard_;
  std::shared_ptr<const MessagePopupData> leaving_;  // has been closed and is still seen
};
