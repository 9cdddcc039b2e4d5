#pragma once

#include "engine/draw/animator.h"
#include "home/menu/menu_btn_controll.h"
#include "ui/fitting/safe_area.h"

// The bottom bar as it looks on a screen with a notch: a background for each tab, the chosen one's the
// brightest.
class MenuButtonBarX : public Component {
 public:
  bool AlwaysActive = false;  // without a notch, too
  Ref<MenuBtnControll> SongList, Social, Online;
  Ref<Animator> SongListAnimator, AnimSocialAnimator, AnimOnlineAnimator;  // with a bool "IsActive"
  std::vector<Ref<SceneObject>> SongListGos, SocialGos, OnlineGos;         // the plain look, and this one
  Ref<Image> ActiveBarGo;
  bool IsNotchScreen = false;
  Ref<Image> SongListBackground, SocialBackground, OnlineBackground;
  NotchScreenOrientaton GameOrientation = NotchScreenOrientaton::Portrait;
  Ref<MenuBtnControll> btnSearchConl, btnOnlineConl, btnSonglistConl;  // of the plain bar

  void SetTab(MergeSceneType type);
  void OnSongListClick() { Choose(0, 0); }
  void OnSocialClick() { Choose(1, 1); }
  void OnOnlineClick() { Choose(2, 2); }
  void OnSearchClick() { Choose(-1, 2); }
  void OnFirstFrame() override;

 private:
  void Choose(int animated, int bright);
};

// Changes the group at the top for such a screen.
class MenuTopBarX : public Component {
 public:
  std::vector<Ref<SceneObject>> GroupLevelGos;  // the plain one, that for a notch, and one that isn't used
  bool IsNotchScreen = false;
  NotchScreenOrientaton GameOrientation = NotchScreenOrientaton::Portrait;
  void OnFirstFrame() override;
};

// Keeps the camera of the touch effects in its place while other screens come.
class MenuTouchEffect : public Component {
 public:
  Ref<Camera> touchCamera;
  void OnEnabled() override { StartRoutine(Hold()); }

 private:
  Routine Hold();
};

// Hands drags on.
class DragHomeEffect : public Component {
 public:
  std::function<void(Vec2)> onDrag;
  std::function<void()> onDragEnd;
  void OnDrag(Vec2 delta) {
    if (onDrag) onDrag(delta);
  }
  void OnDragEnd() {
    if (onDragEnd) onDragEnd();
  }
};
