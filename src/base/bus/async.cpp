/*
 * Puts the game's delayed and cross-thread calls on the engine's scheduler. Async passes actions
 * on with their delay or condition and finds or cancels them by id, while MainThread posts work to
 * the main thread. Api() provides one lasting component, which registers itself when created, and
 * Debouncer builds on Async::Call.
 */
#include "base/bus/async.h"

#include "engine/time/clock.h"

namespace gc {
namespace {

struct Active {
  Ref<Async> api;
};

bool HasId(std::string_view id, const char* operation) {
  if (id.empty()) LogWarning(std::string(operation) + " Error - id should not be null or empty");
  return !id.empty();
}

// The time since the frame began.
double SinceFrame() {
  return Time().RealTime() - Time().FrameRealTime();
}

}  // namespace

void MainThread::Do(std::function<void()> action) {
  if (!action) return;
  PostToMain([action = std::move(action)] {
    try {
      action();
    } catch (const std::exception& error) {
      // One action that throws is logged here and doesn't reach the code that runs the posted
      // work.
      LogWarning(std::string("MainThread.Process() - Execute error: ") + error.what());
    }
  });
}

Async::AsyncCallback Async::Call(std::function<void()> action, float delay, std::string id,
                                 bool refreshRealtime) {
  if (!IsPlaying()) return {};
  // A delay of 0.2 asked for 0.03 seconds into the frame becomes 0.23 from its start, which is 0.2
  // from now.
  return CallLater(delay + (refreshRealtime ? SinceFrame() : 0), std::move(action), {.id = std::move(id)});
}

Async::AsyncCallback Async::Wait(std::function<bool()> condition, std::function<void()> action, float delay,
                                 std::string id, CodePlace place) {
  return CallWhen(std::move(condition), std::move(action), delay, {.id = std::move(id)}, place);
}

void Async::Kill(std::string_view id) {
  if (HasId(id, "Kill")) CancelCall(id);
}

void Async::KillGroup(std::string_view group) {
  CancelCalls(group);
}

Async::AsyncCallback Async::GetById(std::string_view id) {
  return HasId(id, "GetById") ? FindCall(id) : DelayedCall();
}

Ref<Async> Async::Api() {
  if (!IsPlaying()) return {};
  if (const Ref<Async> api = PerRun<Active>().api) return api;
  SceneObject* host = FindObject("~gcore");
  if (!host) {
    host = &SceneObject::Make("~gcore");
    KeepAcrossScenes(*host);
  }
  // OnCreated enters the new component in Active, so the reference is read from there again.
  host->GetOrAdd<Async>();
  return PerRun<Active>().api;
}

// The first to wake is the one.
void Async::OnCreated() {
  Ref<Async>& api = PerRun<Active>().api;
  if (api && api != this) return Destroy(*this);
  api = this;
}

}  // namespace gc

void Debouncer::Debounce(std::function<void()> action, int milliseconds) {
  // Each call starts the wait anew: with 300 milliseconds, calls at 0 and 200 run only the second
  // action, at about 500.
  pending_.Stop();
  pending_ = gc::Async::Call(std::move(action), float(milliseconds) / 1000, {}, true);
}
