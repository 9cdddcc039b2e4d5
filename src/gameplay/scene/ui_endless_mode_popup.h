#pragma once

#include "game.h"
#include "ui/text/text_orv.h"

// Offers to go on faster, for five seconds. Of its answers one is called.
class UIEndLessModePopup : public Component {
  DESCRIBED;

 public:
  using Callback = std::function<void()>;
  Event<> onShown;

  void Show(Callback onPlayEndLess, Callback onCancelEndLess, Callback onTimeOut);
  void OnPlay() { Answer(OnPlayEndLess); }
  void OnCancel() { Answer(OnCancelEndLess); }
  void StopCountDown() { StopRoutine(counting_); }

  void OnDisabled() override;

 private:
  Routine CountDown(int duration);
  void Answer(Callback& chosen);

  Ref<TextOrv> countdownText;
  Ref<SceneObject> panelButton;  // the buttons, on the line of the play
  Callback OnPlayEndLess, OnCancelEndLess, OnTimeOut;
  RoutineHandle counting_;
};
