/*
 * Shows a song with its album's ticket price, sells the album and then plays the song. OpenState
 * fills the panel for a given song, and OnEnabled finds one itself if none was given.
 * clickUnlocked links the two buttons: OnUnLock works until it is set, playClick only afterwards.
 */
#include "legacy/home/shop/unlock_pupolar.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(UnlockPupolar) {
  field("groupLock", &UnlockPupolar::groupLock).Required();
  field("groupUnLock", &UnlockPupolar::groupUnLock).Required();
  field("txtSongName", &UnlockPupolar::txtSongName).Required();
  field("txtValueTiket", &UnlockPupolar::txtValueTiket).Required();
  method("OnUnLock", &UnlockPupolar::OnUnLock);
  method("playClick", &UnlockPupolar::playClick);
}

namespace {

// Null without a song, before the packs are there, or when no pack is found, so callers check the
// result.
std::shared_ptr<ConfigSongPackItem> AlbumOf(const UnlockPupolar::Song& song) {
  const auto& packs = ConfigManager::Instance()->configSongPack;
  return song && packs ? packs->GetPackContanSongId(song->GetCorrectSongId()) : nullptr;
}

}  // namespace

void UnlockPupolar::OnEnabled() {
  AnalyticsHelper::Instance().LogNormalAnalytic("popular_unlock_show");
  // Nobody has chosen a song: the first one of the present popular album.
  const auto& packs = ConfigManager::Instance()->configSongPack;
  if (model || !packs) return;
  const auto popular = packs->GetPacksByGroupActive(GROUP_PACK::POPULAR);
  if (popular.empty()) return;
  OpenState(IsHeld(*popular[0]), popular[0]->GetSongChildByIndex(0));
}

void UnlockPupolar::OpenState(bool unlock, const Song& song) {
  // Set before the panel is activated, since OnEnabled picks a popular song itself when it finds
  // no model.
  model = song;
  clickUnlocked = unlock;
  object().SetActive(true);
  groupLock->SetActive(!unlock);
  groupUnLock->SetActive(unlock);
  if (!song) return;
  txtSongName->SetPlainText(song->songName + " - " + ArtistLine(song->singerName));
  if (const auto album = AlbumOf(song)) txtValueTiket->SetText(std::to_string(album->priceET));
  if (!unlock) MessageBus::Announce(Message(MessageBusType::fullET));
}

void UnlockPupolar::OnUnLock() {
  constexpr float kSwells = 1.1f, kTakes = 0.3f;  // seconds
  if (clickUnlocked) return;
  const auto album = AlbumOf(model);
  // If the purchase fails, the panel stays locked and can be tried again; the click is logged
  // either way.
  if (album && PlayerDataService::Instance()->BuySongPackByET(*album)) {
    clickUnlocked = true;
    PlayerDataService::Instance()->ForceSave(true);
    groupLock->SetActive(false);
    groupUnLock->SetActive(true);
    groupUnLock->SetLocalScale(kSwells);
    TweenScale(*groupUnLock, 1, kTakes);
    MessageBus::Announce(Message(MessageBusType::BuySongPackByET));
  }
  AnalyticsHelper::Instance().LogNormalAnalytic("popular_unlock_click", "from", "popup");
}

void UnlockPupolar::playClick() {
  if (!model || !clickUnlocked) return;
  AskToKeepSongs([panel = Ref(this)] {
    // The panel may be gone by the time the answer comes. The exchange clears the flag as it reads
    // it, so a second answer starts nothing.
    if (panel && std::exchange(panel->ShouldProcessSongItemClick, false))
      StartPlay({.song = panel->model, .themes = panel->model->ActionPhase});
  });
}
