#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "engine/time/scheduler.h"

namespace engine {

class Component;
class SceneObject;
struct RoutineRun;

// Work that goes on over frames. A function that returns a Routine and awaits something is one:
//
//   Routine Clock::CountDown(int from) {
//     for (int n = from; n > 0; --n) {
//       label->SetText(std::to_string(n));
//       co_await Seconds(1);
//     }
//   }
//
// A component starts it with StartRoutine(CountDown(3)). Keep its arguments by value: it outlives the
// call. Awaiting a routine, co_await CountDown(3), runs it inside this one, hands on its exceptions and
// ends it when this one ends.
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
  std::shared_ptr<RoutineRun> run_;
};

// What a routine waits for. A wait for frames or seconds never ends in the frame in which it began; a
// condition that holds already holds nothing up, else it is asked once a frame.
class Wait {
 public:
  enum class Kind : uint8_t { Frames, GameSeconds, RealSeconds, Condition, Result, EndOfFrame };
  Wait(Kind kind, double amount, std::function<bool()> condition = {})
      : kind_(kind), until_(amount), condition_(std::move(condition)) {}

  bool await_ready() const { return false; }
  bool await_suspend(Routine::Handle caller);
  void await_resume() const {
    if (error_) std::rethrow_exception(error_);
  }

 private:
  friend class Routines;
  Kind kind_;
  double until_;  // a length until the wait begins, then a moment
  std::function<bool()> condition_;
  std::exception_ptr error_;  // what the condition threw
};

inline Wait Frames(int count) {
  return {Wait::Kind::Frames, double(std::max(count, 1))};
}
inline Wait NextFrame() {
  return Frames(1);
}
inline Wait EndOfFrame() {
  return {Wait::Kind::EndOfFrame, 0};
}  // after drawing
inline Wait Seconds(double gameSeconds) {
  return {Wait::Kind::GameSeconds, gameSeconds};
}
inline Wait RealSeconds(double seconds) {
  return {Wait::Kind::RealSeconds, seconds};
}

namespace detail {
// g++ 12 destroys a function that is written inside a co_await expression twice, and its captures with it.
// The same goes for every value in braces there. What has a name of its own is safe.
template <class F>
inline constexpr bool kMayBeAwaited =
    std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<std::remove_reference_t<F>>;
}  // namespace detail

//   const auto isGone = [popup] { return !popup; };
//   co_await Until(isGone);
template <std::predicate F>
Wait Until(F&& condition) {
  static_assert(detail::kMayBeAwaited<F>, "give this function a name before you await it");
  return {Wait::Kind::Condition, 0, std::forward<F>(condition)};
}
// Another routine that runs by itself; one that was stopped doesn't hold up.
inline Wait Until(RoutineHandle routine) {
  return {Wait::Kind::Condition, 0, [routine = std::move(routine)] { return !routine.IsRunning(); }};
}
// Any pending operation: a request, a load, an ad.
template <class T>
requires requires(const T& t) {
  { t.IsDone() } -> std::convertible_to<bool>;
}
Wait Until(std::shared_ptr<T> operation) {
  return {Wait::Kind::Condition, 0,
          [operation = std::move(operation)] { return !operation || operation->IsDone(); }};
}

// Runs `work` on a worker thread and answers what it returned; its exception comes here too.
//   const auto read = [file] { return ReadRows(file); };
//   const std::vector<Row> rows = co_await InBackground(read);
template <class F>
auto InBackground(F&& work) {
  static_assert(detail::kMayBeAwaited<F>, "give this function a name before you await it");
  using Result = std::invoke_result_t<std::decay_t<F>&>;
  using Kept = std::conditional_t<std::is_void_v<Result>, std::optional<char>, std::optional<Result>>;
  struct Answer {
    bool done = false;
    std::exception_ptr error;
    Kept result;
  };
  struct Awaiter : Wait {
    std::shared_ptr<Answer> answer;
    Result await_resume() {
      if (answer->error) std::rethrow_exception(answer->error);
      if constexpr (!std::is_void_v<Result>) return std::move(*answer->result);
    }
  };
  const auto answer = std::make_shared<Answer>();
  RunInBackground(
      [answer, work = std::decay_t<F>(std::forward<F>(work))]() mutable {
        try {
          if constexpr (std::is_void_v<Result>) {
            work();
          } else {
            answer->result.emplace(work());
          }
        } catch (...) {
          answer->error = std::current_exception();
        }
      },
      [answer] { answer->done = true; });
  return Awaiter{Wait(Wait::Kind::Result, 0, [answer] { return answer->done; }), answer};
}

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

  Handle caller;              // the routine that awaits this one
  std::exception_ptr error;   // what ended it
  RoutineRun* run = nullptr;  // shared by all that await each other
};

struct Routine::Awaiter {
  Routine routine;
  bool await_ready() const { return !routine.handle_; }
  std::coroutine_handle<> await_suspend(Handle caller);
  void await_resume() {
    if (routine.handle_ && routine.handle_.promise().error)
      std::rethrow_exception(routine.handle_.promise().error);
  }
};
inline Routine::Awaiter Routine::operator co_await() && {
  return Awaiter{std::move(*this)};
}

namespace detail {
// For the object, as it is deactivated or destroyed: ends all routines of its components. One that is
// running now goes on to its next wait, so its component's memory has to last that long.
void EndRoutines(const SceneObject& object);
// The same for one component that is destroyed.
void EndRoutines(const Component& component);
}  // namespace detail

}  // namespace engine
