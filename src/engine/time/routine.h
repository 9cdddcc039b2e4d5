#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace engine {

class Component;
class Routines;

// Work that goes on over frames. A function that returns a Routine and awaits something is one:
//
//   Routine Clock::CountDown(int from) {
//     for (int n = from; n > 0; --n) {
//       label->SetText(std::to_string(n));
//       co_await Seconds(1);
//     }
//   }
//
// Keep its arguments by value: it outlives the call. Awaiting a routine runs it inside this one, hands
// on its exceptions and ends it when this one ends.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  struct Awaiter;
  Awaiter operator co_await() &&;

 private:
  friend class Routines;
  Handle handle_;
};

// Names a running routine. Copies name the same one.
class RoutineHandle {
 public:
  bool IsRunning() const;

 private:
  friend class Routines;
  friend class Component;
  struct State;
  std::shared_ptr<State> state_;
  friend struct WaitForHandle;
};

// What a routine waits for. It is asked once a frame, from the next frame on, until it answers true.
struct Wait {
  std::function<bool()> isOver;
  enum class Phase : uint8_t { Frame, EndOfFrame } phase = Phase::Frame;

  bool await_ready() const { return false; }
  void await_suspend(Routine::Handle caller);
  void await_resume() const {}
};

Wait NextFrame();
Wait Frames(int count);
Wait EndOfFrame();  // after drawing
Wait Seconds(double gameSeconds);
Wait RealSeconds(double seconds);
Wait Until(std::function<bool()> condition);
// Another routine that runs by itself; one that was stopped doesn't hold up.
Wait Until(const RoutineHandle& routine);
// Any pending operation: a request, a load, an ad.
template <class T>
  requires requires(const T& t) { { t.IsDone() } -> std::convertible_to<bool>; }
Wait Until(std::shared_ptr<T> operation) {
  return Until([operation = std::move(operation)] { return !operation || operation->IsDone(); });
}

// Runs `work` on a worker thread and answers what it returned; its exception comes here too.
template <class F>
auto InBackground(F work);

struct Routine::promise_type {
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle self) noexcept {
      return self.promise().caller ? std::coroutine_handle<>(self.promise().caller) : std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  Handle caller;             // the routine that awaits this one
  std::exception_ptr error;  // what ended it
  void* run = nullptr;       // the run it belongs to, shared by all that await each other
};

struct Routine::Awaiter {
  Routine routine;
  bool await_ready() const { return !routine.handle_ || routine.handle_.done(); }
  Handle await_suspend(Handle caller) {
    routine.handle_.promise().caller = caller;
    routine.handle_.promise().run = caller.promise().run;
    return routine.handle_;
  }
  void await_resume() {
    if (routine.handle_ && routine.handle_.promise().error) std::rethrow_exception(routine.handle_.promise().error);
  }
};
inline Routine::Awaiter Routine::operator co_await() && { return Awaiter{std::move(*this)}; }

namespace detail {
void RunOnWorker(std::function<void()> work);
}

template <class F>
auto InBackground(F work) {
  using Result = std::invoke_result_t<F>;
  using Kept = std::conditional_t<std::is_void_v<Result>, char, std::optional<Result>>;
  struct Shared {
    std::atomic<bool> done = false;
    std::exception_ptr error;
    Kept result{};
  };
  struct Awaiter : Wait {
    std::shared_ptr<Shared> shared;
    Result await_resume() {
      if (shared->error) std::rethrow_exception(shared->error);
      if constexpr (!std::is_void_v<Result>) return std::move(*shared->result);
    }
  };
  auto shared = std::make_shared<Shared>();
  detail::RunOnWorker([shared, work = std::move(work)]() mutable {
    try {
      if constexpr (std::is_void_v<Result>) {
        work();
      } else {
        shared->result.emplace(work());
      }
    } catch (...) {
      shared->error = std::current_exception();
    }
    shared->done = true;
  });
  return Awaiter{{[shared] { return shared->done.load(); }}, shared};
}

}  // namespace engine
