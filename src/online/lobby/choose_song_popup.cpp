/*
 * Lists the songs for a battle, narrows them by the search text and hands the chosen one to
 * whoever opened the popup. OnSet clears the former state and loads cacheListSong; a search copies
 * the matches from there into listSong. The rows are filled by index from listSong, so it has to
 * be changed before ShowSongs is called. A press on a row comes back to OnItemClicked, which
 * answers once and closes.
 */
#include "online/lobby/choose_song_popup.h"

#include "cards/samples.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/data/text.h"
#include "online/lobby/choose_table.h"

DESCRIBE(OnlineSelectSongPopup) {
  using Popup = OnlineSelectSongPopup;
  base<SVView>();
  field("songListView", &Popup::songListView).Required();
  field("inputSearchField", &Popup::inputSearchField).Required();
  field("nothing", &Popup::nothing).Required();
  method("OnSearchChanged", &Popup::OnSearchChanged);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}

void OnlineSelectSongPopup::OnSet(const Any& data) {
  isSelected = isSearching = false;
  popupData.reset();
  if (const auto* const given = data.As<PopupData>()) popupData = *given;
  inputSearchField->inputField->SetText("");
  InitSongList();
}

void OnlineSelectSongPopup::InitSongList() {
  const std::shared_ptr<ConfigSongData>& songs = BattleSongs();
  cacheListSong.clear();
  if (songs && IsUsingCustomMatch())
    cacheListSong = songs->GetSongListFilter(SongListTabType::SONGS, ConfigSongData::kEveryCategory);
  else if (songs) cacheListSong = songs->records;
  listSong = cacheListSong;
  ShowSongs();
}

void OnlineSelectSongPopup::ShowSongs() {
  nothing->SetActive(listSong.empty());
  songListView->Show(int(listSong.size()), [this](int index) { return OnGetSongItem(index); });
}

SceneObject* OnlineSelectSongPopup::OnGetSongItem(int index) {
  SceneObject& row = songListView->Take("OnlineSongItem");
  OnlineSongItem& item = *row.Get<OnlineSongItem>();
  item.OnItemSelect = [this](const SongRow& song, OnlineSongItem& from) { OnItemClicked(song, from); };
  // Index 0 becomes position 1. During a search this is the place among the matches, not in the
  // whole list.
  item.Init(listSong[size_t(index)], index + 1);
  return &row;
}

void OnlineSelectSongPopup::OnSearchChanged(const std::string& text) {
  const std::string wanted = ToLower(Trim(text));
  // Blank text matters only as the end of a search; otherwise the list is complete already and
  // needn't be shown again.
  if (wanted.empty() && !isSearching) return;
  isSearching = !wanted.empty();
  if (isSearching) {
    listSong.clear();
    for (const SongRow& song : cacheListSong) {
      if (BattleSongs()->ValidatorItemFilter(*song, wanted)) listSong.push_back(song);
    }
  } else {
    listSong = cacheListSong;
  }
  ShowSongs();
}

void OnlineSelectSongPopup::OnItemClicked(const SongRow& song, OnlineSongItem& item) {
  if (isSelected || !popupData) return;
  // An empty player list means that there is nobody to check the song against. A refusal leaves
  // isSelected alone, so another song can still be pressed.
  if (!popupData->listPlayer.empty() && !song->IsSongApplicableForCustomMatch(popupData->listPlayer))
    return item.ShowToastMessage();
  // Set before the callback runs, so that a press arriving until the next OnSet can't answer
  // twice.
  isSelected = true;
  popupData->OnSongSelected(song, item.Position());
  OnClose();
}

void OnlineSelectSongPopup::ShowSample() {
  cacheListSong = listSong = shop_samples::Songs();
  ShowSongs();
}
void OnlineSelectSongPopup::ShowSampleLong() {
  for (int i = 0; i < 3; ++i) listSong.insert(listSong.begin(), shop_samples::Songs().back());
  ShowSongs();
}
void OnlineSelectSongPopup::ShowSampleEmpty() {
  listSong.clear();
  ShowSongs();
}
