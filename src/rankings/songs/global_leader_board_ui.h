/*
 * Holds the panel for the board by crowns, with one tab for friends and one for everybody. Both
 * tab buttons and the private loaders work on the same tab_, listFriends_ and listGlobal_, and a
 * bus message ends in RefeshData without its content being read.
 */
#pragma once

#include "rankings/latest_question.h"
#include "rankings/songs/list_view_item_controll.h"
#include "ui/lists/scroll_view_tab_home.h"

// The board by crowns: the player's friends, and everybody.
class GlobalLeaderBoard_UI : public Component {
 public:
  Ref<ListViewItemControll> listView;
  Ref<GlobalLeaderBoardItem_UI> me;
  Ref<SceneObject> tabs;                           // while there are friends
  std::vector<Ref<Orvane::FilterTab>> tabButtons;  // friends, everybody
  Ref<SceneObject> btnShare, fanPage;

  void RefeshData();
  void ReloadFriendBoard();
  void TabFriend() { ChangeTab(0); }
  void TabGlobal() { ChangeTab(1); }
  void MoveScrollToMeAndShare();
  void GoToFanPage();
  static std::string ConvertNumToText(int number);  // "1M"

  void OnCreated() override;
  void OnEnabled() override;

  // LeaderboardPopup starts the samples by name through Broadcast, so a new name here needs the
  // same change in its strings.
  void ShowSample() { ShowSampleBoard(false); }
  void ShowSampleLong() { ShowSampleBoard(true); }
  void ShowSampleEmpty();

 private:
  void ChangeTab(int tab);
  void LoadFriendsBoard();
  void LoadGlobalBoard(bool again);
  void ShowGlobalBoard(const GlobalRankingData& board);
  void ShowRankMe(int place);
  void ShowSampleBoard(bool isLong);
  void OnNews(Message&) { RefeshData(); }

  int tab_ = 0;  // 0: friends, 1: everybody
  LatestQuestion question_;
  std::vector<OnePlayerRankingData> listFriends_;
  GlobalRankingData listGlobal_;
};
