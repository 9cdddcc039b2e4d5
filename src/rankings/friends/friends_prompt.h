#pragma once

#include "base/bus/message_bus.h"
#include "game.h"

// Stands where friends would be, and invites to sign in; for developers only, as long as that is tried.
class FriendsPrompt : public Component {
 public:
  Ref<SceneObject> login;
  Ref<SceneObject> retry;        // or none
  std::string from = "profile";  // as events name the place

  void OnClickItem();
  void OnClickRetry();
  void OnEnabled() override;

 private:
  void SetActive();
  void OnNews(Message&) { SetActive(); }
};
class LeaderBoardHomeUGUI : public FriendsPrompt {};
class LeaderboardProfileUGUI : public FriendsPrompt {};
