/*
 * Brings work to a later frame in three ways: actions posted to the main thread, jobs for worker
 * threads, and delayed calls. Each has a list that a frame step works through, and entries carry
 * the frame in which they were made, so that they don't come back in the same one. Posts cross
 * threads under a lock, while a job's result crosses by its finished flag. A DelayedCall handle
 * shares its State with the list and changes it directly.
 */
#include "engine/time/scheduler.h"

#include <condition_variable>
#include <deque>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"

namespace engine {
namespace {

// An exception ends only its own action, so the others of the same step still run. An empty action
// is skipped.
void RunGuarded(const std::function<void()>& action, const char* place) {
  try {
    if (action) action();
  } catch (...) {
    LogCurrentException(place);
  }
}

// Set on the thread that runs the frames, and taken off it while it does a worker's part.
thread_local bool onMain = false;
// Stamped on what another thread makes, which therefore isn't held back for a frame.
constexpr int64_t kAnyFrame = -1;

// The frame in which something begins that has to come back in a later one.
int64_t ThisFrame() {
  return onMain ? Time().FrameCount() : kAnyFrame;
}

// --- The queue of the main thread. Other threads may outlive a run, so it belongs to the process.

struct Post {
  std::function<void()> action;
  int64_t frame;
};
struct MainQueue {
  std::mutex lock;  // held only to append and to swap
  std::vector<Post> posts;
  bool open = false;
};
// Never deleted, so a thread that still posts while the process shuts down finds it intact.
MainQueue& mainQueue() {
  static MainQueue* const queue = new MainQueue;
  return *queue;
}

// The queue is open as long as a run lasts.
struct MainQueueRun {
  MainQueueRun() { SetOpen(true); }
  ~MainQueueRun() { SetOpen(false); }
  static void SetOpen(bool open) {
    // Declared before the guard and so destroyed after it has unlocked: what an action holds may
    // post as it dies, which would otherwise lock the queue twice.
    std::vector<Post> dropped;
    const std::lock_guard guard(mainQueue().lock);
    dropped.swap(mainQueue().posts);
    mainQueue().open = open;
  }

  void Step() {
    MainQueue& queue = mainQueue();
    {
      const std::lock_guard guard(queue.lock);
      if (queue.posts.empty()) return;
      // The actions run without the lock, so they can post themselves.
      taken.swap(queue.posts);
    }
    // What was posted earlier in this frame, and all behind it, waits for the next one.
    const int64_t frame = Time().FrameCount();
    size_t next = 0;
    // In frame 7, posts stamped -1, 7, -1 run the first and put back the other two, which keeps
    // their order.
    for (; next < taken.size() && taken[next].frame != frame; ++next)
      RunGuarded(taken[next].action, "posted action");
    if (next < taken.size()) {
      const std::lock_guard guard(queue.lock);
      // They go to the front, as whatever was posted in the meantime is newer.
      queue.posts.insert(queue.posts.begin(), std::make_move_iterator(taken.begin() + next),
                         std::make_move_iterator(taken.end()));
    }
    // Has to be empty before the next swap, or these entries would land in the queue again.
    taken.clear();
  }

