#pragma once

#include "actions/home_shell.h"
#include "engine/ui/layout.h"
#include "rankings/seasons/season_board.h"

// The battles' part of home's tab: the ways into a match, and the season. Where players aren't in the
// experiment with the newer layout, the season's board is in the tab itself.
class ModeMenuController : public Component, public HomeTabView {
 public:
  Ref<SceneObject> oldUI, newUI;
  Ref<SceneObject> door;  // the picture above the ways, where there is room
  // With song shards a match brings some, for each place.
  Ref<SceneObject> textShard, quickBattleDesc, SongShardTag, MusicNoteGuideline;
  std::vector<Ref<TextOrv>> textPrizes;
  Ref<UiRect> rankBtnRect, newLeaderboardBtn;  // what the tutorial points at

  void QuickMatch();
  void CustomMatch();
  void OnLeaderboardClicked();
  void ShowInfo();
  void OnClickMusicNoteGuideline(bool isOn);
  void CheckShowMusicNoteGuideline();  // as the tab opens, while pointers may show
  void CheckShowOnboarding() {}

  void Navigate(const NavigateData& data) override;
  void OnTabOpened() override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

  void ShowTutorial();
  void ShowSample();
  void ShowSampleLong();

 private:
  void OnPlayerDataSyncFinished(Message&) { CheckShards(); }
  void ShowLayout();
  void CheckShards();
  void CheckTutorial();
  Routine OpenTutorial();
  SeasonBoard* Season() const;

  bool abtestNewUI = false, enableRanking = false;
  bool firstCreated = false;  // the tab was open before
  bool lockClick = false;     // the tutorial is about to open
  bool areTabsLocked_ = false;
};
