/*
 * Runs coroutines over many frames. StartRoutine makes a RoutineRun and resumes it at once, up to
 * its first wait. A wait that holds it up enters itself in the run through Begin, and the two
 * frame steps at the end resume the runs whose wait is over. Routines that await each other share
 * one run, and its inner handle tells which of them to resume.
 */
#include "engine/time/routine.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/object/object.h"

namespace engine {

// A routine that runs by itself, with all it awaits inside it.
struct RoutineRun {
  Ref<Component> component;
  const Component* owner;  // only to compare
  const SceneObject* object;
  std::string name;
  Routine routine;             // the outermost; none once it is over
  Routine::Handle inner = {};  // the one that waits
  Wait* wait = nullptr;        // lives in the inner one
  int64_t waitFrame = 0;       // in which the wait began
  bool running = false;
  bool stopped = false;  // ends at its next wait
};

class Routines {
 public:
  RoutineHandle Start(Component& component, Routine routine, std::string_view name) {
    RoutineHandle handle;
    // Without a coroutine or on an inactive object nothing starts, and the caller gets a handle
    // that names no run.
    if (!routine.handle_ || !component.object().IsActiveInHierarchy()) return handle;
    const auto run = std::make_shared<RoutineRun>(
        RoutineRun{&component, &component, &component.object(), std::string(name)});
    run->inner = routine.handle_;
    run->inner.promise().run = run.get();
    run->routine = std::move(routine);
    // The run is in the list before its first resume, so the routine can already be stopped from
    // within its own first part.
    runs_.push_back(run);
    Resume(*run);
    handle.run_ = run;
    return handle;
  }

  // A coroutine can't be destroyed while it executes, so a running one is only marked, and Resume
  // ends it once control is back there.
  static void Stop(RoutineRun& run) {
    if (run.running) {
      run.stopped = true;
    } else {
      End(run);
    }
  }

  template <class Match>
  void StopAll(Match match) {
    // Ending one can start another, which stays.
    for (size_t i = 0, count = runs_.size(); i < count; ++i) {
      // The copy keeps the run alive and apart from the list, which may grow while the routine is
      // destroyed.
      if (const std::shared_ptr<RoutineRun> run = runs_[i]; match(*run)) Stop(*run);
    }
  }

  void Step(bool endOfFrame) {
    if (runs_.empty()) return;
    for (size_t i = 0, count = runs_.size(); i < count; ++i) {
      const std::shared_ptr<RoutineRun> run = runs_[i];
      // No wait means that the run is over or is executing right now.
      if (!run->wait || (run->wait->kind_ == Wait::Kind::EndOfFrame) != endOfFrame) continue;
      if (!run->component) {
        End(*run);
      } else if (endOfFrame || IsOver(*run)) {
        Resume(*run);
      }
    }
    // Ended runs leave the list only here, after the loop, so indexes stay valid while routines
    // start and stop others.
    std::erase_if(runs_, [](const auto& run) { return !run->routine.handle_; });
  }

  // Whether the caller is held up.
  static bool Begin(Wait& wait, Routine::Handle caller) {
    RoutineRun& run = *caller.promise().run;
    // A stopped run is held up whatever its condition says, so that control returns to Resume,
    // which ends it.
    if (!run.stopped && wait.kind_ == Wait::Kind::Condition && wait.condition_()) return false;
    switch (wait.kind_) {
      // Turns the length into a moment: three frames, begun in frame 10, are over in frame 13.
      case Wait::Kind::Frames: wait.until_ += double(Time().FrameCount()); break;
      case Wait::Kind::GameSeconds: wait.until_ += Time().GameTime(); break;
      case Wait::Kind::RealSeconds: wait.until_ += Time().FrameRealTime(); break;
      default: break;
    }
    run.inner = caller;
    run.wait = &wait;
    run.waitFrame = Time().FrameCount();
    return true;
  }

