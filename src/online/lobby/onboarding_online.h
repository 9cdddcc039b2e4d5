#pragma once

#include "navigation/view_stack/sv_view.h"

// Invites the player to a first battle. It is opened with what is to be called with the answer.
class OnboardingOnlineController : public SVView {
 public:
  using IsComplete = std::function<void(bool isYes)>;
  IsComplete isComplete;

  static bool& isClickYesBtn();  // of this run: the latest answer

  void OnSet(const Any& data) override;
  void OnKeyBack() override { OnNoBtn(); }
  void OnYesBtn();
  void OnNoBtn();

  void ShowSample();

 private:
  void Answer(bool isYes);
};
