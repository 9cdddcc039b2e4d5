// What the buttons of the result screen do.

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "cards/what_opens.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data_item.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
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
  // The exchange sets the flag and tells its old value in one step, so the first caller gets true
  // and a second press gets false. ShowRun clears it, and so does a screen that failed to open.
  if (std::exchange(isLeaving_, true)) return false;
  if (SV_Root::IsInstanceValid()) SV_Root::Instance()->CloseAllView(quillet::sv2::TypeView::OVERLAY);
  return true;
}

// Something else leads away, such as a song's card.
void ResultSceneController::OnChangeScene(Message& message) {
  // A message without a scene counts as ResultUI, so it doesn't block the buttons.
  if (object().IsActiveInHierarchy() && message.data.Or(Scenes::ResultUI) != Scenes::ResultUI)
    isLeaving_ = true;
}

// ---- On to a song

void ResultSceneController::OnReplayClick() {
  if (!isLeaving_) ending->OnReplay();
}

void ResultSceneController::NextSong() {
  if (!isLeaving_) ending->OnNext();
}

void ResultSceneController::Play(const PlayRequest& request) {
  // This comes before Leave, so after a look at what opens the song the buttons still work.
  if (!MayPlay(request)) return ShowWhatOpens(*request.song);
  // A card may have begun the song.
  if (::Cantrels::SceneManager::Instance()->IsWaiting() || !Leave()) return;
  // A replay keeps the place the song was first chosen from; another song gets a new one.
  if (!request.isReplay) songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(1, "");
  GlobalService::Instance()->CurrentSongPlayType = request.isReplay ? "replay" : "next_result";
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  analytics.LogSongClick(request.song, "normal");
  if (request.isReplay) {
    OnReplayingSong()();
    analytics.LogSongReplayResult(true, request.song->GetIndexSong(), request.song);
    analytics.LogSongReplay3StarsResult(request.song);
    AudioEffectManager::Instance()->PlayGoToGame();
  } else if (preferences().GetInt(PreferenceKey::kWasResultLeft) == 0) {
    // Logged only until a result screen has been disabled once, which is when OnDisabled sets the
    // key.
    analytics.LogSongNextOnboarding(request.song);
  }
  StartPlay(request);
}

void ResultSceneController::OnDisabled() {
  SSController::OnDisabled();
  preferences().SetInt(PreferenceKey::kWasResultLeft, 1);
}

// ---- Home

void ResultSceneController::AddToPlaylist() {
  const auto& song = GlobalService::Instance()->CurrentSongPlay();
  // The flag is only read here, since adding to a playlist doesn't lead away and the other buttons
  // must go on working.
  if (!song || isLeaving_) return;
  Playlist::UI::AddToPlaylistViewController::Create(song->qrdID, song->songName);
  Playlist::PlaylistEventTracking::LogAddSongPlaylistClick(Playlist::PlaylistEventTracking::Location::result,
                                                           song->songName);
}

void ResultSceneController::Menu() {
  // Leave comes first, so a second press can neither end the playlist mode again nor open home
  // twice.
  if (!Leave()) return;
  auto& lists = *Playlist::PlaylistManager::Instance();
  if (lists.IsPlayingPlaylistMode()) lists.SetIsPlayingPlaylistMode(false, "");
  LazyConfigLoader::TellCalmMoment();
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
}

void ResultSceneController::OnKeyBack() {
  // While the scene manager waits, the back key is swallowed.
  if (!::Cantrels::SceneManager::Instance()->IsWaiting()) Menu();
}

}  // namespace Orvane::Cantrels
