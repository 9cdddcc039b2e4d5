#pragma once

#include "catalogue/songs/config_song_data.h"
#include "engine/ui/recycling_list.h"

class ConfigSongPackItem;

// The song list of the older menu, by tabs. Each tab opens where it was left; the first visit begins with the songs
// of the player's level.
class SongListViewFillter : public Component {
 public:
  Ref<RecyclingList> itemScrollList;
  Ref<SceneObject> nothing;  // in place of an empty list

  void SetType(SongListTabType type);
  template <SongListTabType type>
  void ShowTab(bool isOn) {  // its button
    if (isOn) SetType(type);
  }
  SongListTabType GetSongListTabType() const { return _type; }
  bool SetDefaultTab();  // false: it is open already
  void UpdateSongsList();

  void OnFirstFrame() override;
  void OnDisabled() override { CachePosSongList(); }

 private:
  struct Entry {
    std::shared_ptr<ConfigSongDataItem> song;
    std::shared_ptr<ConfigSongPackItem> album;  // or this
  };
  void AddItemsCustom();
  void ReturnPosSongList();
  void CachePosSongList();
  SceneObject* MakeRow(int index);

  std::vector<Entry> dataItem;
  SongListTabType _type = SongListTabType::NONE;
};
