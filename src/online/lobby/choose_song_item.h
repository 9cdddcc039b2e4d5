#pragma once

#include "cards/card_looked_at.h"
#include "cards/song_cover.h"
#include "engine/ui/canvas.h"
#include "online/lobby/choose_preview.h"
#include "ui/text/move_text_box.h"

// A song in the list from which a room's host chooses.
class OnlineSongItem : public Component {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  Ref<MoveTextBox> titleText, authorText;
  Ref<TextOrv> diffTxt;
  Ref<Image> tagGround;
  Ref<SongCover> cover;
  Ref<SongPreviewButton> preview;
  Ref<VisualState> btnSelect;  // the first thing to press, or one of many
  Ref<CanvasGroup> tossMsg;    // that the song doesn't fit somebody
  std::function<void(const SongRow&, OnlineSongItem&)> OnItemSelect;

  void Init(const SongRow& song, int position);
  int Position() const { return pos; }
  void OnSelectBtnClicked();
  void ShowToastMessage();

  void OnCreated() override;
  void OnFixedFrame() override;

 private:
  void Refresh();
  void ProcessTag();
  void ShowWhetherLit();

  SongRow songModel;
  int pos = 0;  // in the list shown, from 1
  CardLookedAt lookedAt_;
};
