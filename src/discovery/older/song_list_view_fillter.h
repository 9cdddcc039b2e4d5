#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "discovery/older/chart_label.h"
#include "engine/ui/recycling_list.h"

class ConfigSongPackItem;
struct LocalSongItem;

// The song list of the older menu, by tabs. Each tab opens where it was left; the first visit begins with the songs
// of the player's level.
class SongListViewFillter : public Component {
 public:
  Ref<RecyclingList> itemScrollList;
  Ref<SceneObject> nothing;  // in place of an empty list
  Ref<TextOrv> nothingText;

  void SetType(SongListTabType type);
  template <SongListTabType type>
  void ShowTab(bool isOn) {  // its button
    if (isOn) SetType(type);
  }
  // An instrument, or every one.
  void SetCategory(int category);
  template <int category>
  void ShowCategory(bool isOn) {
    if (isOn) SetCategory(category);
  }
  SongListTabType GetSongListTabType() const { return _type; }
  bool SetDefaultTab();  // false: it is open already
  void UpdateSongsList() { ShowSongs(false); }
  // The lesson in buying, when it is due: who points gets the place of the button that buys the cheapest song.
  std::function<void(Vec3 place)> setPosPointTutorial = [](Vec3) {};

  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Entry {
    ItemSongType kind = ItemSongType::SONG;  // of a row without data
    std::shared_ptr<ConfigSongDataItem> song;  // or one of these
    std::shared_ptr<ConfigSongPackItem> album;
    std::shared_ptr<LocalSongItem> ownSong;
    std::optional<lblChartData> label;
    int levelReward = 0;
  };
  void OnSignedIn(Message& message);
  void OnNews(Message&) { Refresh(); }
  void Refresh() { ShowSongs(true); }
  void ShowSongs(bool keepsPlace);
  void AddItemsCustom();
  void AddOwnSongs();
  void AddSongs();
  void AddAlbums();
  void ReturnPosSongList();
  Routine TutorialStep2();
  int GetIndexPremiumSong() const;
  void CachePosSongList();
  SceneObject* MakeRow(int index);

  std::vector<Entry> dataItem;
  SongListTabType _type = SongListTabType::NONE;
  int _category = ConfigSongData::kEveryCategory;
};
