#include "discovery/tab/discovery_hints.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/files/preferences.h"
#include "onboarding/hints/onboarding_manager.h"
#include "playlists/model/playlist_manager.h"
#include "playlists/views/playlist_discovery.h"
#include "playlists/views/stack_view_controller.h"

using Orvane::Playlist::PlaylistManager;
using Orvane::Playlist::UI::StackViewController;
using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr const char* kSearchHintShown = "PREF_ONBOARDING_DISCOVERY";
constexpr const char* kGiftHintShown = "PREF_ONBOARDING_ORVMIX";
constexpr float kBeforeSearchHint = 0.5f, kBeforeGiftHint = 0.3f;  // seconds

void GiveHint(LayoutDiscovery& tab, SceneObject& target, const char* text, float delay, std::function<void()> onShow) {
  const Ref<CanvasGroup> touches = *tab.contentRect->Get<CanvasGroup>();
  touches->interactable = false;
  onboardingManager().Append({.target = target, .text = Localization::Get(text), .delay = delay, .onShow = std::move(onShow),
                              .onEnd = [touches] {
                                if (touches) touches->interactable = true;
                              }});
}

}  // namespace

Routine PointAtSearch(Ref<LayoutDiscovery> tab) {
  const auto tests = ABTestManager::Instance();
  if (!tests->IsOnboardingEnabled() || tests->IsInKidMode() || !onboardingManager().CanShowOnboarding) co_return;
  co_await Seconds(kBeforeSearchHint);
  if (preferences().Has(kSearchHintShown)) co_return;
  tab->ResetState();
  tab->rows->GoTo(0);
  GiveHint(*tab, *tab->searchBarRect, "new.onboarding.discovery.search", kBeforeSearchHint, [] {
    AnalyticsHelper& analytics = AnalyticsHelper::Instance();
    analytics.LogWithAccumulatedCount("event_tutorial_search_popup_shown");
    analytics.LogTutorialPopupShown(AnalyticsHelper::FeatureScreen::search);
    preferences().SetInt(kSearchHintShown, 1);
  });
}

Routine PointAtGiftPlaylist(Ref<LayoutDiscovery> tab) {
  if (!onboardingManager().CanShowOnboarding || preferences().Has(kGiftHintShown)) co_return;
  if (ABTestManager::Instance()->IsOnboardingEnabled() && !preferences().Has(kSearchHintShown)) co_return;
  if (const auto open = StackViewController::Instance(); open->Peek() || open->HasSavedState()) co_return;
  while (!tab->rows->IsBuilt()) co_await NextFrame();
  const auto& rows = tab->rows->rows();
  const auto row = std::find_if(rows.begin(), rows.end(), [](const auto& one) { return one->GetCateName() == "My Playlists"; });
  if (row == rows.end()) co_return;
  const auto cards = Orvane::Playlist::UI::PlaylistDiscoveryScrollview::Cards(E_DISCOVERY::MY_PLAYLISTS);
  const auto gift = std::find_if(cards.begin(), cards.end(),
                                 [](const auto& card) { return card && PlaylistManager::IsPlaylistGift(card->id); });
  if (gift == cards.end()) co_return;
  const int place = int(gift - cards.begin());
  tab->rows->ScrollTo(**row);
  (*row)->loopList->MoveTo(place);
  co_await NextFrame();
  SceneObject* const card = (*row)->loopList->ShownItem(place);
  if (!card) co_return;
  GiveHint(*tab, *card, "new.onboarding.discovery.playlist", kBeforeGiftHint, [] {
    AnalyticsHelper::Instance().LogNormal("gift_playlist_popup_shown");
    preferences().SetInt(kGiftHintShown, 1);
    preferences().Save();
  });
}
