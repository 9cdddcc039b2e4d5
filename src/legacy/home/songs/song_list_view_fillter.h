#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "legacy/home/songs/song_list_view.h"
#include "legacy/home/songs/tab_songlist_controll.h"

class ConfigSongPackItem;
class SongPackUGUI;

// The song list of the older menu, by tabs. Each tab opens where it was left; the first visit begins with the
// songs of the player's level.
class SongListViewFillter : public Orvane::Cantrels::SongListView {
 public:
  Ref<TabSonglistControll> tabControll;
  Ref<SceneObject> nothing;  // in place of an empty list
  Ref<TextOrv> nothingText;

  void SetType(SongListTabType type);
  void SetCategory(int category);  // an instrument, or every one
  SongListTabType GetSongListTabType() const { return _type; }
  bool SetDefaultTab();  // false: it is open already
  void UpdateSongsList() override;
  void RefreshSongList() override;
  void OnSongItemNeedInitialized(ItemInSongList& item, int entry) override;

  void ShowSampleChart();
  void ShowSampleOwnSongs();
  void ShowSampleRows();  // of every kind

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool IsInChart() const override { return _type == SongListTabType::CHART; }
  void ResetSonglistLogin(Message&);
  void CheckRefeshSonglist();
  void OnNews(Message&) { RefreshSongList(); }
  void AddItemsCustom();
  void AddOwnSongs();
  void AddSongs();
  void AddAlbums();
  void OnSongPackExpend(bool isOpen, std::shared_ptr<ConfigSongPackItem> album);
  void CompleteTweenMoveItem();
  void ReturnPosSongList();
  float PlaceOfLevel() const;
  void CheckLesson();
  void TutorialStep1();
  Routine TutorialStep2();
  int GetIndexPremiumSong() const;
  void CachePosSongList();

  SongListTabType _type = SongListTabType::NONE;
  int _category = ConfigSongData::kEveryCategory;
  bool waitForResetList = false;  // somebody else has signed in
};
