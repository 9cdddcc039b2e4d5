/*
 * Calls a screen's start and enable hooks in order and passes its close and back requests to the
 * navigation. The first frame runs OnEnableFS and sets IsStarted; from then on OnEnabled runs it
 * each time the screen becomes active again. The requests do nothing while there is no
 * Cantrels::SceneManager.
 */
#include "navigation/screen_stack/ss_controller.h"

#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"

DESCRIBE_ENUM(Bgm) {
  value("NONE", Bgm::NONE);
  value("SAME", Bgm::SAME);
  value("PLAY", Bgm::PLAY);
  value("CUSTOM", Bgm::CUSTOM);
}
DESCRIBE(SSController::OverrideCameraDepth) {
  field("cam", &SSController::OverrideCameraDepth::cam);
  field("depth", &SSController::OverrideCameraDepth::depth);
}
DESCRIBE(SSController) {
  field("BgmType", &SSController::BgmType);
  field("BgmName", &SSController::BgmName);
  field("IsCache", &SSController::IsCache);
  field("shouldChangeCanvasOrder", &SSController::shouldChangeCanvasOrder);
  field("DefaultPosition", &SSController::DefaultPosition);
  field("OverrideCamDepth", &SSController::OverrideCamDepth);
  method("OnClose", &SSController::OnClose);
  method("OnKeyBack", &SSController::OnKeyBack);
  method("OnBackScene", &SSController::OnBackScene);
}

void SSController::OnFirstFrame() {
  if (!SSSceneManager::Instance()) OnStartWithoutSceneManager();
  OnEnableFS();
  IsStarted = true;
}

void SSController::OnEnabled() {
  // The first enabling comes before the first frame, which calls OnEnableFS itself; without this
  // test the hook would run twice.
  if (IsStarted) OnEnableFS();
}

void SSController::OnKeyBack() {
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->KeyBackCall();
}

void SSController::OnClose() {
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->CloseScene();
}

void SSController::OnBackScene() {
  const auto scenes = Cantrels::SceneManager::Instance();
  if (!scenes) return;
  const Scenes before = scenes->BeforeScene();
  const bool isShell = before == Scenes::MergeSceneUI_1 || before == Scenes::MergeSceneUI_2;
  // The two shell scenes are reopened with SOCIAL as their data, other scenes with empty data.
  scenes->OpenScene(before, isShell ? Any(MergeSceneType::SOCIAL) : Any());
}
