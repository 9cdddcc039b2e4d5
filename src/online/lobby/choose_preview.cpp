/*
 * Keeps a song's preview button in step with the shared preview player. Presses, preview news and
 * a change of song all end in Follow, which asks the player for its present state instead of
 * remembering one here.
 */
#include "online/lobby/choose_preview.h"

#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "online/lobby/choose_table.h"

DESCRIBE(SongPreviewButton) {
  field("PreviewCtrl", &SongPreviewButton::PreviewCtrl).Required();
  method("OnBtnPreviewPlay", &SongPreviewButton::OnBtnPreviewPlay);
  method("OnBtnPreviewPause", &SongPreviewButton::OnBtnPreviewPause);
}

void SongPreviewButton::OnEnabled() {
  using enum MessageBusType;
  // The four kinds of news are treated alike, as Follow doesn't look at the message.
  for (const MessageBusType news : {OnPlayPreview, OnStopPreview, OnProgressPreview, FailToLoadPreview})
    MessageBus::Hear(news, this, &SongPreviewButton::OnPreview);
  Follow();
}

void SongPreviewButton::SetSong(std::shared_ptr<ConfigSongDataItem> song) {
  song_ = std::move(song);
  Follow();
}

bool SongPreviewButton::IsHeard() const {
  return song_ && PlaySongPreviewManager::Instance()->IsSongPlaying(song_->id, song_->qrdID);
}
bool SongPreviewButton::IsAnyHeard() {
  const auto previews = PlaySongPreviewManager::Instance();
  return previews->idSongPlay() > 0 || !previews->IsSongPlaying(0, "");
}

void SongPreviewButton::Follow() {
  PreviewCtrl->object().SetActive(song_ && IsUsingCustomMatch());
  // IsHeard comes first because Coming isn't asked about a particular song: a button whose own
  // song isn't playing stays "Silent" while another one loads.
  PreviewCtrl->SetState(!IsHeard() ? "Silent" : PlaySongPreviewManager::Coming() ? "Coming" : "Heard");
  // Raised on each pass, even if the state is the same as before.
  changed();
}

void SongPreviewButton::OnBtnPreviewPlay() {
  PlaySongPreviewManager::Instance()->PlayPreview(song_);
  Follow();
}
void SongPreviewButton::OnBtnPreviewPause() {
  PlaySongPreviewManager::Instance()->StopPreview();
  Follow();
}
