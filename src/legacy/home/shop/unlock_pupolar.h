#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "game.h"
#include "ui/text/text_orv.h"

// Opens a popular album with event tickets, for the sake of one of its songs.
class UnlockPupolar : public Component {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;

  Ref<SceneObject> groupLock, groupUnLock;
  Ref<TextOrv> txtSongName, txtValueTiket;

  void OpenState(bool unlock, const Song& song);
  void OnUnLock();
  void playClick();
  void OnEnabled() override;

 private:
  Song model;
  bool clickUnlocked = false;
  bool ShouldProcessSongItemClick = true;  // it plays once
};
