#pragma once

#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "online/lobby/choose_song_item.h"
#include "online/net/battle_records.h"
#include "ui/text/search_field.h"

// All songs that a battle can be played with. Whoever opens it gets the one that is chosen.
class OnlineSelectSongPopup : public SVView {
 public:
  using SongRow = OnlineSongItem::SongRow;
  struct PopupData {
    std::function<void(const SongRow& song, int position)> OnSongSelected;  // the position from 1
    std::vector<std::shared_ptr<Mutiplayer::ServerPlayerView>> listPlayer;  // who must be able to play it
  };

  Ref<RecyclingList> songListView;
  Ref<SearchField> inputSearchField;
  Ref<SceneObject> nothing;

  void OnSet(const Any& data) override;
  void OnSearchChanged(const std::string& text);

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();

 private:
  void InitSongList();
  void ShowSongs();
  void OnItemClicked(const SongRow& song, OnlineSongItem& item);
  SceneObject* OnGetSongItem(int index);

  std::vector<SongRow> listSong, cacheListSong;  // those shown, and all
  std::optional<PopupData> popupData;
  bool isSelected = false, isSearching = false;
};
