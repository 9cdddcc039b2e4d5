#pragma once

#include "home/shell/bot_btn_item.h"
#include "home/shell/join_tournament.h"
#include "home/shell/layout_controller.h"
#include "navigation/screen_stack/ss_controller.h"
#include "playerdata/who_plays.h"
#include "presentation/loading/song_loading_screen_config.h"
#include "rankings/profile/user_profile_ugui.h"
#include "ui/panels.h"

// Home, where a player arrives each day and after every song.
class MergeSceneUI_3 : public SSController, public HomeShell {
 public:
  Ref<LayoutController> controlLayout;
  Ref<ContentSceneController> controlContentScene;
  Ref<UserProfileUGUI> _groupUserProfile;  // not seen on the tab that shows the same
  Ref<JoinTournament> joinTour;
  Ref<SceneObject> wayHome;                          // from a tab, for whom the bottom bar is still hidden
  Ref<CanvasGroupController> UICanvasGroup;          // all that is seen
  Ref<SceneObject> layoutBotItem;                    // the bottom bar's buttons stand in it
  std::vector<Ref<BotBtnItem>> _botBtnItems;         // those that have no place in the bar yet
  std::vector<Ref<LayoutSceneType>> _botSceneTypes;  // the same of the tabs

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void OnSet(const Any& data) override;
  void OnShow() override;
  void OnFocus(bool isFocus) override;
  void OnKeyBack() override;
  void Navigate(const NavigateData& data) override;
  void OnProfileClick();
  void OnHomeClick();
  bool HasOpenList() const;  // in the tab that is seen

 private:
  void OnKey(std::string_view name);
  void OrderTabs();
  void ShowBars();
  void ShowWayHome(MergeSceneType tab);
  Routine PlayMusic();
  void GiveHints();
  void OnUncovered(Message&) { GiveHints(); }
  void OnTabChanged(Message& message);
  void OnAnotherPlays(AnotherPlays news);
  void OnBannerClicked(Message& message);
  void OnHideUI(Message& message);
  void OnLeavingForSong(Message&) { Orvane::SongLoadingScreenConfig::RandomLoadingIcon(); }
  void OnShowUI(Message& message);

  RoutineHandle music_;
};
