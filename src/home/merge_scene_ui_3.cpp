/*
 * Opens home by closing the splash, hiding the transition, starting the background music and
 * announcing itself on the bus; the back key quits the game unless the scene manager is waiting.
 */
#include "home/merge_scene_ui_3.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"

DESCRIBE(MergeSceneUI_3) {
  base<SSController>();
  field("feed", &MergeSceneUI_3::feed).Required();
}

void MergeSceneUI_3::OnShow() {
  SSController::OnShow();
  AskedByNavigation().closeSplash();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Hide(0.2f);
  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  sounds.SetInIntro(false);
  sounds.PlayBGwithCache(nullptr, 3);
  MessageBus::Announce(Message(MessageBusType::OnMergeSceneOpened, Ref<SSController>(this)));
}

void MergeSceneUI_3::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) Cantrels::SceneManager::Instance()->QuitGame();
}

void MergeSceneUI_3::Navigate(const NavigateData& data) {
  // Another scene is refused. Without further paths, being here is already success; otherwise the
  // feed takes over the data, callbacks included.
  if (data.mergeScene != MergeSceneType::HOME) return data.onFail();
  data.paths.empty() ? data.onSuccess() : feed->Navigate(data);
}
