#pragma once

#include "base/bus/singletons.h"
#include "engine/ui/graphic.h"
#include "navigation/project_constants.h"

// Covers the view while one screen takes another's place.
class SmoothSwichScene : public Cantrel::SingletonMono<SmoothSwichScene> {
 public:
  using OnFunctionStart = std::function<void()>;

  Ref<SceneObject> objBG;       // carries the cover's picture
  Ref<SceneObject> BG;          // lies behind it until the splash has begun
  Ref<Component> changeMainBG;  // the game's own background

  void OnFirstFrame() override;

  void Show(bool show, float fadeOut = 0);  // covering always takes 0.2 s
  void ShowFunc(OnFunctionStart callback);  // covers, then calls it once
  void ShowNow(bool killTween = false);
  void Hide(float seconds, OnFunctionStart callback = {});
  void OffBG();

  // Through the empty screen, under the cover.
  void MoveToGamePlay();
  void ResetSongList();  // the home screen, made anew

 private:
  Image* Sprite() const { return objBG ? objBG->Get<Image>() : nullptr; }
  // Switches the picture off when it has become clear.
  void FadeTo(float alpha, float seconds, OnFunctionStart callback = {});
  Routine FadeSoon(bool show, float fadeOut);
  Routine CoverSoon(OnFunctionStart callback);
  Routine OpenThroughEmpty(Scenes target);
};
