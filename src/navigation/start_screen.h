#pragma once

#include <string_view>

#include "navigation/screen_stack/ss_controller.h"

// What is seen until the game is ready, as the start of the game drives it.
class StartScreen : public SSController {
 public:
  static Ref<StartScreen>& Present();  // none once another screen has taken its place

  virtual void Initialize() = 0;
  virtual void ShowLoading() = 0;
  virtual void HideLoading() = 0;
  virtual void ShowMessage(std::string_view text) = 0;
  virtual void HideMessage() = 0;
  virtual void ShowRetryButton() = 0;
  virtual void HideRetryButton() = 0;
  virtual void CalculateLoadingProgress() = 0;
  virtual void EnterGame() = 0;  // leads the player to the first screen

  void OnCreated() override;
  void OnHide() override;
  void OnKeyBack() override {}

 protected:
  // A player who was away for a while comes into a new session.
  static void CheckSession();
};
