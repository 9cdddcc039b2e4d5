#pragma once

#include "cards/song_card_ugui.h"
#include "legacy/home/songs/wrap_song_list.h"

namespace Orvane::Cantrels {

// A song list of the older menu, and what a tap on its songs leads to. By itself it shows one category, or
// the player's favourites.
class SongListView : public Component {
 public:
  int indexCategory = 0;  // 0: the favourites
  Ref<WrapSongList> itemScrollList;
  bool ShouldProcessSongItemClick = true;  // until a song was started
  bool tutorialmode = false;               // the player is led to buy a song

  void OnEnabled() override { UpdateSongsList(); }
  virtual void UpdateSongsList();  // another list, or other songs in it
  virtual void Initialize();       // before it first shows songs
  virtual void OnSongItemNeedInitialized(ItemInSongList& item, int entry);
  virtual void RefreshSongList();  // the same place, shown anew

  void OnSongItemClicked(PlayRequest request);
  void PlaySong(PlayRequest request);
  void OnTryToBuySong(SongCardUGUI& card);

 protected:
  virtual bool IsInChart() const { return false; }
  void ShowFrom(float y);

 private:
  bool isInitialized = false;
};

}  // namespace Orvane::Cantrels
