// What can be done with the song of a battle.

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "engine/net/http.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/lobby/seat_portrait.h"
#include "online/result/result_online_controller_sync_op3.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_event_tracking.h"
#include "rankings/share/social_post.h"
#include "session/global_service.h"
#include "session/song_lock.h"

using Panel = ResultOnlineControllerSyncOp3;

namespace {
// The names get 396 across when they have the row to themselves, and 228 when the price stands
// beside them.
constexpr float kNames = 396, kNamesBesidePrice = 228;
}

// One that the catalogue doesn't know can only be looked at.
void Panel::ShowSong() {
  // The song just played stands in for the cover alone. Everything below the early return needs
  // song_, so the actions are hidden without it.
  const Song shown = song_ ? song_ : GlobalService::Instance()->CurrentSongPlay();
  if (shown) cover->UpdateInfo(shown);
  actions->SetActive(bool(song_));
  // ResetStatusSong only ever narrows the names, so the full width has to be set before it runs,
  // or a free song would keep the narrow one.
  RectOf(*names).SetWidth(kNames);
  if (!song_) return;
  const bool hasPlaylists = ABTestManager::Instance()->IsPlaylistEnabled();
  addPlaylistBtn->SetActive(hasPlaylists);
  favoriteBtn->SetActive(!hasPlaylists);
  ShowFavorite();
  ResetStatusSong();
}

void Panel::ShowFavorite() {
  favoriteObj->SetActive(Profile().IsFavorite(song_->GetCorrectSongId()));
}

// Called again after a purchase and whenever OnBuySong is announced, so it works everything out
// afresh from the price and the lock. Callers make sure that song_ is there.
void Panel::ResetStatusSong() {
  const bool hasPrice = PriceOf(*song_).full > 0;
  const bool isOpen = hasPrice && checkSongUnlock(*song_);
  songObj->SetActive(hasPrice);
  if (hasPrice) RectOf(*names).SetWidth(kNamesBesidePrice);
  buySongObj->SetActive(!isOpen);
  playSongObj->SetActive(isOpen);
  lbTitle->SetText(isOpen ? "" : Localization::Get("491"));
  if (hasPrice && !isOpen) price->SetSong(song_);
}

void Panel::BuySong() {
  // Any outcome but Bought leaves the buttons as they are, and nothing is logged.
  if (isLeaving_ || price->Buy("OnlineResult") != PurchaseResult::Bought) return;
  ResetStatusSong();
  OnlineAnalyticHelper::LogEventOnlineBuySong(
      IsQuick() ? OnlineAnalyticHelper::ONLINEMODE_QM_BUYSONG : OnlineAnalyticHelper::ONLINEMODE_CM_BUYSONG,
      song_->GetCorrectSongId());
}

void Panel::ToggleFavorite() {
  PlayerDataModel& profile = Profile();
  profile.SetFavorite(song_.get(), !profile.IsFavorite(song_->GetCorrectSongId()), "battle_result");
  ShowFavorite();
}

void Panel::OnAddToPlaylistClick() {
  using Tracking = Orvane::Playlist::PlaylistEventTracking;
  Orvane::Playlist::UI::AddToPlaylistViewController::Create(song_->qrdID, song_->songName);
  Tracking::LogAddSongPlaylistClick(Tracking::Location::result_online, song_->songName);
}

void Panel::ShareScreenShot() {
  constexpr size_t kSharedPlayers = 4;
  if (NetworkReachability() == Reachability::None)
    return SocialPost::ShowpopUpResultShare(Localization::Get("405"));
  ShareDataRepones share;
  for (const Ref<ResultOnlineItemView>& row : listItem) {
    // Rows without a player are passed over before ranks are given. The rank comes from the size
    // of the list so far, so the ranks have no gaps.
    if (!row->object().IsActive() || !row->M_player()) continue;
    const Mutiplayer::ServerPlayerView& player = *row->M_player();
    // An id goes along for the player's own row alone, and not for a guest. The others' names pass
    // through ParseNameUserToShare first.
    const bool isKnown = row->IsMe() && !LookOf(player, true).IsGuest();
    share.rawDataUser.push_back(
        {.rank = int(share.rawDataUser.size()) + 1,
         .fbId = isKnown ? player.user_id : "",
         .name = row->IsMe() ? NameOf(player) : SocialPost::ParseNameUserToShare(NameOf(player)),
         .score = row->ShownScore(),
         .me = row->IsMe()});
  }
  // This has to be asked before the filling up below, after which the list is never empty.
  if (share.rawDataUser.empty()) return SocialPost::ShowpopUpResultShare(Localization::Get("404"));
  // The picture has four places: after a battle of two, ranks 3 and 4 are filled with "...".
  while (share.rawDataUser.size() < kSharedPlayers)
    share.rawDataUser.push_back({.rank = int(share.rawDataUser.size()) + 1, .name = "..."});
  SocialPost::ShareScreenshot(std::move(share), TYPESCENESHARE::multiplayerResult);
}
