#pragma once

#include "base/bus/message_bus.h"
#include "game.h"
#include "ui/text/text_orv.h"

// Stands where friends would be, and invites to sign in; for developers only, as long as that is tried.
class FriendsPrompt : public Component {
 public:
  Ref<SceneObject> login;
  Ref<SceneObject> retry;        // or none
  Ref<TextOrv> caption;          // what came of it; or none
  std::string from = "profile";  // as events name the place

  void OnClickItem();
  void OnClickRetry();
  void OnEnabled() override;

 private:
  void SetActive();
  void OnNews(Message& news);
};
class LeaderBoardHomeUGUI : public FriendsPrompt {};
class LeaderboardProfileUGUI : public FriendsPrompt {};
