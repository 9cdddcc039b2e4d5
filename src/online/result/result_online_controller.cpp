/*
 * Shows how far a battle on the older field has come and offers two ways out of it. Setup puts up
 * the first text when the player is out; OnFinish replaces it and brings the close button, whose
 * visibility is also what CanBack answers with. Both ways out call leaving(true) before they open
 * the next scene. An advert is asked for whenever the screen is enabled.
 */
#include "online/result/result_online_controller.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ResultOnlineController) {
  field("lbStatusGame", &ResultOnlineController::lbStatusGame).Required();
  field("btnClose", &ResultOnlineController::btnClose).Required();
  method("CloseResult", &ResultOnlineController::CloseResult);
  method("OnReplay", &ResultOnlineController::OnReplay);
  method("ShowSample", &ResultOnlineController::ShowSample);
  method("ShowSampleOver", &ResultOnlineController::ShowSampleOver);
}

void ResultOnlineController::OnEnabled() {
  MatchResult::OnEnabled();
  Cantrels::SceneManager::Instance()->needAds = true;
  AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "result_online");
}
void ResultOnlineController::OnDisabled() {
  MatchResult::OnDisabled();
  if (IsPlaying()) Cantrels::SceneManager::Instance()->needAds = false;
}

void ResultOnlineController::Setup() {
  // OnFinish raises the same flag, so a Setup that comes after it can't put the earlier text back.
  if (std::exchange(isSetup_, true)) return;
  AnalyticsHelper::Instance().LogOnline("MP Player Finish");
  object().SetActive(true);
  lbStatusGame->SetText(Localization::Get("191"));
}

void ResultOnlineController::OnFinish(int) {
  isSetup_ = true;
  object().SetActive(true);
  lbStatusGame->SetText(Localization::Get("192"));
  btnClose->SetActive(true);
}

void ResultOnlineController::CloseResult() {
  LogInfo("[ResultOnline][CloseResult] call leave room");
  leaving(true);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  AnalyticsHelper::Instance().LogOnline("MP Result Exit");
}

void ResultOnlineController::OnReplay() {
  LogInfo("[ResultOnline][OnReplay] call leave room");
  leaving(true);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer);
  AnalyticsHelper::Instance().LogOnline("MP Result replay");
  AnalyticsHelper::Instance().LogNormalAnalytic("MP Player Battle", "From", "Battle_From_Replay");
}
