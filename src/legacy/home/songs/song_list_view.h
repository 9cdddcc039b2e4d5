#pragma once

#include "base/bus/message_bus.h"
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
  Ref<SceneObject> posPoint;               // what they are to press now, and which step that is
  int currentStep = 0;                     // 1: the way to the songs, 2: the button that buys one
  std::function<void(Vec2 place, int step)> setPosPointTutorial;  // from the middle of the screen

  void OnEnabled() override;
  virtual void UpdateSongsList();  // another list, or other songs in it
  virtual void Initialize();       // before it first shows songs
  virtual void OnSongItemNeedInitialized(ItemInSongList& item, int entry);
  virtual void RefreshSongList();  // the same place, shown anew

  void OnSongItemClicked(PlayRequest request);
  void PlaySong(PlayRequest request);
  void OnTryToBuySong(SongCardUGUI& card);

  // A list that scrolls upwards counts its places down from 0.
  struct Range {
    int from = 0, to = 0;
  };
  static Range ScrollRange(int songs) { return {songs == 1 ? -1 : std::min(1 - songs, 0), 0}; }
  static int ConvertFromScrollIndexToDataIndex(int place, int songs);

 protected:
  virtual bool IsInChart() const { return false; }
  void ShowFrom(float y);
  // Puts the pointer on what is to be pressed.
  void PointAt(SceneObject& part, int step);

 private:
  void OnResetSongsList(Message&);

  bool isInitialized = false;
};

}  // namespace Orvane::Cantrels
