/*
 * Queues pointers to the buttons of the bottom bar with OnboardingManager, each with its
 * translated text, a delay and a report sent when it is shown. The actions keep no state; what
 * lasts is the preference that the discover step writes.
 */
#include "onboarding/pointers/bottom_tab_steps.h"

#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "onboarding/pointers/onboarding_manager.h"

namespace {

constexpr float kBeforeTab = 0.25f;  // seconds

bool IsSeen(const Ref<SceneObject>& tab) {
  return tab && tab->IsActiveInHierarchy();
}

void TellTabShown(const char* event) {
  Orvane::Utils::AnalyticsHelper::Instance().LogWithAccumulatedCount(event);
}

void PointAtTab(const Ref<SceneObject>& tab, const char* text, float delay,
                OnboardingManager::Action onShow) {
  // With dontNotifyHighlightCallback set, a tap on the lit button just closes the panel and
  // doesn't press the button beneath.
  OnboardingManager::Instance()->Append({.rect = tab,
                                         .text = Localization::Get(text),
                                         .delay = delay,
                                         .dontNotifyHighlightCallback = true,
                                         .onShow = std::move(onShow)});
}

}  // namespace

void OnboardingCosmeticShopBottom::Execute(const Ref<SceneObject>& rect) const {
  if (!IsSeen(rect)) return;
  PointAtTab(rect, "new.onboarding.home.cosmetic_shop", kBeforeTab,
             [] { TellTabShown("event_tutorial_shop_button_shown"); });
}

void OnboardingMissionBottom::Execute(const Ref<SceneObject>& rect) const {
  if (!IsSeen(rect)) return;
  PointAtTab(rect, "new.onboarding.home.mission", kBeforeTab,
             [] { TellTabShown("event_tutorial_mission_button_shown"); });
}

void OnboardingBattleBottom::Execute(const Ref<SceneObject>& rect) const {
  // Unlike shop and mission, this step is queued even if its tab isn't visible yet; the tab then
  // gets 0.25 s, while a visible one is pointed at without delay.
  PointAtTab(rect, "new.onboarding.home.battle", IsSeen(rect) ? 0 : kBeforeTab,
             [] { TellTabShown("event_tutorial_battle_button_shown"); });
}

void OnboardingDiscoverBottom::Execute(const Ref<SceneObject>& rect) const {
  PointAtTab(rect, "new.onboarding.home.discovery", 0, [] {
    TellTabShown("event_tutorial_discover_button_shown");
    // Written when the step is shown, not when it is queued, so a player who leaves earlier isn't
    // marked as done.
    preferences().SetInt(OnboardingManager::PREF_ONBOARDING_HOME, 1);
    preferences().Save();
  });
}
