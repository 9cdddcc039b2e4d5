/*
 * Queues two onboarding hints in the discovery tab, one at the search bar and one at the gift
 * playlist. Each routine checks its conditions, brings the target into view and passes a highlight
 * to GiveHint, which blocks touches on the tab's content until the highlight's callback is gone. A
 * preference written when the hint shows keeps it from coming again. With onboarding enabled in
 * the tests, the gift hint also waits for the search hint's preference.
 */
#include "discovery/tab/discovery_hints.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "discovery/playlists/playlist_discovery.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/files/preferences.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/who_plays.h"
#include "playlists/model/playlist_manager.h"

using Orvane::Playlist::PlaylistManager;
using Orvane::Playlist::UI::StackViewController;
using Orvane::Utils::AnalyticsHelper;

namespace {

// The search value is used twice, as the wait before the last check and as the delay of the
// highlight itself.
constexpr float kBeforeSearchHint = 0.5f, kBeforeGiftHint = 0.3f;  // seconds

// The list stands still until the hint shows, or is dropped.
struct HeldList {
  explicit HeldList(CanvasGroup& touches) : touches(touches) { touches.interactable = false; }
  // A copy would switch touches back on as soon as it was destroyed, while the hint is still
  // pending.
  HeldList(const HeldList&) = delete;
  ~HeldList() {
    // The tab may be gone by the time the hint is dropped.
    if (touches) touches->interactable = true;
  }
  Ref<CanvasGroup> touches;
};

void GiveHint(LayoutDiscovery& tab, OnboardingManager::Highlight hint, const char* text) {
  hint.text = Localization::Get(text);
  hint.pos = OnboardingManager::BOTTOM;
  const auto held = std::make_shared<HeldList>(*tab.contentRect->Get<CanvasGroup>());
  // Wraps the caller's callback and shares the hold with it. Touches return when the last copy of
  // this callback is destroyed, so a hint dropped unshown frees the list too.
  hint.onShow = [tell = std::move(hint.onShow), held] { tell(); };
  OnboardingManager::Instance()->Append(std::move(hint));
}

bool MayGiveHints() {
  return OnboardingManager::IsInstanceValid() && OnboardingManager::Instance()->CanShowOnboarding;
}

}  // namespace

Routine PointAtSearch(Ref<LayoutDiscovery> tab) {
  const auto tests = ABTestManager::Instance();
  if (!tests->IsOnboardingEnabled() || !whoPlays().IsGrownUp() || !MayGiveHints()) co_return;
  co_await Seconds(kBeforeSearchHint);
  // Asked after the wait, so a hint recorded in the meantime still counts.
  if (preferences().Has(OnboardingManager::PREF_ONBOARDING_DISCOVERY)) co_return;
  tab->ResetState();
  tab->rows->GoTo(0);
  const auto tell = [] {
    AnalyticsHelper& analytics = AnalyticsHelper::Instance();
    analytics.LogWithAccumulatedCount("event_tutorial_search_popup_shown");
    analytics.LogTutorialPopupShown(AnalyticsHelper::FeatureScreen::search);
    // Written on showing, not on queueing, so a hint that was dropped can be tried again later.
    preferences().SetInt(OnboardingManager::PREF_ONBOARDING_DISCOVERY, 1);
  };
  GiveHint(*tab,
           {.rect = tab->searchBarRect,
            .delay = kBeforeSearchHint,
            .dontNotifyHighlightCallback = true,
            .onShow = tell},
           "new.onboarding.discovery.search");
}

Routine PointAtGiftPlaylist(Ref<LayoutDiscovery> tab) {
  const Preferences& kept = preferences();
  if (!MayGiveHints() || kept.Has(OnboardingManager::PREF_ONBOARDING_ORVMIX)) co_return;
  const bool isSearchFirst = ABTestManager::Instance()->IsOnboardingEnabled();
  // The search hint goes first: until it has been recorded, this routine ends without waiting for
  // it.
  if (isSearchFirst && !kept.Has(OnboardingManager::PREF_ONBOARDING_DISCOVERY)) co_return;
  if (const auto open = StackViewController::Instance(); open->Peek() || open->HasSavedState()) co_return;
  while (!tab->rows->IsBuilt()) co_await NextFrame();
  // Read after the wait, when the rows are complete.
  const auto& rows = tab->rows->rows();
  const auto row = std::find_if(rows.begin(), rows.end(),
                                [](const auto& one) { return one->GetCateName() == "My Playlists"; });
  if (row == rows.end()) co_return;
  const auto cards = Orvane::Playlist::UI::PlaylistDiscoveryScrollview::Cards(E_DISCOVERY::MY_PLAYLISTS);
  const auto gift = std::find_if(cards.begin(), cards.end(), [](const auto& card) {
    return card && PlaylistManager::IsPlaylistGift(card->id);
  });
  if (gift == cards.end()) co_return;
  // The position among the cards serves as the index in the row's list, so both must keep the same
  // order.
  const int place = int(gift - cards.begin());
  tab->rows->ScrollTo(**row);
  (*row)->loopList->MoveTo(place);
  // The list gets a frame to put the item in place after the move. If it still isn't shown, the
  // hint is left for another time.
  co_await NextFrame();
  SceneObject* const card = (*row)->loopList->ShownItem(place);
  if (!card) co_return;
  const auto tell = [] {
    AnalyticsHelper::Instance().LogNormal("gift_playlist_popup_shown");
    preferences().SetInt(OnboardingManager::PREF_ONBOARDING_ORVMIX, 1);
    preferences().Save();
  };
  GiveHint(*tab, {.rect = card, .delay = kBeforeGiftHint, .onShow = tell},
           "new.onboarding.discovery.playlist");
}
