#pragma once

#include "engine/time/scheduler.h"
#include "online/net/client_handler.h"

// Brings the player to the battle server, from whatever there is now, and always comes to an end: it calls
// back, or it says what is wrong and leads home. What goes wrong later, once somebody is logged in, is for
// their screen to say.
class BattleModeLogin : public Mutiplayer::ClientHandler {
 public:
  std::function<void()> cbAction;
  bool callInThisScript = false;  // it is under way here

  void ConnectBattleMode(Mutiplayer::MutiplayerMode mode, std::function<void()> loggedIn);
  // The profile's battles, to the player's battle record.
  static void UpdateCurrentData();
  void SwitchSceneWithAB_MoveOnlineTo_MM();  // home
  std::function<void()> WayHome();           // the same, for a message
  // Closes the connection, says why by the key of a text, or that the device is offline, and leads home.
  void GiveUp(std::string_view text);
  void TellLost();  // the same for a connection that has ended

  void OnConnected() override;
  void OnDisconnected() override;
  void OnDisabled() override;

 private:
  void LogIn();
  void OnAnswer(Mutiplayer::ResponseType code, const Mutiplayer::ServerPlayerView& reply);
  void Finish();
  DelayedCall patience_;
};
