/*
 * Runs actions after a delay on objects made for that, and lets routines wait for the next fixed
 * step. CreateCoroutine makes a new object for each call, while the shared runner is made on first
 * demand and kept across scenes.
 */
#include "base/sdk/coroutine_handler.h"

void CoroutineHandler::CoroutineRunner::StartCoroutine(std::function<void()> newAction, float newDelay) {
  action = std::move(newAction);
  delay = newDelay;
  StartRoutine(DelayedAction());
}

Routine CoroutineHandler::CoroutineRunner::DelayedAction() {
  co_await Seconds(delay);
  if (action) action();
  // The whole object goes, so StartCoroutine on the shared runner would end that one too.
  Destroy(object());
}

CoroutineHandler::CoroutineRunner& CoroutineHandler::GetStaticCoroutineRunner() {
  struct Shared {
    Ref<CoroutineRunner> runner;
  };
  Ref<CoroutineRunner>& runner = PerRun<Shared>().runner;
  if (!runner) {
    SceneObject& object = SceneObject::Make("CoroutineRunner");
    KeepAcrossScenes(object);
    runner = object.Add<CoroutineRunner>();
  }
  return *runner;
}

void CoroutineHandler::CreateCoroutine(std::function<void()> action, float delay) {
  SceneObject::Make("CoroutineRunner").Add<CoroutineRunner>().StartCoroutine(std::move(action), delay);
}

Wait WaitFor::FixedUpdate() {
  // Counts the full steps in the game time. Were a step 0.25 s, a wait begun at 0.6 s (step 2)
  // would end once the time reaches 0.75 s (step 3).
  const auto step = [] { return std::floor(Time().GameTime() / Clock::kFixedStep); };
  const auto hasCome = [step, now = step()] { return step() > now; };
  return Until(hasCome);
}
