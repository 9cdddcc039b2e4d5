#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/app/code_place.h"
#include "engine/object/ref.h"

namespace engine {

// Brings work home from any thread: it runs on the main thread, in the next frame, in order. What an
// action posts runs a frame later.
void PostToMain(std::function<void()> action);
bool IsMainThread();

// Runs `work` on a worker thread, then `done` (if any) on the main thread, in a later frame. `done` is
// dropped when its owner has died, or when `work` threw, which is logged. Work never waits for the main
// thread. What was begun is finished before the app ends.
void RunInBackground(std::function<void()> work, std::function<void()> done = {}, Ref<Tracked> owner = {});

struct DelayOptions {
  Ref<Tracked> owner = {};  // dies with it, goes on while it is inactive
  std::string id = {};      // replaces the pending call with the same id
  bool gameTime = false;    // else real time
};

// Names a call that comes later; a copy names the same one. On a call that is over, or that wasn't
// taken because the app is closing, everything can be asked for and nothing happens.
class DelayedCall {
 public:
  struct State;
  DelayedCall() = default;
  explicit DelayedCall(std::shared_ptr<State> state) : state_(std::move(state)) {}

  // Takes over the id; another call that had it stays, without one.
  DelayedCall& SetId(std::string_view id);
  DelayedCall& SetGroup(std::string_view group);
  DelayedCall& SetOwner(Ref<Tracked> owner);
  // Due that long after this frame, or after the moment at which it was due before.
  DelayedCall& Delay(double seconds, bool fromNow = true);
  // Runs `count` times more than once; without an interval the one it had stays, at first none.
  DelayedCall& Repeat(int count, double interval = -1);
  // A repeated call makes up for runs that a long frame missed, one a frame.
  DelayedCall& AllowSpeedUp(bool allow = true);
  void Stop();

  bool IsAlive() const;    // runs at least once more, unless it is stopped
  bool IsWaiting() const;  // its condition doesn't hold now

 private:
  std::shared_ptr<State> state_;
};

// Calls later, in a frame after this one, even with a delay of 0. Of calls due in one frame the newest
// runs first; one that throws is logged and ends alone.
DelayedCall CallLater(double seconds, std::function<void()> action, DelayOptions options = {});
// The same once `condition` holds, at the earliest after the delay. One that waits for long is logged with
// its place in the code.
DelayedCall CallWhen(std::function<bool()> condition, std::function<void()> action, double seconds = 0,
                     DelayOptions options = {}, CodePlace place = CodePlace::current());
void CancelCall(std::string_view id);
void CancelCalls(std::string_view group);
DelayedCall FindCall(std::string_view id);

namespace detail {
// For a test's app, before each of its frames: runs all work that was begun, in order, and waits for it.
// From the first time on, work in this run is done only here, so that no result depends on the machine.
void StepBackgroundWork();
}  // namespace detail

}  // namespace engine
