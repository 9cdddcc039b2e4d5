/*
 * Switches the loading overlay between its two looks, a circle over a blurred background or a lock
 * background, and blocks the back key for the locked one.
 */
#include "navigation/screen_stack/loading_scene.h"

#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

DESCRIBE(LoadingSceneState) {
  field("circleLoading", &LoadingSceneState::circleLoading);
  field("blurBG", &LoadingSceneState::blurBG);
  field("lockBG", &LoadingSceneState::lockBG);
  method("ShowLoadingScene", &LoadingSceneState::ShowLoadingScene);
  method("ShowLockScene", &LoadingSceneState::ShowLockScene);
}
DESCRIBE(LoadingSceneController) {
  base<SSController>();
}

void LoadingSceneState::ShowLoadingScene() {
  Show(false);
}

void LoadingSceneState::ShowLockScene() {
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->blockBackBtn = true;
  Show(true);
}

void LoadingSceneState::Show(bool isLocked) {
  // The two looks exclude each other: with isLocked true these parts go and lockBG appears. Parts
  // that aren't set are skipped.
  for (const Ref<SceneObject>& part : {circleLoading, blurBG}) {
    if (part) part->SetActive(!isLocked);
  }
  if (lockBG) lockBG->SetActive(isLocked);
}
