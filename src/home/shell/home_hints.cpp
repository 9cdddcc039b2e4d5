/*
 * Chooses the hints for a visit to home and hands them to OnboardingManager. GiveHomeHints first
 * tests what holds for all of them; the tabs get theirs only if the favourite's hint was queued,
 * while the one about sound is tried either way. Preferences keep what has been shown. The
 * favourite is marked when its hint appears, so one that never does can be tried again, but the
 * sound hint is counted as it is queued.
 */
#include "home/shell/home_hints.h"

#include "analytics/analytics_helper.h"
#include "audio/output_delay.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/files/preferences.h"
#include "home/feed/ugui_home.h"
#include "home/shell/bot_btn_item.h"
#include "onboarding/pointers/bottom_tab_steps.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

namespace {

constexpr float kBeforeHomeHint = 0.25f;  // seconds

// The text is a key for Localization, not the words themselves.
void PointFromAbove(const Ref<SceneObject>& rect, const char* text, std::function<void()> onShow) {
  OnboardingManager::Instance()->Append({.rect = rect,
                                         .text = Localization::Get(text),
                                         .pos = OnboardingManager::BOTTOM,
                                         .delay = kBeforeHomeHint,
                                         .dontNotifyHighlightCallback = true,
                                         .onShow = std::move(onShow)});
}

// The second song becomes one as the player is told. False: not now.
bool PointAtFavourite(UGUI_Home& feed) {
  constexpr const char* kShown = OnboardingManager::PREF_ONBOARDING_HOME;
  const auto songs = ConfigManager::Instance()->configSongData();
  // The table is tested for null before it is counted, and counted before records[1] is read
  // below.
  if (preferences().Has(kShown) || !whoPlays().IsGrownUp() || !songs || songs->count() < 2 ||
      Profile().PlayerSongCount() < 2)
    return false;
  const SongRow song = songs->records[1];
  const auto row = std::ranges::find(feed.rows(), song);
  // A song that isn't in the feed gives the index one past the last row. Without a card there is
  // no hint, and the false returned leaves out the tabs as well.
  SceneObject* const card = feed.mLoopListView->ShownItem(int(row - feed.rows().begin()));
  if (!card) return false;
  PointFromAbove(card, "FavouriteHint", [song] {
    // Runs as the hint is shown, so the heart and the words come together. The mark then makes
    // Has(kShown) end later calls.
    Profile().SetFavorite(song.get(), true, "home");
    preferences().SetInt(kShown, 1);
    preferences().Save();
  });
  return true;
}

void PointAtTab(const BotBtnItem& button) {
  const Ref<SceneObject> rect = button.object();
  // ONLINE and BATTLE_MODE share one hint; a tab without a case gets none.
  switch (button.mySceneType) {
    case MergeSceneType::ONLINE:
    case MergeSceneType::BATTLE_MODE: return OnboardingBattleBottom().Execute(rect);
    case MergeSceneType::DISCOVERY: return OnboardingDiscoverBottom().Execute(rect);
    case MergeSceneType::QUEST: return OnboardingMissionBottom().Execute(rect);
    case MergeSceneType::COSMETIC_SHOP: return OnboardingCosmeticShopBottom().Execute(rect);
    default: return;
  }
}

// On three days.
void PointAtSound(const Ref<SceneObject>& profile) {
  constexpr const char *kTimes = "HEADSET_LIMIT", *kDay = "HEADSET_DAY";
  // Tested before anything is counted, so a visit without a headset doesn't use up one of the
  // three days.
  if (AbtestController::Instance()->GetOptionAb(ABName::AB_SYNC_MUSIC) < 0 || !DetectHeadset::Detect())
    return;
  Preferences& kept = preferences();
  const int today = Time().LocalNow().DayOfYear(), times = kept.GetInt(kTimes);
  // A first showing on day 40 stores 40 and a count of 1. Another visit on day 40 stops here, day
  // 41 makes it 2, and after a third day the count of 3 ends the hint.
  if (times > 2 || kept.GetInt(kDay) == today) return;
  kept.SetInt(kDay, today);
  kept.SetInt(kTimes, times + 1);
  PointFromAbove(profile, "1334", [] {
    Orvane::Utils::AnalyticsHelper::Instance().LogWithAccumulatedCount("event_tutorial_headset_shown");
  });
}

}  // namespace

void GiveHomeHints(UGUI_Home* feed, const Ref<SceneObject>& profile, const SceneObject& bar) {
  const OnboardingManager& hints = *OnboardingManager::Instance();
  const auto& playlists = *Orvane::Playlist::UI::StackViewController::Instance();
  if (!hints.CanShowOnboarding || hints.IsTaskRunning() || playlists.Peek() || playlists.HasSavedState())
    return;
  // With no feed, or with the favourite already marked, the tabs are passed over and only the
  // sound hint is left.
  if (feed && PointAtFavourite(*feed)) {
    for (const BotBtnItem* button : bar.GetAllInChildren<BotBtnItem>()) PointAtTab(*button);
  }
  PointAtSound(profile);
}
