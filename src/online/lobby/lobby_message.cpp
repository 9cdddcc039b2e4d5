#include "online/lobby/lobby_message.h"

#include "config/text/localization.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "online/lobby/online_analytic_helper.h"

void ShowBattleMessage(const std::string& text, std::function<void()> then) {
  const auto goOn = [then = std::move(then)] {
    Cantrels::SceneManager::Instance()->CloseScene();
    if (then) then();
  };
  const std::string offline = Localization::Get("849") + "\n{-150}";
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessageInviteFriends,
      MessageBoxDataModel(OnlineAnalyticHelper::HasInternet() ? text : offline, goOn));
}
