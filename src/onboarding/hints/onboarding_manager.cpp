/*
 * Keeps hints in a queue and shows or ends the one at its head.
 */
#include "onboarding/hints/onboarding_manager.h"

OnboardingManager& onboardingManager() {
  return PerRun<OnboardingManager>();
}

void OnboardingManager::ShowNext() {
  if (!hints_.empty()) hints_.front().onShow();
}

void OnboardingManager::EndHint() {
  if (hints_.empty()) return;
  // Leaves the queue before onEnd runs, so onEnd may append another.
  const OnboardingHint hint = std::move(hints_.front());
  hints_.pop_front();
  hint.onEnd();
}

void OnboardingManager::Clear() {
  while (!hints_.empty()) EndHint();
}