  static RoutineRun* RunOf(const RoutineHandle& handle) { return handle.run_.get(); }
  static bool IsRunning(const RoutineRun& run) { return run.routine.handle_ && !run.stopped; }

 private:
  static bool IsOver(RoutineRun& run) {
    Wait& wait = *run.wait;
    const int64_t frame = Time().FrameCount();
    if (frame == run.waitFrame) return false;
    switch (wait.kind_) {
      case Wait::Kind::Frames: return double(frame) >= wait.until_;
      case Wait::Kind::GameSeconds: return HasCome(wait.until_, Time().GameTime());
      case Wait::Kind::RealSeconds: return HasCome(wait.until_, Time().FrameRealTime());
      default: break;
    }
    try {
      return wait.condition_();
    } catch (...) {
      // Kept for await_resume, which throws it inside the routine, where the routine can catch it.
      wait.error_ = std::current_exception();
      return true;
    }
  }

  static void Resume(RoutineRun& run) {
    run.wait = nullptr;
    run.running = true;
    // Comes back when a routine of this run waits or the outermost one has finished.
    run.inner.resume();
    run.running = false;
    const Routine::Handle outer = run.routine.handle_;
    // Only the outermost error is logged here; that of an awaited routine is thrown again in the
    // one that awaits it.
    if (outer.done() && outer.promise().error) {
      try {
        std::rethrow_exception(outer.promise().error);
      } catch (...) {
        LogCurrentException((run.component ? run.component->Path() : std::string()) + " routine " + run.name);
      }
    }
    if (outer.done() || run.stopped) End(run);
  }

  // Releases the routine and all that it awaits. What they hold may call back, so `run` is settled first.
  static void End(RoutineRun& run) {
    run.wait = nullptr;
    // The move leaves the run without a handle, so IsRunning already says no while the coroutine
    // is destroyed, and a second End finds nothing to do.
    const Routine ended = std::move(run.routine);
  }

  std::vector<std::shared_ptr<RoutineRun>> runs_;  // in the order of their start
};

bool Wait::await_suspend(Routine::Handle caller) {
  return Routines::Begin(*this, caller);
}

std::coroutine_handle<> Routine::Awaiter::await_suspend(Handle caller) {
  RoutineRun* const run = caller.promise().run;
  // A stopped run doesn't enter another routine; the empty coroutine gives control back to Resume.
  if (run->stopped) return std::noop_coroutine();
  // The awaited routine starts at once, in the same frame, and its final suspend goes on with the
  // caller stored here.
  routine.handle_.promise().caller = caller;
  routine.handle_.promise().run = run;
  return routine.handle_;
}

bool RoutineHandle::IsRunning() const {
  return run_ && Routines::IsRunning(*run_);
}

RoutineHandle Component::StartRoutine(Routine routine, std::string_view name) {
  return PerRun<Routines>().Start(*this, std::move(routine), name);
}

void Component::StopRoutine(const RoutineHandle& routine) {
  // A component can stop only its own routines; handles of others are ignored.
  if (RoutineRun* run = Routines::RunOf(routine); run && run->owner == this) Routines::Stop(*run);
}

void Component::StopRoutine(std::string_view name) {
  PerRun<Routines>().StopAll([&](const RoutineRun& run) { return run.owner == this && run.name == name; });
}

void Component::StopAllRoutines() {
  detail::EndRoutines(*this);
}

void detail::EndRoutines(const Component& component) {
  PerRun<Routines>().StopAll([&](const RoutineRun& run) { return run.owner == &component; });
}

void detail::EndRoutines(const SceneObject& object) {
  PerRun<Routines>().StopAll([&](const RoutineRun& run) { return run.object == &object; });
}

namespace {

[[maybe_unused]] const bool routineRegistered[] = {
    AddFrameStep(FrameStep::Routines, [] { PerRun<Routines>().Step(false); }),
    AddFrameStep(FrameStep::EndOfFrame, [] { PerRun<Routines>().Step(true); }),
};

}  // namespace
}  // namespace engine
