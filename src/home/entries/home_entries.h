#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"
#include "engine/ui/controls.h"
#include "game.h"
#include "navigation/project_constants.h"

// Small pieces of the older home and menu screens.

// Play buttons that take turns, each under a bar that runs empty.
class SliderHomeButton : public Component {
 public:
  std::vector<Ref<Image>> objActive;
  std::vector<Ref<SceneObject>> objSwich;  // marks which one it is
  std::vector<Ref<Slider>> objslider;
  Ref<SceneObject> groupSwich;
  int currentIndexObj = 0;
  float timeWaiting = 8;  // seconds

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Rotate();
  void Show(int index);
  void FadeTo(int index);
  RoutineHandle rotation_;
};

// How many messages wait for the player.
class InboxController : public Component {
 public:
  Ref<SceneObject> notification;
  Ref<Label> lblCountNotifi;
  void OnClickInbox() {}
  void OnEnabled() override;
};

namespace Orvane::Cantrels {

// A tab of an older menu, which calls attention to itself as long as it is the chosen one.
class SceneNavigationButton : public Component {
 public:
  Scenes navigateTo = Scenes::Empty;
  Ref<Animator> effectClickMenu;
  Ref<Toggle> toggleMenu;
  double timeStart = 0;
  float timeShowEffect = 10;  // seconds
  void OnClick();
  void OnFrame() override;
};

}  // namespace Orvane::Cantrels

class BtnController : public Component {
 public:
  void GotoSetting();
};

class CrownBtn : public Component {
 public:
  void OpenLeaderBoard() {}
};
