#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/object/ref.h"

namespace engine {

// Brings work home from any thread: it runs on the main thread, in the next frame, in order. What an
// action posts runs a frame later.
void PostToMain(std::function<void()> action);

// Runs `work` on a worker thread, then `done` (if any) on the main thread. `done` is dropped when its
// owner has died.
void RunInBackground(std::function<void()> work, std::function<void()> done = {}, Ref<Tracked> owner = {});

struct DelayOptions {
  Ref<Tracked> owner;     // dies with it, goes on while it is inactive
  std::string id;         // replaces the pending call with the same id
  bool gameTime = false;  // else real time
};

// Calls later, in a frame after this one, even with a delay of 0. Answers a number for CancelCall.
uint64_t CallLater(double seconds, std::function<void()> action, DelayOptions options = {});
void CancelCall(uint64_t call);
void CancelCall(std::string_view id);

}  // namespace engine
