#pragma once

#include "navigation/messages/message_data.h"
#include "navigation/messages/press_guard.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// A question or notice with a MessageBoxDataModel.
class MessageBoxPopupNew : public SVView {
 public:
  Ref<TextOrv> lblTitle, lblMessage, lblYes, lblNo;
  Ref<SceneObject> exitObj;  // the close button
  Ref<VisualState> safe;     // which answer stands out: "Yes" or "No"

  void OnSet(const Any& data) override;
  void OnClose() override;
  void OnKeyBack() override;
  void OnAfterShow() override;

  void OnYesButtonClicked();
  void OnNoButtonClicked();

  void ShowSample();
  void ShowSampleLong();

 private:
  using Action = MessageBoxDataModel::Action;
  void Answer(Action MessageBoxDataModel::*reaction, Action MessageBoxDataModel::*complete);
  void CloseLater();
  Routine AutoClose(float seconds);

  std::shared_ptr<const MessageBoxDataModel> messageData_;  // none once it is closed
  RoutineHandle autoClose_;
  PressGuard guard_;
};
