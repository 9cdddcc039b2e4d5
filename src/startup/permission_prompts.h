#pragma once

#include "navigation/screen_stack/ss_controller.h"

enum class ResultCodePermission : int32_t {
  OLDER_SDK = 0,
  PERMISSION_NOT_EXITS = 1,
  PERMISSION_ACTIVE_ALL = 2,
  USER_RESPONSE_YES = 3,
  USER_RESPONSE_NO = 4,
  NEVER_ASK_ACTIVATED = 5,
  OTHER = 6,
};

// Asks whether songs may be kept on the device, then goes on with what its opener hands over: an action.
class ComfirmPermission : public SSController {
 public:
  std::function<void()> onCompletedRequest;  // once for each opening

  void OnSet(const Any& data) override;
  void OnKeyBack() override;
  void ComfirmGoToRequestPermission();  // the popup's button

 private:
  void Request();
  void CompletedRequest(const std::string& result);
  void OnExitAppSetting() { showPopupContinue(); }
  void showPopupContinue();  // whether to ask again
  void GoOn();               // closes, then does what it was opened for
  void ActiveAction();
};

// Leads to the phone's settings, where alone a final no can be taken back.
class GotoSettingApp : public SSController {
 public:
  std::function<void()> onCompleted;  // when the player goes on without

  void OnSet(const Any& data) override;
  void OnKeyBack() override { ExitTap(); }
  void ExitTap();
  void GoAppSetting();
};
