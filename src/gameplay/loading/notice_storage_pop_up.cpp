/*
 * Leaves the out-of-storage notice by button or back key through one shared path, and reports to
 * the analytics that it was shown and confirmed.
 */
#include "gameplay/loading/notice_storage_pop_up.h"

#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(NoticeStoragePopUp) {
  base<SSController>();
  method("OKTap", &NoticeStoragePopUp::OKTap);
}

void NoticeStoragePopUp::OnEnabled() {
  SSController::OnEnabled();
  AnalyticsHelper::Instance().LogNormalAnalytic("Popup_outofmemory_show");
}

void NoticeStoragePopUp::OKTap() {
  Back();
  AnalyticsHelper::Instance().LogNormalAnalytic("Popup_outofmemory_OK");
}

void NoticeStoragePopUp::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) Back();
}

void NoticeStoragePopUp::Back() {
  Cantrels::SceneManager& scenes = *Cantrels::SceneManager::Instance();
  // Without a field below, closing the notice is enough.
  if (!HoldsField(scenes.CurrentScene())) return scenes.CloseScene();
  const Scenes before = scenes.BeforeScene();
  // The intro and splash scenes are not reopened; coming from them leads to MergeSceneUI_3.
  const bool isStart = before == Scenes::IntroScene || before == Scenes::SplashScreen;
  scenes.OpenScene(isStart ? Scenes::MergeSceneUI_3 : before);
}
