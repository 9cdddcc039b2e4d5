/*
 * Keeps a queue of hints and runs them one at a time, when no popup, screen, reward view or
 * earlier highlight is in the way. Append adds a task and starts the routine if it is not running;
 * the routine waits, takes the task out and runs it, which for a highlight leads through FocusAt
 * to a panel made on first use. FocusAt can also be called directly, past both the queue and its
 * switch.
 */
#include "onboarding/pointers/onboarding_manager.h"

#include "actions/action_questions.h"
#include "engine/scene/scenes.h"
#include "navigation/navigation_questions.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/highlight_panel.h"
#include "session/global_service.h"

DESCRIBE(OnboardingManager) {}

namespace {

constexpr const char* kQuietPopup = "RewardTutorialSong";  // holds no hint back

// The function put here ignores its argument, so asking through this slot leaves CanShowOnboarding
// as it is.
[[maybe_unused]] const bool answersForHints = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByActions().allowOnboardingHints = OnboardingManager::SetCanShowOnboarding;
});

}  // namespace

// ---- The queue

void OnboardingManager::Append(Highlight highlight) {
  if (!CanShowOnboarding) return;
  // Taken out before the highlight goes into the task, so it runs here and once, not when the
  // hint's turn comes.
  if (const Action onAppend = std::exchange(highlight.onAppend, nullptr)) onAppend();
  const float delay = highlight.delay;
  Add({[this, highlight = std::move(highlight)] { FocusAt(highlight); }, delay});
}

void OnboardingManager::Append(Action action, float delay) {
  if (CanShowOnboarding && action) Add({std::move(action), delay});
}

void OnboardingManager::Add(Task task) {
  tasks_.push_back(std::move(task));
  // One routine serves the whole queue: a task added while it runs is found by its loop.
  if (!doTask_.IsRunning()) doTask_ = StartRoutine(DoTask());
}

void OnboardingManager::ClearAll() {
  StopRoutine(std::exchange(doTask_, {}));
  tasks_.clear();
  // The routine may have been stopped in the middle of a delay, with the cover still up.
  HoldTouches(false);
}

Routine OnboardingManager::DoTask() {
  while (!tasks_.empty()) {
    if (!CanShowOnboarding) {
      co_await EndOfFrame();
      continue;
    }
    // Touches are held for the first wait only. With a delay of 0.25 that is a quarter of a
    // second; a busy screen is then asked again every 0.25 seconds with touches free, so that the
    // player can close what is in the way.
    HoldTouches(true);
    co_await Seconds(tasks_.front().delay);
    HoldTouches(false);
    while (IsScreenBusy()) co_await Seconds(tasks_.front().delay);
    // It may clear the queue, and fill it anew.
    const Action run = std::move(tasks_.front().run);
    tasks_.pop_front();
    // A task that throws is logged, and the loop goes on with the next one.
    try {
      run();
    } catch (...) {
      LogCurrentException(Path());
    }
    co_await EndOfFrame();
  }
}

// A finger that is down already goes on, and so does the back key.
void OnboardingManager::HoldTouches(bool areHeld) {
  if (!cover_) {
    // Nothing to lower before the first wait, so the template is not loaded for that.
    if (!areHeld) return;
    cover_ = Instantiate(*LoadResource<Template>("templates/onboarding/TouchCover"), &object());
  }
  cover_->SetActive(areHeld);
}

bool OnboardingManager::IsScreenBusy() const {
  if (IsShowing() || GlobalService::Instance()->isInRewardScreen) return true;
  if (const auto screens = SSSceneManager::Instance(); screens && screens->M_StackPopUp() > 0) return true;
  if (!SV_Root::IsInstanceValid()) return false;
  const SV_Root& views = *SV_Root::Instance();
  return views.HaveScreen() || (views.HavePopup() && views.CurrentPopup() != kQuietPopup);
}

// ---- The highlight

bool OnboardingManager::IsShowing() const {
  return panel_ && panel_->IsShown();
}

HighlightPanel& OnboardingManager::Panel() {
  if (panel_) return *panel_;
  panel_ =
      Instantiate(*LoadResource<Template>("templates/onboarding/Highlight"), &object()).Get<HighlightPanel>();
  const auto before = AskedByNavigation().takesBack;
  // The earlier answer goes first, and the panel is asked only if that one declines. Each run
  // wraps what was there, so it must happen once for a panel; the early return above sees to that.
  AskedByNavigation().takesBack = [before, panel = panel_] {
    return before() || (panel && panel->TakeBack());
  };
  return *panel_;
}

void OnboardingManager::FocusAt(Highlight highlight) {
  if (!highlight.rect || !highlight.rect->IsActiveInHierarchy())
    return LogWarning("What a hint points at has gone: \"" + highlight.text + "\"");
  // Whatever it holds ends with it.
  if (const Action onShow = std::exchange(highlight.onShow, nullptr)) onShow();
  Panel().Open(std::move(highlight));
}

void OnboardingManager::SetMaskRaycastTarget(bool isEnabled) {
  // Reaches only a panel that exists already; the setting is not kept for one made later.
  if (panel_) panel_->SetTakesTouches(isEnabled);
}