  std::vector<Post> taken;
};

// --- Work on other threads.

class Workers {
 public:
  // Workers leave only when nothing is waiting, so joining them finishes the work they have.
  // DoAllHere then does what no thread took. The `done` parts are not run any more.
  ~Workers() {
    {
      const std::lock_guard guard(lock_);
      closing_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
    DoAllHere();
  }

  void Begin(std::function<void()> work, std::function<void()> done, Ref<Tracked> owner) {
    // Remembers that there was an owner, since a dead one later looks the same as none.
    const bool owned = bool(owner);
    jobs_.push_back(
        std::make_unique<Job>(std::move(work), std::move(done), std::move(owner), owned, ThisFrame()));
    {
      const std::lock_guard guard(lock_);
      // The queue holds plain pointers; the job stays in place when jobs_ grows, because a
      // unique_ptr owns it.
      waiting_.push_back(jobs_.back().get());
    }
    if (stepped_) return;
    // Between one and four threads: 8 cores give 4, and an unknown number, reported as 0, gives 1.
    static const size_t most = std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1;
    // Threads are added one by one, while there are more jobs than threads.
    if (threads_.size() < std::min(most, jobs_.size())) threads_.emplace_back([this] { Work(); });
    wake_.notify_one();
  }

  void Step() {
    if (jobs_.empty()) return;
    const int64_t frame = Time().FrameCount();
    // Finished jobs are moved out first, because a `done` may begin new work and so change jobs_.
    std::vector<std::unique_ptr<Job>> finished;
    for (auto& job : jobs_) {
      if (job->frame != frame && job->finished) finished.push_back(std::move(job));
    }
    std::erase(jobs_, nullptr);
    for (const auto& job : finished) {
      if (!job->failed && (!job->owned || job->owner)) RunGuarded(job->done, "background work's end");
    }
  }

  void DoAllHere() {
    stepped_ = true;
    // Work done here counts as a worker's: its posts are stamped as from another thread, and
    // IsMainThread says no.
    const bool wasOnMain = std::exchange(onMain, false);
    while (Job* job = Take()) Do(*job);
    onMain = wasOnMain;
  }

 private:
  struct Job {
    Job(std::function<void()> work, std::function<void()> done, Ref<Tracked> owner, bool owned, int64_t frame)
        : work(std::move(work)), done(std::move(done)), owner(std::move(owner)), owned(owned), frame(frame) {}
    std::function<void()> work, done;
    Ref<Tracked> owner;
    bool owned;
    int64_t frame;
    bool failed = false;
    std::atomic<bool> finished = false;
  };

  static void Do(Job& job) {
    try {
      job.work();
    } catch (...) {
      job.failed = true;
      LogCurrentException("background work");
    }
    // Has to come last: it makes the result and `failed` visible to Step, which may destroy the
    // job from then on.
    job.finished = true;
  }
  Job* Take() {
    const std::lock_guard guard(lock_);
    if (waiting_.empty()) return nullptr;
    Job* job = waiting_.front();
    waiting_.pop_front();
    return job;
  }
  void Work() {
    while (true) {
      {
        std::unique_lock guard(lock_);
        wake_.wait(guard, [this] { return closing_ || !waiting_.empty(); });
        // Even when closing, a worker goes on until the queue is empty.
        if (waiting_.empty()) return;
      }
      // The lock was free for a moment, so another worker may have taken the job; then Take gives
      // null and the loop waits again.
      if (Job* job = Take()) Do(*job);
    }
  }

  std::vector<std::unique_ptr<Job>> jobs_;  // begun and not handed back, in order; main thread only
  bool stepped_ = false;
  std::vector<std::thread> threads_;

  std::mutex lock_;  // for all below
  std::condition_variable wake_;
  std::deque<Job*> waiting_;
  bool closing_ = false;
};

}  // namespace

void PostToMain(std::function<void()> action) {
  Post post{std::move(action), ThisFrame()};
  const std::lock_guard guard(mainQueue().lock);
  // Outside a run the action is dropped, and destroyed only after the lock is released.
  if (mainQueue().open) mainQueue().posts.push_back(std::move(post));
}

bool IsMainThread() {
  return onMain;
}

void RunInBackground(std::function<void()> work, std::function<void()> done, Ref<Tracked> owner) {
  PerRun<Workers>().Begin(std::move(work), std::move(done), std::move(owner));
}

void detail::StepBackgroundWork() {
  PerRun<Workers>().DoAllHere();
}

// --- Delayed calls.

struct DelayedCall::State {
  std::function<void()> action;
  std::function<bool()> condition;
  Ref<Tracked> owner;
  bool owned;
  std::string id, group;
  bool gameTime;
  double time;
  int64_t frame;  // in which it was made
  CodePlace place;
  int repeatCount = 0;  // runs left after the next one
  double repeatDelay = 0;
  bool speedUp = false;
  bool over = false;

  double Now() const { return gameTime ? Time().GameTime() : Time().FrameRealTime(); }
};

namespace {

class DelayedCalls {
 public:
  using State = DelayedCall::State;

  DelayedCall Add(std::shared_ptr<State> call) {
    // Looked up before the new call is added, or it would find itself. The older call with this id
    // won't run again.
    if (const auto other = Find(call->id)) other->over = true;
    calls_.push_back(call);
    return DelayedCall(std::move(call));
  }

  std::shared_ptr<State> Find(std::string_view id) const {
    // An empty id means none; it must not match the calls that have no id.
    if (id.empty()) return {};
    const auto found =
        std::find_if(calls_.begin(), calls_.end(), [id](const auto& c) { return !c->over && c->id == id; });
    return found == calls_.end() ? nullptr : *found;
  }

  void Cancel(std::string_view group) {
    for (const auto& call : calls_) call->over |= call->group == group;
  }

  // From the newest to the oldest. What an action adds isn't looked at, what it stops doesn't run.
  void Step() {
    if (calls_.empty()) return;
    for (size_t i = calls_.size(); i-- > 0;) {
      // Keeps the state alive and in reach when an action adds calls and the list moves.
      const std::shared_ptr<State> call = calls_[i];
      if (call->owned && !call->owner) call->over = true;
      if (!call->over && call->frame != Time().FrameCount() && HasCome(call->time, call->Now()))
        Examine(*call);
    }
    std::erase_if(calls_, [](const auto& call) { return call->over; });
  }

