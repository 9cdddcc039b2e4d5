/*
 * Shows the song of the room and lets its host choose another. News from the room goes through
 * CheckCurrentSong, which finds the song and shows it; a choice from the popup is shown here first
 * and then sent with ChooseSong. songModel is what is on display, and posSong belongs to it as
 * long as the song stays the same.
 */
#include "online/lobby/choose_song_box.h"

#include "cards/samples.h"
#include "catalogue/songs/config_song_data.h"
#include "config/text/localization.h"
#include "navigation/scene_manager.h"
#include "online/lobby/choose_song_popup.h"
#include "online/lobby/choose_table.h"
#include "online/lobby/lobby_message.h"
#include "ui/text/fill_text.h"

using Mutiplayer::DataSongInfor;

DESCRIBE(SongItemChoose) {
  using Box = SongItemChoose;
  field("titleText", &Box::titleText).Required();
  field("authorText", &Box::authorText).Required();
  field("cover", &Box::cover).Required();
  field("preview", &Box::preview).Required();
  field("hint", &Box::hint).Required();
  method("OnBtnChooseSongClick", &Box::OnBtnChooseSongClick);
  method("ShowSample", &Box::ShowSample);
  method("ShowSampleLong", &Box::ShowSampleLong);
}

void SongItemChoose::OnEnabled() {
  ClientHandler::OnEnabled();
  ShowWhoChooses();
}
void SongItemChoose::OnDisabled() {
  ClientHandler::OnDisabled();
  // Only this song's preview is stopped; one that plays for another song is left alone.
  if (preview->IsHeard()) preview->OnBtnPreviewPause();
}

SongItemChoose::SongRow SongItemChoose::FindSong() const {
  if (!Room() || !Room()->songData) return nullptr;
  const DataSongInfor& song = *Room()->songData;
  // A song without a positive number but with a qrdId is built from the room's own data. The
  // others are looked up by number, which gives none while there is no list.
  if (song.songId <= 0 && !song.qrdId.empty()) return song.ToSong();
  return BattleSongs() ? BattleSongs()->GetSongDataItemById(song.songId) : nullptr;
}

void SongItemChoose::CheckCurrentSong() {
  const SongRow song = FindSong();
  // The ids are compared, not the pointers, as the same song may come as another object. If it is
  // the same, its place in the list is kept; otherwise that becomes unknown, -1.
  const bool isSame = song && songModel && song->GetCorrectSongId() == songModel->GetCorrectSongId();
  if (!isSame) posSong = -1;
  ShowWhoChooses();
  Show(song);
}

void SongItemChoose::Show(const SongRow& song) {
  // This must come before SetSong below, because the button still holds the former song and
  // IsHeard asks about that one.
  if (songModel != song && preview->IsHeard()) preview->OnBtnPreviewPause();
  songModel = song;
  titleText->SetPlainText(song ? song->songName : Localization::Get("1072"));
  authorText->SetPlainText(song ? ArtistLine(song->singerName) : "");
  authorText->object().SetActive(bool(song));
  if (song) cover->Show(song);
  else cover->SetAddress("");
  preview->SetSong(song);
}

void SongItemChoose::ShowWhoChooses() {
  hint->SetActive(IsOwner());
}

void SongItemChoose::OnBtnChooseSongClick() {
  IsOwner() ? OpenSelectOnlineSongPopup() : ShowBattleMessage(Localization::Get("506"));
}

void SongItemChoose::OpenSelectOnlineSongPopup() {
  // The preview is silenced before the list of songs opens over it.
  if (preview->IsHeard()) preview->OnBtnPreviewPause();
  OnlineSelectSongPopup::PopupData choice;
  choice.OnSongSelected = [self = Ref(this)](const SongRow& song, int position) {
    if (self) self->OnSongSelected(song, position);
  };
  if (Room()) choice.listPlayer = Room()->list_player_view;
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::OnlineSelectSongPopup, choice);
}

void SongItemChoose::OnSongSelected(const SongRow& song, int position) {
  // Shown before it is sent, so that when the room reports this song, CheckCurrentSong finds it
  // already here and keeps posSong.
  Show(song);
  posSong = position;
  ChooseSong(DataSongInfor(*song));
}

void SongItemChoose::ShowSample() {
  Show(shop_samples::Songs().front());
  hint->SetActive(true);
}
void SongItemChoose::ShowSampleLong() {
  Show(shop_samples::Songs().back());
  hint->SetActive(false);
}
