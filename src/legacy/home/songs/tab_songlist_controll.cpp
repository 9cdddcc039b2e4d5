/*
 * Passes clicks on the buttons above the song list on to it, and marks the button of the open tab.
 */
#include "legacy/home/songs/tab_songlist_controll.h"

#include "engine/data/describe.h"
#include "legacy/home/songs/song_list_view_fillter.h"

DESCRIBE(SongListTabItem) {
  field("songListFillter", &SongListTabItem::songListFillter).Required();
  field("songListType", &SongListTabItem::songListType);
  field("songListCategory", &SongListTabItem::songListCategory);
  method("OnClick", &SongListTabItem::OnClick);
}
DESCRIBE(TabSonglistControll) {}

void SongListTabItem::OnClick(bool isOn) {
  if (!isOn) return;
  // A button without a tab chooses a category instead.
  songListType == SongListTabType::NONE ? songListFillter->SetCategory(songListCategory)
                                        : songListFillter->SetType(songListType);
}

void TabSonglistControll::SetActiveItem(SongListTabType type) {
  for (SongListTabItem* const item : object().GetAllInChildren<SongListTabItem>())
    item->object().Get<Toggle>()->SetSilently(item->songListType == type);
}
