// What the buttons of the result screen do.

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "cards/song_card_ugui.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data_item.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_event_tracking.h"
#include "results/screen/result_scene_controller.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "session/song_location.h"

using Orvane::Utils::AnalyticsHelper;

namespace Orvane::Cantrels {

Event<>& ResultSceneController::OnReplayingSong() {
  return ::OnReplayingSong();
}

bool ResultSceneController::Leave() {
  if (std::exchange(isLeaving_, true)) return false;
  if (SV_Root::IsInstanceValid()) SV_Root::Instance()->CloseAllView(quillet::sv2::TypeView::OVERLAY);
  return true;
}

// ---- The same song

void ResultSceneController::ReplaySong() {
  GlobalService& session = *GlobalService::Instance();
  AudioEffectManager::Instance()->PlayGoToGame();
  StartPlay({.song = session.CurrentSongPlay(),
             .themes = session.actionPhaseThemes,
             .mode = session.playmode,
             .from = session.songPlayFrom,
             .isReplay = true});
}

// One that was tried before the player had it plays again for an advert.
bool ResultSceneController::IsReplayForAdvert() {
  PlayerDataService& player = *PlayerDataService::Instance();
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  return song && !song->IsSongPack() && player.GetSongData(song.get()) && !player.IsSongPurchased(song.get()) &&
         !SongCardUGUI::checkSongUnlock(*song);
}

void ResultSceneController::OnReplayClick() {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return NextSong();
  if (isLeaving_) return;
  if (!replayAdvert->IsActive()) return Replay();
  AdHelper::Instance()->WatchRewardAdsToPlayEndless(song->id, "ResultScene", "play_endless_result");
}

void ResultSceneController::OnReplayWon(Message& message) {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  if (!song || message.data.Or(0) != song->id) return;
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  if (record && !record->IsAdReward()) {
    record->isWatchRewarded = true;
    record->unlockMethod = UNLOCK_METHOD::REWARD_AD;
  }
  Replay();
}

void ResultSceneController::Replay() {
  if (!Leave()) return;
  GlobalService& session = *GlobalService::Instance();
  session.CurrentSongPlayType = "replay";
  const auto song = session.CurrentSongPlay();
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  analytics.LogSongClick(song, "normal");
  OnReplayingSong()();
  analytics.LogSongReplayResult(true, song->GetIndexSong(), song);
  analytics.LogSongReplay3StarsResult(song);
  ReplaySong();
}

// ---- The next one

void ResultSceneController::NextSong() {
  if (isLeaving_) return;
  if (!songs->isInit) songs->StartInit();
  const ResultSuggestSong::Song next = songs->NextSong();
  if (!next) return;
  if (!advert->IsActive()) return PlayNext(next);
  AdHelper::Instance()->UnlockSongsWithVideo(next, "SongListUnlockSongWithVideo", "next_btn");
}

void ResultSceneController::OnNextChanged(Message& message) {
  ShowAdvert(*advert, message.data.Or(NextButtonVS::PlayNext) == NextButtonVS::PlayNextAds);
}

void ResultSceneController::ShowAdvert(SceneObject& sign, bool isNeeded) {
  constexpr float kRoom = 20;
  sign.SetActive(isNeeded);
  RectOf(*sign.parent()->Find("Label")).position.x = isNeeded ? kRoom : 0;
}

void ResultSceneController::OnSongUnlocked(Message& message) {
  if (AdHelper::Instance()->isWatchAdSOTD) return;
  const ResultSuggestSong::Song song = songs->GetSongById(message.data.Or(0));
  if (song || songs->firstSong) PlayNext(song ? song : songs->firstSong);
}

void ResultSceneController::PlayNext(const ResultSuggestSong::Song& song) {
  if (!Leave()) return;
  GlobalService& session = *GlobalService::Instance();
  songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(1, "");
  session.CurrentSongPlayType = "next_result";
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  analytics.LogSongClick(song, "normal");
  if (preferences().GetInt(PreferenceKey::kWasResultLeft) == 0) analytics.LogSongNextOnboarding(song);
  StartPlay({.song = song, .themes = song->ActionPhase, .from = "next_btn"});
}

void ResultSceneController::OnDisabled() {
  SSController::OnDisabled();
  preferences().SetInt(PreferenceKey::kWasResultLeft, 1);
}

// ---- Home

void ResultSceneController::AddToPlaylist() {
  const auto& song = GlobalService::Instance()->CurrentSongPlay();
  if (!song || isLeaving_) return;
  Playlist::UI::AddToPlaylistViewController::Create(song->qrdID, song->songName);
  Playlist::PlaylistEventTracking::LogAddSongPlaylistClick(Playlist::PlaylistEventTracking::Location::result,
                                                           song->songName);
}

void ResultSceneController::Menu() {
  if (!Leave()) return;
  // Tables of another mode may be on their way. Now is a calm moment to read them.
  if (LazyConfigLoader::IsInstanceValid() && LazyConfigLoader::Instance()->IsUsingLazyConfigLoader)
    LazyConfigLoader::Instance()->SetIsStartLazyLoading(true);
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
}

void ResultSceneController::OnKeyBack() {
  if (!::Cantrels::SceneManager::Instance()->IsWaiting()) Menu();
}

}  // namespace Orvane::Cantrels
