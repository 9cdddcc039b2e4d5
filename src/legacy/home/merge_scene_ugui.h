#pragma once

#include "home/menu/anim_controller_ugui.h"
#include "legacy/home/older_home.h"

// The home before today's: songs, friends, battles and the search, side by side.
class MergeSceneUGUI : public OlderHome {
 public:
  Ref<AnimControllerUGUI> animControllerUGUI;
  Ref<SceneObject> overlay;  // the frame in which an overlay stands

  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnSet(const Any& data) override;
  void OpenTab(MergeSceneType type, const Any& data = {}) override;
  void OpenOnlineMenuForce();  // it doesn't wait until the tab is gone

  void ShowSampleFriends() { handcodeForceDisplay(MergeSceneType::SOCIAL); }
  void ShowSampleSettings();
  void ShowSampleChallenges();

 protected:
  const char* PathOf(MergeSceneType overlay) const override;
  SceneObject& Make(const Template& content, MergeSceneType type) override;
  void SlideTab(bool up) override;
  void Slide(SceneObject& overlay, bool up) override;
  bool IsSliding() const override;
  void PlaceTabs() override;
  void LeaveTab() override;

 private:
  void handcodeForceDisplay(MergeSceneType tab);
  AnimHorizontal* PanelOf(MergeSceneType tab) const;
  void OnJumpToAlbum(Message&);
};
