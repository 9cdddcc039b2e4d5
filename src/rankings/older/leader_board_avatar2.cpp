/*
 * Logs an event whenever the screen is enabled, and leaves for the scene that SceneManager names
 * as the one before, whether CloseThisPopUp is called by the scene or by way of the back key.
 */
#include "analytics/analytics_helper.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_controller.h"

// The older screen with the board by crowns.
class LeaderBoardAvatar2 : public SSController {
 public:
  void OnEnabled() override {
    SSController::OnEnabled();
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("Leadboard_click", "param", "Guest");
  }
  void CloseThisPopUp() {
    Cantrels::SceneManager& scenes = *Cantrels::SceneManager::Instance();
    scenes.OpenScene(scenes.BeforeScene());
  }
  void OnKeyBack() override { CloseThisPopUp(); }
};

DESCRIBE(LeaderBoardAvatar2) {
  base<SSController>();
  method("CloseThisPopUp", &LeaderBoardAvatar2::CloseThisPopUp);
}
