#pragma once

#include "engine/draw/animator.h"
#include "engine/scene/scenes.h"
#include "engine/sound/source.h"
#include "engine/ui/graphic.h"
#include "startup/intro_analytics.h"

// The picture of the logo. Its animation tells of its end.
class IntroLogoImage : public Component {
 public:
  using HandleEndAnimationCallBack = std::function<void()>;
  Ref<Image> logo;
  void SetHandleEndAnimation(HandleEndAnimationCallBack callback) { callback_ = std::move(callback); }
  void HandleEndAnimation() const {
    if (callback_) callback_();
  }

 private:
  HandleEndAnimationCallBack callback_;
};

// The first thing that a player sees: the logo, while the main scene loads behind it.
class IntroLogo : public Component {
 public:
  void OnFirstFrame() override;
  void OnDestroyed() override;

  void ShowSplashScreenImage();
  void ShowSplashScreenAnimation();  // the moving logo, with its sound, in the picture's place
  void HandleEndAnimation();         // lets the main scene come
  void SkipIntro();
  static bool IsWeakDevice() { return false; }

 private:
  Routine Open();
  Routine Skip();
  void ShowLogo(std::string_view original, void (IntroLogo::*atEnd)());
  void NoteEnd() { timeEnd = Time().RealTime(); }
  void AnimationState_Complete();

  double timeStart = 0, timeEnd = 0;  // real time since the start
  std::shared_ptr<SceneLoad> asyncMainScene;
};
