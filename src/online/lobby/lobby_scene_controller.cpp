/*
 * Joins the lobby's screen to its handler: the opening data becomes the room type for SetupUI, and
 * the back key is passed on unless the scene manager is waiting. A start step also hands
 * OpenQuickMatch to the home screen.
 */
#include "online/lobby/lobby_scene_controller.h"

#include "actions/home_questions.h"
#include "navigation/scene_manager.h"
#include "online/lobby/online_analytic_helper.h"

using Mutiplayer::ROOM_TYPE;

DESCRIBE(LobbySceneController) {
  base<SSController>();
  field("handler", &LobbySceneController::handler).Required();
}

void LobbySceneController::OnSet(const Any& data) {
  handler->SetupUI(data.Or(ROOM_TYPE::RANK));
}

void LobbySceneController::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) handler->OnBackKeyAndroid();
}

void OpenQuickMatch() {
  OnlineAnalyticHelper::SetCurrentLocation(OnlineAnalyticHelper::LOCATION::login_qm);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::Lobby, ROOM_TYPE::RANK);
}

namespace {
// The constant exists for its initializer, which registers the step; its value isn't read.
[[maybe_unused]] const bool leadsToQuickMatch =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByHome().openQuickMatch = OpenQuickMatch; });
}
