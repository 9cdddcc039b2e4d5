/*
 * Counts down to the next song of a playlist that plays nonstop, then starts it. ShowNextSong
 * picks the song and starts the count, OnFrame runs it down and calls the stored callback, and
 * PressCancel_PlayListMode ends the mode, from the button or when no song is left. The mode lives
 * in PlaylistManager and is asked for again after the count, as it can end meanwhile.
 */
#include "discovery/playlists/playlist_result_component.h"

#include "catalogue/songs/config_song_data_item.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/time/clock.h"
#include "navigation/scene_manager.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

DESCRIBE(Orvane::Playlist::PlaylistResultComponent) {
  using Next = Orvane::Playlist::PlaylistResultComponent;
  field("txtCountdown", &Next::txtCountdown).Required();
  field("txtPlaylistName", &Next::txtPlaylistName);
  field("buttonCancel", &Next::buttonCancel).Required();
  field("card", &Next::card).Required();
  field("others", &Next::others);
  method("PressCancel_PlayListMode", &Next::PressCancel_PlayListMode);
  method("ShowSample", &Next::ShowSample);
  method("ShowSampleLong", &Next::ShowSampleLong);
}

namespace Orvane::Playlist {

void PlaylistResultComponent::Show(bool isShown) {
  object().SetActive(isShown);
  for (const Ref<SceneObject>& other : others) other->SetActive(!isShown);
}

void PlaylistResultComponent::ShowNextSong() {
  PlaylistManager& lists = *PlaylistManager::Instance();
  if (!lists.IsPlayingPlaylistMode()) return;
  const SongRow next = lists.GetNextSongInSelectedPlaylist();
  if (!next) {
    // Low on the screen, where the next songs come: above, the counts go up.
    UI::ToastMessage::ShowText(FillText("PlaylistOver", {lists.CurrentPlaylistName()}), 1);
    return PressCancel_PlayListMode();
  }
  Show(true);
  card->SetModel(next);
  card->from = "nextsong_playlist";
  card->SetActiveSongCardControls(false, false);
  // If the song cannot be played by then, ShowNextSong runs again, and the song it finds gets a
  // full count of 5.
  StartCountDownNextSong([this] {
    if (!PlaylistManager::Instance()->IsPlayingPlaylistMode()) return;
    // Meanwhile the network may have gone.
    PlaylistManager::CanPlay(card->Model()) ? card->OnSongPlay() : ShowNextSong();
  });
}

void PlaylistResultComponent::StartCountDownNextSong(std::function<void()> completed) {
  completedCallbacks = std::move(completed);
  timeCount = duration;
  startCounting = true;
  buttonCancel->interactable = true;
  if (txtPlaylistName) txtPlaylistName->SetPlainText(PlaylistManager::Instance()->CurrentPlaylistName());
  ShowTime();
}

void PlaylistResultComponent::ShowTime() {
  // Rounded up, so 4.2 reads 5 and 0.3 reads 1; the count never shows 0.
  txtCountdown->SetText(FillText("1443", {std::to_string(int(std::ceil(timeCount)))}));
}

void PlaylistResultComponent::OnFrame() {
  // While one of these holds the count stands still and goes on later from the same time.
  if (!startCounting || !mayCount() || !UI::StackViewController::Instance()->IsEmpty() ||
      ::Cantrels::SceneManager::Instance()->IsWaiting())
    return;
  timeCount -= Time().DeltaTime();
  // No cancelling in the last second: at 1.0 the button still works, at 0.9 it does not.
  // StartCountDownNextSong turns it on again.
  if (timeCount < 1) buttonCancel->interactable = false;
  if (timeCount > 0) return ShowTime();
  // Has to come before the callback, which may start a new count through ShowNextSong.
  startCounting = false;
  completedCallbacks();
}

void PlaylistResultComponent::PressCancel_PlayListMode() {
  PlaylistManager& lists = *PlaylistManager::Instance();
  if (!lists.IsPlayingPlaylistMode()) return;
  PlaylistEventTracking::LogNonstopCancel();
  lists.SetIsPlayingPlaylistMode(false, lists.AutoplayPlaylistID);
  lists.ResetPlayListChecking();
  startCounting = false;
  Show(false);
}

void PlaylistResultComponent::ShowSample() {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "Ode to Joy";
  song->singerName = "Ludwig van Beethoven";
  song->coverUrl = "jar:covers/ode-to-joy.png";
  Show(true);
  card->SetModel(song);
  card->SetActiveSongCardControls(false, false);
  // OnFrame calls the callback without a test, and an empty std::function would throw.
  StartCountDownNextSong([] {});
}

void PlaylistResultComponent::ShowSampleLong() {
  ShowSample();
  // Has to follow ShowSample, because starting the count writes the current playlist's name there.
  txtPlaylistName->SetPlainText("Wolkenbruch über Mozarts Flügeln");
}

}  // namespace Orvane::Playlist
