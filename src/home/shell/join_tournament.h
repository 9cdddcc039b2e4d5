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

  void Check();  // asks when there is a tournament without a name
  void ButtonConfirmTournament();

  void OnEnabled() override;

 private:
  void OnRewardClosed(Message&) { Check(); }
  void OnLogedIn(Message&);
  std::string NameFault() const;  // why the typed one can't be taken, or nothing
  void Enter(const std::string& name);
};
