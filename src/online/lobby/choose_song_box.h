#pragma once

#include "cards/song_cover.h"
#include "engine/ui/controls.h"
#include "online/lobby/choose_preview.h"
#include "online/net/client_handler.h"
#include "ui/text/move_text_box.h"

// The song of a room. Its host presses it to choose another.
class SongItemChoose : public Mutiplayer::ClientHandler {
 public:
  Ref<MoveTextBox> titleText, authorText;
  Ref<SongCover> cover;
  Ref<SongPreviewButton> preview;
  Ref<SceneObject> hint;  // that it can be pressed

  void CheckCurrentSong();
  void OnBtnChooseSongClick();
  void OpenSelectOnlineSongPopup();
  int CheckPosSong() const { return songModel ? posSong : -1; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRoomInfoStatus(Mutiplayer::RoomServerData&) override { ShowWhoChooses(); }
  void OnRoomUpdateSongInfo(Mutiplayer::DataSongInfor&) override { CheckCurrentSong(); }

  void ShowSample();
  void ShowSampleLong();

 private:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;
  SongRow FindSong() const;
  void OnSongSelected(const SongRow& song, int position);
  void ShowWhoChooses();
  void Show(const SongRow& song);

  SongRow songModel;  // or none
  int posSong = -1;   // in the list it was chosen from, from 1
};
