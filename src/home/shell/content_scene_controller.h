#pragma once

#include <optional>
#include <vector>

#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "home/shell/layout_scene_type.h"

// The part of home that shows one tab at a time. A tab is built on its first visit; changing tabs slides the
// one out and the other in, by their order. A tab whose object is inactive isn't there for the player.
class ContentSceneController : public Component {
 public:
  Ref<SceneObject> Center, Top, Bot, Left, Right;  // markers
  std::vector<Ref<LayoutSceneType>> listScene;     // from the left
  Ref<SceneObject> waiting;                        // while a tab is built
  float BotOffset = 85;                            // the room of the bottom bar

  MergeSceneType CurrentSceneType() const { return _currentSceneType; }
  void SetCurrentSceneType(MergeSceneType tab);

  // Opens on that tab, or on HOME if it isn't there. Called on every opening of the screen.
  void InitSceneType(MergeSceneType sceneType, std::function<void()> OnFinishInit = {});
  bool IsInit() const { return isInit; }
  void SetStateHideBottom(bool isHide);
  // One that comes before the tabs are ready, or while home is away, waits; of several the last counts.
  void Navigate(const NavigateData& data);

  LayoutSceneType* Layout(MergeSceneType tab) const;  // none when it isn't there; ONLINE is BATTLE_MODE
  HomeTabView* View(MergeSceneType tab) const;        // what answers for it, once it is built

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnSetSceneType(Message& message);
  void OnShowBattleRankingTut(Message& message);
  Routine InitScenes();
  Routine Rise(Ref<LayoutSceneType> songs);
  bool ShowGroups();
  void TellVisibility();
  void TellOpened();
  void Switch(MergeSceneType from, MergeSceneType to);
  void Build(LayoutSceneType& layout, int fromOrder);
  void FinishOpening();
  Routine Go(NavigateData data);

  MergeSceneType _currentSceneType = MergeSceneType::NONE;
  std::function<void()> OnFinishInitScene;
  std::optional<NavigateData> navigateData;
  bool stopSwitch = false;  // no message changes the tab
  bool isInit = false, isBeginning_ = false;
};
