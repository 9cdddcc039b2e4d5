/*
 * Hides screen changes behind one picture by changing its opacity between 0 and 1. The fades go
 * through FadeTo, while ShowNow covers without one; Show and ShowFunc begin a frame later as
 * routines. The two moves between screens cover the view, open the empty screen, wait, and then
 * open the target. Nothing here lifts the cover after such a move; that takes a later Show(false)
 * or Hide.
 */
#include "navigation/smooth_swich_scene.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"

DESCRIBE(SmoothSwichScene) {
  field("objBG", &SmoothSwichScene::objBG);
  field("BG", &SmoothSwichScene::BG);
  field("changeMainBG", &SmoothSwichScene::changeMainBG);
}

namespace {

constexpr float kCoverTime = 0.2f, kQuickCoverTime = 0.1f;  // seconds
constexpr double kEmptyTime = 2;                            // in which the old screen's memory goes

void Open(Scenes scene) {
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->OpenScene(scene);
}

}  // namespace

void SmoothSwichScene::OnFirstFrame() {
  if (changeMainBG) CallMethod(*changeMainBG, "Init");
}

void SmoothSwichScene::FadeTo(float alpha, float seconds, OnFunctionStart callback) {
  Image* const cover = Sprite();
  if (!cover) return;
  cover->SetEnabled(true);
  TweenValue(
      *cover, [cover] { return Vec4{cover->colour.a}; }, [cover](Vec4 to) { cover->colour.a = to.x; },
      {alpha}, seconds)
      .OnComplete([cover, alpha, callback = std::move(callback)] {
        // Off before the callback runs, so a callback that covers the view again isn't undone.
        if (alpha <= 0) cover->SetEnabled(false);
        if (callback) callback();
      });
}

void SmoothSwichScene::Show(bool show, float fadeOut) {
  StartRoutine(FadeSoon(show, fadeOut));
}
Routine SmoothSwichScene::FadeSoon(bool show, float fadeOut) {
  co_await NextFrame();
  Image* const cover = Sprite();
  if (!cover) co_return;
  // A fade still running would go on writing the same opacity as the new one.
  KillTweens(*cover);
  if (show) {
    cover->colour.a = 0;
    FadeTo(1, kCoverTime);
  } else if (cover->colour.a <= 0) {
    cover->SetEnabled(false);
  } else {
    // From a half-done cover, say 0.4, it jumps to 1 first, so the fade out runs its full range.
    cover->colour.a = 1;
    FadeTo(0, fadeOut);
  }
}

void SmoothSwichScene::ShowFunc(OnFunctionStart callback) {
  StartRoutine(CoverSoon(std::move(callback)));
}
Routine SmoothSwichScene::CoverSoon(OnFunctionStart callback) {
  co_await NextFrame();
  FadeTo(1, kQuickCoverTime, std::move(callback));
}

void SmoothSwichScene::ShowNow(bool killTween) {
  Image* const cover = Sprite();
  if (!cover) return;
  if (killTween) KillTweens(*cover);
  cover->SetEnabled(true);
  cover->colour.a = 1;
}

void SmoothSwichScene::Hide(float seconds, OnFunctionStart callback) {
  FadeTo(0, seconds, std::move(callback));
}

void SmoothSwichScene::OffBG() {
  if (BG) BG->SetActive(false);
}

void SmoothSwichScene::MoveToGamePlay() {
  StartRoutine(OpenThroughEmpty(Scenes::GamePlay));
}

void SmoothSwichScene::ResetSongList() {
  StartRoutine(OpenThroughEmpty(Scenes::MergeSceneUI_3));
}

Routine SmoothSwichScene::OpenThroughEmpty(Scenes target) {
  Show(true);
  Open(Scenes::Empty);
  const auto stack = SSSceneManager::Instance();
  // Only the home screen is destroyed, after the empty one was asked for, so that the last Open
  // makes it anew.
  if (stack && target == Scenes::MergeSceneUI_3) stack->DestroyScene(Cantrels::SceneManager::FileOf(target));
  // Far longer than the 0.2 s of the cover, so the fade has ended before the target opens.
  co_await RealSeconds(kEmptyTime);
  Open(target);
}
