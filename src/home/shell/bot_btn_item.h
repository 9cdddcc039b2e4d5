#pragma once

#include "base/bus/message_bus.h"
#include "config/holder/home_tab.h"
#include "engine/ui/controls.h"
#include "ui/effects/scale_anim_bar.h"
#include "ui/visual_state/visual_state.h"

// One button of the bottom bar.
class BotBtnItem : public Component {
 public:
  MergeSceneType mySceneType = MergeSceneType::NONE;
  Ref<Button> myButton;
  Ref<ScaleAnimBar> ActiveBar;  // the light that runs to the chosen one
  Ref<SceneObject> NotiObj;     // a dot for news
  Ref<VisualState> btnState;    // 0 at rest, 1 chosen

  void SetActive(bool isActive);
  void OnClickBtn();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnSetVisibility(Message& message);
  void OnChangeSceneType(Message& message);
  void OnLockSongShard(Message& message);
  void OnShowNotification(Message& message);
  void TellOfClick() const;
};

// The search button, which only the discovery tab has.
class DiscoveryBotBtnItem : public Component {
 public:
  Ref<Button> SearchBtn;
  void OnSearchClick() { MessageBus::Announce(Message(MessageBusType::OnDiscoverySearch)); }
  void OnEnabled() override;

 private:
  void OnChangeSceneType(Message& message);
};

// Buttons that lead to the discovery tab.
class MenuSearchItem : public Component {
 public:
  void OnSearchClick();
};
class MoreSongUGUI : public Component {
 public:
  void OnClickMoreSong();
};
