#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "game.h"
#include "ui/visual_state/visual_state.h"

// Asks for the name under which the player enters a tournament: typed, or that of a social account.
class JoinTournament : public Component {
 public:
  Ref<VisualState> joinTourPopup;  // the panel; 0: type a name, 1: take that of the account
  Ref<InputField> tourUserName;
  Ref<SceneObject> join, waiting;  // the button, and what is there while a name is on its way

  void Check();   // asks when there is a tournament without a name
  void PutOff();  // until the next start, or until the player looks at the tournament
  void ButtonConfirmTournament();
  bool IsAsking() const { return joinTourPopup->object().IsActive(); }

  void OnEnabled() override;

 private:
  void OnNews(Message&) { Check(); }
  void OnRewardClosed(Message&);
  void OnLogedIn(Message&);
  std::string NameFault() const;  // why the typed one can't be taken, or nothing
  static void Register(const std::string& name, std::function<void(bool isTaken)> done);
  static void TakeAccountName();
  void Enter(const std::string& name);
  void TakeAnswer(bool isTaken);
  void Say(const std::string& text) const;
  void ShowWaiting(bool isWaiting);
};
