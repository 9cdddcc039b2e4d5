#pragma once

#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_special_song.h"

// A song of the special list, on the usual card.
class SongItemReward : public ItemInSongList {
 public:
  Ref<Orvane::Cantrels::SongCardUGUI> card;

  void SetModel(std::shared_ptr<ConfigSpecialSongItem> row);
  const std::shared_ptr<ConfigSpecialSongItem>& Model() const { return specialSongModel; }
  void SetIndex(int index);
  void Refresh();
  void ShowSample();

 private:
  std::shared_ptr<ConfigSpecialSongItem> specialSongModel;
};
