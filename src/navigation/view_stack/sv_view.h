#pragma once

#include <string>

#include "engine/draw/animator.h"
#include "game.h"
#include "navigation/view_stack/sv_tween.h"

namespace quillet::sv2 {

class SVManager;

// The layers of the view stack. Each shows one view at a time.
enum class TypeView : int32_t { SCREEN = 0, POPUP = 1, LOADINGSCREEN = 2, SYSTEMPOPUP = 3, OVERLAY = 4 };

enum class SVState : int32_t {
  Idle = 0,  // has never been shown
  Init = 1,
  BeforeShow = 2,
  Showing = 3,
  AfterShow = 4,
  Ready = 5,
  Pause = 6,
  BeforeHide = 7,
  Hiding = 8,
  AfterHide = 9,
  Hidden = 10,
};

// Where a view comes from and goes to.
enum class SVPosition : int32_t {
  Left = 0,
  Right = 1,
  Top = 2,
  Bottom = 3,
  ZoomIn = 4,
  ZoomOut = 5,
  FadeIn = 6,
  FadeOut = 7,
};

// Beside a view: lets it come and go in a way of its own.
class SVAnimation : public Component {
 public:
  float time = 0.2f;  // seconds of game time
  SVPosition show = SVPosition::ZoomIn, hide = SVPosition::ZoomOut;
  TweenType showEase = TweenType::EaseOut, hideEase = TweenType::EaseIn;
};

// The base of every popup, screen and overlay that is a template. The view stack makes it on its first
// opening and keeps it for the next.
//
// Opening:  OnSet, OnEnableFS (of a new view in its first frame), OnBeforeShow (not of a new view),
// OnAfterShow. Leaving:  OnBeforeHide, OnAfterHide. Under another popup it leaves too, and comes back without
// OnSet.
class SVView : public Component {
 public:
  static constexpr float TWEEN_DURATION = 0.2f;  // without an SVAnimation

  TweenType showEase = TweenType::EaseOut, HideEase = TweenType::EaseIn;
  bool removeOnClose = false;  // is destroyed once it is hidden, and made anew for the next opening
  bool skipTween = false;      // is there and gone at once
  bool ignoreFade = false;     // nothing gets dark behind it
  int transitionIndex = 0;     // a view with a lower one than the present one comes from the other side
  // Clips that show and hide it, in place of a tween.
  bool useAinmation = false;
  Ref<Clip> onShow, onHide;
  Ref<Animator> animationController;

  Ref<SVManager> svManager;  // its layer
  Any data;                  // of the present opening
  TypeView typeView = TypeView::POPUP;
  SVState ViewState = SVState::Idle;
  bool IsStarted = false;

  virtual bool InstantNewWhenGet() const { return false; }  // is made anew for each opening
  virtual void OnKeyBack() { OnClose(); }
  virtual void OnSet(const Any& /*data*/) {}  // what the opener hands over
  virtual void OnEnableFS() {}                // each time it is active, from its first frame on
  virtual void OnHide() {}                    // as it is destroyed
  virtual void Init() {}                      // each time it is about to be shown
  // Closes it, and brings back the view that it covers; nothing happens when it is closed already.
  virtual void OnClose();
  virtual Routine OnBeforeShow();  // holds it up; an override awaits this one first
  virtual void OnAfterShow();
  virtual void OnBeforeHide();
  virtual void OnAfterHide() {}

  // How it comes and goes, and the same at once.
  virtual Routine Show(SVPosition from);
  virtual Routine Hide(SVPosition to);
  virtual Routine PlayShow() { return Play(onShow); }
  virtual Routine PlayHide() { return Play(onHide); }
  virtual void ForceShow();
  virtual void ForceHide();  // out of sight, but awake

  const std::string& Name() const { return object().name(); }
  SVAnimation* svAnimation() const { return object().Get<SVAnimation>(); }
  bool IsShown() const;  // or on its way in
  bool IsLeaving() const { return ViewState == SVState::BeforeHide || ViewState == SVState::Hiding; }
  // Stands still on its way, until the view is asked for again.
  void PauseTransition();
  void StopCurrentTransition() { StopRoutine(transitionCorotine_); }

  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnDestroyed() override { OnHide(); }

 private:
  friend class SVManager;
  void InternalInit();
  void SaveRect();  // while it stands at rest
  void Rest();
  bool IsOnItsWay() const;
  Routine Play(Ref<Clip> clip);

  struct SVRect {
    Vec2 anchorMin{0, 0}, anchorMax{1, 1};
  };
  SVRect SavedRect_;                    // where it rests
  SVState CacheState_ = SVState::Idle;  // before it began to come or go
  uint64_t opening_ = 0;                // whose data it has
  RoutineHandle transitionCorotine_;
};

}  // namespace quillet::sv2

using quillet::sv2::SVView;
