#pragma once

#include "cards/song_cover.h"
#include "engine/ui/controls.h"
#include "rankings/latest_question.h"
#include "rankings/songs/list_view_item_controll.h"
#include "ui/lists/scroll_view_tab_home.h"

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// The board of one song: everybody, and the player's friends. Their own row lies at its foot. Whatever comes
// late is shown only where its song and filter are still the ones that are shown.
class SongLevelRanking : public Component {
 public:
  Ref<SongCover> cover;
  Ref<MoveTextBox> songName, artist;
  Ref<ListViewItemControll> listView;
  Ref<LevelRankingSongItemView_UI> meRanking;
  Ref<SceneObject> tabs;                           // while there are friends
  std::vector<Ref<Orvane::FilterTab>> tabButtons;  // friends, everybody
  Ref<SceneObject> filter;                         // while multipliers are in use
  Ref<Toggle> currentMultiplier;
  Ref<SceneObject> btnShare;

  void OnSet(SongRow song);
  void ChangeTabLevelRanking(int tab);
  void TabFriend() { ChangeTabLevelRanking(0); }
  void TabGlobal() { ChangeTabLevelRanking(1); }
  void ToggleCurrentMultiplier(bool isOn);
  void LoadFriendFromData();
  void ShareScreenshot();

  void OnCreated() override;
  void OnEnabled() override;

  void ShowSample();
  void ShowSampleFriends();
  void ShowSampleLong();
  void ShowSampleEmpty();
  void ShowSampleFailed();

 private:
  void GetGlobalLevelRanking(bool again);
  void ProcessGlobalSongResult(const SongRankingGlobal& board);
  void ShowRankMe(bool isThere);
  void ShowFriends(std::vector<InfoPlayerInSong> friends);
  void ShowSampleBoard(int count, int place, bool isLong);
  void OnFinishSyncLevelRanking(Message&);

  SongRow currSongModel_;
  int tab_ = -1;  // 0: friends, 1: everybody
  LatestQuestion question_;
  SongRankingGlobal sGlobal_;
  std::vector<InfoPlayerInSong> listPlayerRankingModel_;
};
