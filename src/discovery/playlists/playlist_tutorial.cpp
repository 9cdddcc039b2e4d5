/*
 * Points once at a card's button for adding a song, with an overlay that has a hole over the
 * button and a tip beside it. Cards reach it through a function set at start, the preferences
 * decide whether it shows, and a tap hides it and passes on the user step.
 */
#include "discovery/playlists/playlist_tutorial.h"

#include "analytics/analytics_helper.h"
#include "cards/card_questions.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/player_data_service.h"

DESCRIBE(Orvane::Playlist::UI::PlaylistTutorial) {}

namespace Orvane::Playlist::UI {
namespace {

constexpr Vec2 kHole{72, 72};

[[maybe_unused]] const bool answersForAddHint = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByCards().pointAtAdding = [](const UiRect& button) {
    PlaylistTutorial::Instance()->TutorialAddToPlaylist(button);
  };
});

}  // namespace

void PlaylistTutorial::OnCreated() {
  SceneObject& layer = Instantiate(*LoadResource<Template>("templates/playlists/Tutorial"), &object());
  overlay_ = layer;
  highlight = layer.GetInChildren<CutOut>(true);
  messagePopupAddToPlaylist = layer.FindBelow("Tip");
  layer.GetInChildren<Button>(true)->clicked.Add(this, &PlaylistTutorial::FadeScreen_OnClick);
  layer.SetActive(false);
}

void PlaylistTutorial::TutorialAddToPlaylist(const UiRect& button) {
  Preferences& kept = preferences();
  if (kept.Has(PREF_NAME_USER_COMPLETE_ADD_PLAYLIST) || !OnboardingManager::Instance()->CanShowOnboarding)
    return;
  const int today = PlayerDataService::Instance()->install_day_0h,
            first = kept.GetInt(PREF_NAME_CACHE_DAYDIFF, -1);
  // The first ask just notes the day. Noted on day 3, further asks on day 3 do nothing, and the
  // first on day 4 shows the tip.
  if (first == -1) {
    kept.SetInt(PREF_NAME_CACHE_DAYDIFF, today);
    return kept.Save();
  }
  if (first >= today) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogNormal("add_song_playlist_popup_shown");
  // Noted before it shows, so it does not come again even if the game ends before the tap.
  kept.SetInt(PREF_NAME_USER_COMPLETE_ADD_PLAYLIST, 1);
  kept.Save();
  overlay_->SetActive(true);
  const Vec2 centre = highlight->Open(ScreenCentreOf(button), kHole);
  // In the middle, as far as its arrow reaches the hole.
  UiRect& tip = RectOf(*messagePopupAddToPlaylist);
  // For a tip 400 wide, reach is 200 - 36 = 164. A hole at 250 puts the arrow at 164 and the tip
  // at 86; one at 100 leaves the tip at 0. std::clamp needs a reach of at least 0, so a tip no
  // narrower than the hole.
  const float reach = tip.Width() / 2 - kHole.x / 2, arrow = std::clamp(centre.x, -reach, reach);
  tip.position = {centre.x - arrow, centre.y - kHole.y / 2};
  RectOf(*messagePopupAddToPlaylist->Find("Arrow")).position.x = arrow;
}

void PlaylistTutorial::FadeScreen_OnClick() {
  overlay_->SetActive(false);
  OnTutorialOff(this, UserStep());
}

int PlaylistTutorial::UserStep() {
  return preferences().GetInt(PREF_NAME_USER_STEP);
}
void PlaylistTutorial::SetUserStep(int step) {
  preferences().SetInt(PREF_NAME_USER_STEP, step);
  preferences().Save();
}

}  // namespace Orvane::Playlist::UI
