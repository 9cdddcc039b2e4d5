#pragma once

#include <memory>
#include <string>

#include "online/net/battle_records.h"

namespace Mutiplayer {

// What this run knows of its battles beyond the connection.
struct BattleSession {
  std::shared_ptr<ServerPlayerView>
      CurrentBattleUser;              // the player, as told to the server; none before a login
  double timeSinceLoginBM = 0;        // when its banTime was told, in real time
  std::string CurrentRoomBattlePass;  // of the custom room entered last

  // The room number shown last, for ten minutes.
  std::string RecentRoomNum() const;
  void SetRecentRoomNum(std::string number);

 private:
  std::string recentRoom_;
  double recentRoomAt_ = 0;
};

BattleSession& battleSession();

}  // namespace Mutiplayer
