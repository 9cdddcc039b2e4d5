/*
 * Closes the open popups of the view stack and shows a message whose button leads on. Without
 * internet the offline text replaces the one given, whatever the caller wanted to say.
 */
#include "online/lobby/lobby_message.h"

#include "config/text/localization.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "online/lobby/online_analytic_helper.h"

void ShowBattleMessage(const std::string& text, std::function<void()> then) {
  const auto goOn = [then = std::move(then)] {
    // Closed first, because `then` may open a scene, which this call could close instead.
    Cantrels::SceneManager::Instance()->CloseScene();
    if (then) then();
  };
  // It would lie below them, and they belong to what it may lead away from.
  if (SV_Root::IsInstanceValid()) SV_Root::Instance()->CloseAllPopup();
  const std::string offline = Localization::Get("849") + "\n{-150}";
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessageInviteFriends,
      MessageBoxDataModel(OnlineAnalyticHelper::HasInternet() ? text : offline, goOn));
}
