#pragma once

#include "engine/ui/graphic.h"
#include "game.h"

// Counts whole seconds down on a label.
class UITimer : public Component {
 public:
  Ref<Label> countText;  // may be none
  Event<> OnStart, OnComplete;
  float timer = 0, countdownTime = 0;  // seconds: what is left, and the whole
  bool isComplete = false, shouldStart = false;

  void Init(float time, bool run);
  void Run();
  void OnFrame() override;

 private:
  void ShowTime();
};
