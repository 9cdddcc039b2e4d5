#pragma once

#include "base/bus/message_bus.h"
#include "engine/scene/scenes.h"
#include "home/menu/state_swich_anim_control.h"
#include "legacy/home/objec_scene_type.h"
#include "navigation/screen_stack/ss_controller.h"

// What the two older homes have in common: tabs side by side, and overlays that rise over them while the tab
// sinks. One overlay moves at a time, and what is asked for meanwhile is dropped.
class OlderHome : public SSController {
 public:
  std::vector<Ref<ObjecSceneType>> listSceneSwich;
  Ref<StateSwichAnimControl> stateSwichctrTmp;
  Ref<SceneObject> root;    // the overlays stand in it
  Ref<SceneObject> btnTop;  // a button that no overlay needs
  Ref<SceneObject> objTmp;  // the overlay that is open, or none
  MergeSceneType currentTab = MergeSceneType::NONE, beforeTab = MergeSceneType::SONGLIST;

  static Ref<OlderHome>& Instance();  // the one that woke last

  // To a tab, or up with an overlay.
  void Lead(MergeSceneType type, const Any& data = {});
  virtual void OpenTab(MergeSceneType type, const Any& data = {}) = 0;
  void BackToBeforeTab() { OpenTab(beforeTab); }
  MergeSceneType GetBackScene() const;  // the next one on the left
  ObjecSceneType* GetTabByType(MergeSceneType type) const;

  void OpenSettingTab() { Open(MergeSceneType::SETTING); }
  void OpenLeaderBoard() { Open(MergeSceneType::LEADERBOARD); }
  void OpenLlRanking(Message& song) { Open(MergeSceneType::LVRANKING, song.data); }
  void OpenChallenge() { Open(MergeSceneType::CHALLENGE); }
  void OpenOnlineMenu() { Open(MergeSceneType::ONLINE); }
  void Back();  // down with the overlay
  void OpenDailyQuest();
  bool IsBusy() const { return waitAnim || IsSliding(); }  // something moves

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnSet(const Any& data) override;
  void OnShow() override;
  void OnFocus(bool isFocus) override;
  void OnKeyBack() override;

 protected:
  virtual const char* PathOf(MergeSceneType overlay) const = 0;                 // its template
  virtual SceneObject& Make(const Template& overlay, MergeSceneType type) = 0;  // below the view
  // Of the present tab, or of an overlay.
  virtual void SlideTab(bool up) = 0;
  virtual void Slide(SceneObject& overlay, bool up) = 0;
  virtual bool IsSliding() const = 0;  // any of them
  virtual void PlaceTabs() = 0;        // at once, around the present one
  // The back key where no overlay is open.
  virtual void LeaveTab() = 0;
  void AskToQuit();

  void Open(MergeSceneType overlay, Any data = {}, bool atOnce = false);
  bool waitAnim = false;  // an overlay is on its way
  void ShowBars();        // the menu's, with this tab lit
  void PutInOrder();      // no overlay, and the tab in its place

 private:
  Routine Rise(MergeSceneType overlay, Any data, bool atOnce);
  Routine Sink();
  Routine Bring(MergeSceneType overlay, Any data);
  Routine ComeToRest();
  void TakePlace();
  void EndMove();
  Routine ShowMenu();
  void OnLeaderBoardClick(Message&) { OpenLeaderBoard(); }
  void OnSettingClose(Message&);
  void PrepareLesson();

  Ref<SceneObject> coming_;  // an overlay that is about to take the place of another
  RoutineHandle moving_, menu_;
};
