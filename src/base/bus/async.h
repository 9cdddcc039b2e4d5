#pragma once

#include "engine/app/code_place.h"
#include "engine/time/scheduler.h"
#include "game.h"

namespace gc {

// Brings work from other threads to the main one.
class MainThread {
 public:
  // From any thread: runs the action in the next frame, in order, never inside this call.
  static void Do(std::function<void()> action);
};

// Calls that come later, in real time. Of those due in one frame the newest runs first; one that fails is
// logged and ends alone. Once the app closes nothing is taken any more.
class Async : public Component {
 public:
  // One of them, to be adjusted: Call(Blink, 1).Repeat(2, 0.5f).SetOwner(this).
  struct AsyncCallback : DelayedCall {
    AsyncCallback(DelayedCall call = {}) : DelayedCall(std::move(call)) {}
    bool isAlive() const { return IsAlive(); }
    bool isWaiting() const { return IsWaiting(); }
  };

  // An id replaces the pending call with the same one. With `refreshRealtime` the delay counts from this
  // moment, else from the start of the frame.
  static AsyncCallback Call(std::function<void()> action, float delay = 0, std::string id = {},
                            bool refreshRealtime = false);
  // The same once the condition holds, at the earliest after the delay.
  static AsyncCallback Wait(std::function<bool()> condition, std::function<void()> action, float delay = 0,
                            std::string id = {}, CodePlace place = CodePlace::current());
  static void Kill(std::string_view id);
  static void KillGroup(std::string_view group);
  static AsyncCallback GetById(std::string_view id);

  // An object that lasts as long as the run, for routines that need one.
  static Ref<Async> Api();

  void OnCreated() override;
};

}  // namespace gc

// Runs an action once things have been quiet for a while; of several the last. Goes with its owner.
class Debouncer {
 public:
  Debouncer() = default;
  Debouncer(const Debouncer&) = delete;
  ~Debouncer() { pending_.Stop(); }
  void Debounce(std::function<void()> action, int milliseconds);

 private:
  DelayedCall pending_;
};