 private:
  void Examine(State& call) {
    // After its last run a call stays until its time comes once more, and Repeat can still give it
    // new runs until then.
    if (call.repeatCount < 0) {
      call.over = true;
      return;
    }
    try {
      if (call.condition) {
        if (!call.condition()) return CountWait(call);
        // The condition is asked only until it first holds; repeats go by time alone.
        call.condition = nullptr;
      }
      // Count and time are set before the action, so the action can change both through its
      // handle. With Repeat(2) the count goes from 2 to -1, which makes three runs.
      --call.repeatCount;
      // Due at 10 with an interval of 1 and run at 13.5, it is next due at 11 with speed-up, thus
      // again in the next frame, and at 14.5 without.
      call.time = (call.speedUp ? call.time : call.Now()) + call.repeatDelay;
      if (call.action) call.action();
    } catch (...) {
      LogCurrentException("delayed call");
      // A condition that is still set is the one that threw, and the call ends. After a throwing
      // action the repeats go on.
      if (call.condition) call.over = true;
    }
  }

  void CountWait(const State& call) {
    // The count is shared, so the 101st failed check warns and names the call that happened to
    // make it.
    if (failedChecks_++ < 100) return;
    failedChecks_ = 0;
    LogWarning("Waiting : " + ToText(call.place));
  }

  std::vector<std::shared_ptr<State>> calls_;
  int failedChecks_ = 0;  // of all calls, since the last warning
};

}  // namespace

DelayedCall CallWhen(std::function<bool()> condition, std::function<void()> action, double seconds,
                     DelayOptions options, CodePlace place) {
  // Outside play the action is dropped and the handle is empty.
  if (!IsPlaying()) return {};
  const bool owned = bool(options.owner);
  auto call = std::make_shared<DelayedCall::State>(
      DelayedCall::State{std::move(action), std::move(condition), std::move(options.owner), owned,
                         std::move(options.id), "", options.gameTime, 0, Time().FrameCount(), place});
  // Set afterwards, since Now needs the state to know which clock to read.
  call->time = call->Now() + seconds;
  return PerRun<DelayedCalls>().Add(std::move(call));
}

DelayedCall CallLater(double seconds, std::function<void()> action, DelayOptions options) {
  return CallWhen({}, std::move(action), seconds, std::move(options));
}

DelayedCall FindCall(std::string_view id) {
  return DelayedCall(PerRun<DelayedCalls>().Find(id));
}

void CancelCall(std::string_view id) {
  FindCall(id).Stop();
}

void CancelCalls(std::string_view group) {
  PerRun<DelayedCalls>().Cancel(group);
}

DelayedCall& DelayedCall::SetId(std::string_view id) {
  // Without the check for the same id, the call would find itself below and lose its id.
  if (!state_ || state_->id == id) return *this;
  if (const auto other = PerRun<DelayedCalls>().Find(id)) other->id.clear();
  state_->id = id;
  return *this;
}

DelayedCall& DelayedCall::SetGroup(std::string_view group) {
  if (state_) state_->group = group;
  return *this;
}

DelayedCall& DelayedCall::SetOwner(Ref<Tracked> owner) {
  if (!state_) return *this;
  state_->owned = bool(owner);
  state_->owner = std::move(owner);
  return *this;
}

DelayedCall& DelayedCall::Delay(double seconds, bool fromNow) {
  // Counting from the old due time adds to the delay; counting from now replaces it.
  if (state_) state_->time = (fromNow ? state_->Now() : state_->time) + seconds;
  return *this;
}

DelayedCall& DelayedCall::Repeat(int count, double interval) {
  if (!state_) return *this;
  state_->repeatCount = count;
  if (interval >= 0) state_->repeatDelay = interval;
  return *this;
}

DelayedCall& DelayedCall::AllowSpeedUp(bool allow) {
  if (state_) state_->speedUp = allow;
  return *this;
}

void DelayedCall::Stop() {
  // Only a mark, so a call can stop itself from its own action; Step removes it later.
  if (state_) state_->over = true;
}

bool DelayedCall::IsAlive() const {
  return state_ && !state_->over && state_->repeatCount >= 0;
}

bool DelayedCall::IsWaiting() const {
  // Asks the condition anew at each call, outside Step. Once it has held in Step it is gone, and
  // the answer is no.
  return state_ && state_->condition && !state_->condition();
}

namespace {

[[maybe_unused]] const bool schedulerRegistered[] = {
    AddStartStep(StartStage::ProgramEntered,
                 [] {
                   // Both come at the very start: until the thread is marked its posts carry no
                   // frame, and until a MainQueueRun opens the queue they are dropped.
                   onMain = true;
                   PerRun<MainQueueRun>();
                 }),
    AddFrameStep(FrameStep::MainQueue,
                 [] {
                   PerRun<MainQueueRun>().Step();
                   // Comes after the posts, so what a `done` posts waits for the next frame.
                   PerRun<Workers>().Step();
                 }),
    AddFrameStep(FrameStep::DelayedCalls, [] { PerRun<DelayedCalls>().Step(); }),
};

}  // namespace
}  // namespace engine
