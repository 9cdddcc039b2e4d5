#pragma once

#include "game.h"

// Delayed actions and routines for code that has no object of its own.
struct CoroutineHandler {
  class CoroutineRunner : public Component {
   public:
    std::function<void()> action;
    float delay = 0;  // seconds of game time

    // Runs the action after the delay, then destroys this object.
    void StartCoroutine(std::function<void()> action, float delay);
    Routine DelayedAction();
  };

  // Lasts as long as the run; start routines on it.
  static CoroutineRunner& GetStaticCoroutineRunner();
  // Goes with the active scene: one that is left before the delay is over takes the action along.
  static void CreateCoroutine(std::function<void()> action, float delay = 0);
};

// What routines wait for most.
struct WaitFor {
  static Wait FixedUpdate();  // the next fixed step of game time
  static Wait EndOfFrame() { return engine::EndOfFrame(); }
  static Wait Seconds(float seconds) { return engine::Seconds(seconds); }  // at least a frame
};
